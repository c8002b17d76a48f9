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
    void SendPay();
    void ReleasePay();

    Ref<SceneObject> m_stars;  // its children are lit, one for each star or rank
    Ref<SceneObject> m_restartButton;
    Ref<SceneObject> m_paySource;  // where the ore sets out for the currency bar

    std::optional<float> m_untilPayLands;  // seconds
};
