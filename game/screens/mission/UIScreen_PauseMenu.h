#pragma once

#include "game/screens/mission/MissionMenu.h"

class PauseObjectives;

// Shows how the mission's goals stand while it is paused.
class UIScreen_PauseMenu final : public MissionMenu {
public:
    static void Describe(Fields<UIScreen_PauseMenu>& f);

    void Process(float fTimeStep) override;

private:
    void Fill() override;

    Ref<PauseObjectives> m_objectives;
};
