#pragma once

#include "engine/scene/Component.h"

class ZRUIDialogDefinition;

// Tells the player what went wrong with the saved game (see SaveTroubles), as soon as nothing is in the way.
class SaveTroubleNotice final : public Component {
public:
    static void Describe(Fields<SaveTroubleNotice>& f);
    void OnFrame(float dt) override;

private:
    // The paths of the files follow each one's message.
    Ref<ZRUIDialogDefinition> m_unreadable;
    Ref<ZRUIDialogDefinition> m_notSaved;
    Ref<ZRUIDialogDefinition> m_keptAside;
};
