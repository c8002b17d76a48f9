#pragma once

#include "engine/math/Color.h"
#include "game/ui/dialogs/ZRUIDialogBase.h"

class TextLabel;

// Says how sound the knight is and how long its repairs will take, and repairs it at once for gold, or a part of it for
// watching a video.
class UIDialog_RepairKnight final : public ZRUIDialogBase {
public:
    static void Describe(Fields<UIDialog_RepairKnight>& f);
    static void Request();  // over the blurred backdrop; once, however often it is asked for

    void RepairNow();
    void DisplayAdvertDialog();
    static void CanceledWatchindAd() { Request(); }

    using ZRUIDialogBase::Open;
    void Open() override;
    void OnLateFrame(float dt) override;

private:
    static void PurchaseSuccessful(int price);
    static void FinishedWatchingAd(bool rewardGranted);
    static void ClosedVideoAd();

    void ShowState();
    void ShowVideoButton();

    Ref<SceneObject> m_repairEnabled, m_repairDisabled;  // one of the two is shown
    Ref<SceneObject> m_videoAdButton;
    Ref<TextLabel> m_title, m_integrityPercentage, m_combatEffectiveness, m_repairTime, m_repairTimeCaption;
    Ref<TextLabel> m_repairCost, m_videoAdRepair;
    Ref<TextLabel> m_integrity, m_integrityFull;  // they stay as they are laid out
    Color m_optimalColor, m_reducedColor, m_nearCriticalColor, m_criticalColor;
};
