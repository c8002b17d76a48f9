#pragma once

#include "game/screens/mission/MissionMenu.h"

class UINavButton;

// Says why the mission was lost, and offers to go on from the checkpoint.
class UIScreen_FailureScreen final : public MissionMenu {
public:
    static void Describe(Fields<UIScreen_FailureScreen>& f);

    void ReviveButtonPressed();

private:
    void Fill() override;

    Ref<UINavButton> m_restartButton;
    Ref<SceneObject> m_reviveButton;
};
