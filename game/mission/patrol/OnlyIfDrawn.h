#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "game/mission/patrol/PatrolEnemyDef.h"

// Keeps its object for the patrols that meet a unit of one of these types: in all others it is switched off before the
// patrol begins.
class OnlyIfDrawn final : public Component {
public:
    static void Describe(Fields<OnlyIfDrawn>& f);

    void OnLoaded() override;

private:
    std::vector<PatrolSpawnerTypes> m_types;
};
