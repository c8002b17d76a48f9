#pragma once

#include "game/ui/screens/UIScreen.h"

class LoadingScreenContent;

// Holds the mission, under what is left of its loading screen, until the player gives the word.
class UIScreen_PreMission final : public UIScreen {
public:
    static void Describe(Fields<UIScreen_PreMission>& f);

    void Enter() override;
    void Process(float fTimeStep) override;

private:
    Ref<LoadingScreenContent> m_LoadingScreenContent;  // for a restart, which has no loading screen

    Ref<LoadingScreenContent> m_ActiveLoadingScreenContent;
};
