#pragma once

#include "game/screens/mission/MissionMenu.h"

// Comes before the results of a mission that has raised the player's level.
class UIScreen_LevelUp final : public MissionMenu {
public:
    static void Describe(Fields<UIScreen_LevelUp>& f);
    static UIScreen_LevelUp* GetInstance() { return s_instance; }

    void ContinueButtonPressed() { GoToScreen(m_nextScreenName); }

    void OnLoaded() override { s_instance = this; }

    std::string m_nextScreenName;

private:
    void Fill() override;

    static inline Ref<UIScreen_LevelUp> s_instance;

    Ref<TextLabel> m_level;
};
