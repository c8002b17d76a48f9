#pragma once

#include <string>
#include <vector>

#include "game/shell/frontend/UIFrontEndScreen.h"

class TextLabel;
class VIPBenefitsList;

// Explains the VIP levels, and congratulates on a new one.
class UIScreen_VIP final : public UIFrontEndScreen {
public:
    static constexpr float TipTimer = 10;  // real seconds
    static constexpr int NUMBER_TIPS = 3;

    static void Describe(Fields<UIScreen_VIP>& f);

    void UI_PlayerHitsBackOrOK();
    void ShowBenefitDetailsDialog(int benefitIndex);

    void Enter() override;
    void Exit() override;
    void OnFrame(float dt) override;

private:
    bool IsAtTopLevel() const;
    void Congratulate();
    void Explain();
    static std::string GetCyclingTipString(int level);

    Ref<TextLabel> m_title, m_message, m_collected;
    Ref<SceneObject> m_yesButton, m_noButton, m_okButton;  // the last alone when there is nothing to ask
    std::vector<Ref<VIPBenefitsList>> m_benefitsLists;     // of level 1 and up
    Ref<SceneObject> m_vipIconBG;

    float m_timer = 0;  // until the next tip
    bool m_displayNewVIP = false;
    int m_currentVIPLevel = 0;
};
