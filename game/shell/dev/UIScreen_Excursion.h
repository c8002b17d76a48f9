#pragma once

#include "game/ui/screens/UIScreen.h"

// A screen that has a scene of its own behind it for as long as it is shown.
class UIScreen_Excursion final : public UIScreen {
public:
    static void Describe(Fields<UIScreen_Excursion>& f);

    void Enter() override;
    void Exit() override;

private:
    std::string m_scene;
    std::string m_returnScene;
};
