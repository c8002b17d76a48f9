#pragma once

#include "game/screens/mission/MissionMenu.h"

// What a won mission or patrol scored and brought.
class UIScreen_ResultsScreen final : public MissionMenu {
public:
    static void Describe(Fields<UIScreen_ResultsScreen>& f);

private:
    void Fill() override;

    Ref<SceneObject> m_stars;  // its children are lit, one for each star or rank
    Ref<SceneObject> m_restartButton;
};
