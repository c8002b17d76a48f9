#pragma once

#include "game/ui/actions/TimeBasedClickablePanel.h"

// Shows whether the free salvage team is ready, and how long until it is back.
class SalvageTeamPanel final : public TimeBasedClickablePanel {
public:
    static void Describe(Fields<SalvageTeamPanel>& f);

    void UpdateComponents() override;

private:
    Ref<SceneObject> m_infoFreeSupplyReady;
    Ref<SceneObject> m_infoSupplyAvailable;  // for gold
    Ref<SceneObject> m_infoSupplyNotReady;   // all is collected
};
