#pragma once

#include "engine/scene/Component.h"
#include "game/combat/CombatEnums.h"

// Keeps its object for the patrols against one side: in all others it is switched off before the patrol begins.
class OnlyAgainst final : public Component {
public:
    static void Describe(Fields<OnlyAgainst>& f);

    void OnLoaded() override;

private:
    FactionType m_faction = FactionType::Ulvek;
};
