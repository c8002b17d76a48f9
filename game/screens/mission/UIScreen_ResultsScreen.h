#pragma once

#include <optional>

#include "game/screens/mission/MissionMenu.h"

// What a won mission or patrol scored and brought.
class UIScreen_ResultsScreen final : public MissionMenu {
public:
    static void Describe(Fields<UIScreen_ResultsScreen>& f);

    void Process(float fTimeStep) override;
    void Exit() override { ReleasePay(); }

private:
    void Fill() override;
    void StrikeStars(float seconds);
    void SendPay();
    void ReleasePay();

    Ref<SceneObject> m_stars;    // the first child of each of its children is lit, one for each star or rank
    Ref<TextLabel> m_gainNames;  // these two stand side by side, apart from the other figures
    Ref<TextLabel> m_gainValues;
    Ref<SceneObject> m_restartButton;
    Ref<SceneObject> m_paySource;  // where the ore sets out for the currency bar

    int m_starsEarned = 0;
    int m_starsStruck = 0;
    float m_untilNextStar = 0;             // seconds
    std::optional<float> m_untilPayLands;  // seconds
};
