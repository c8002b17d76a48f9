#pragma once

#include <functional>

#include "game/gamedata/hub/GameDataEnums.h"
#include "game/ui/dialogs/ZRUIDialogBase.h"

class TextLabel;
class UIAdButton;

// Offers to end a patrol slot's recharge at once, for gold or, a few times a day, for a video.
class UIDialog_PatrolRescan final : public ZRUIDialogBase {
public:
    using OnButtonPressed = std::function<void()>;
    using OnVideoAdWatched = std::function<void()>;

    static void Describe(Fields<UIDialog_PatrolRescan>& f);

    void SetCurrency(ECurrencyType type, int amount);
    void SetOnPurchasePressed(OnButtonPressed callback) { m_onPurchasePressed = std::move(callback); }
    void SetOnVideoAdWatched(OnVideoAdWatched callback) { m_onVideoAdWatched = std::move(callback); }

    void OnPurchasePressed();
    void DisplayAdvertDialog();
    void WatchAdForFreePatrol();
    void FinishedWatchingAd(bool isAllowReward);
    static void ClosedVideoAd();
    void CanceledWatchindAd();  // brings the dialog back

    using ZRUIDialogBase::Open;
    void Open() override;
    void OnFrame(float dt) override;

    OnButtonPressed m_onPurchasePressed;
    OnVideoAdWatched m_onVideoAdWatched;

private:
    void RefreshAdButton();

    Ref<TextLabel> m_currencyLabel;
    Ref<UIAdButton> m_videoAdButton;
};
