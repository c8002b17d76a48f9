#pragma once

#include <memory>

#include "game/shell/frontend/UIFrontEndScreen.h"

class GameDataPeriodicChallengeBase;
class Image;
class PeriodicChallengeRewardTierBar;
class TextLabel;
class ZRAutocroppedImage;

// All that an event gives, tier by tier.
class UIScreen_EventRewards final : public UIFrontEndScreen {
public:
    static void Describe(Fields<UIScreen_EventRewards>& f);

    bool CheckEventIsStillActive() const;

    void Enter() override;
    void Exit() override;
    void Process(float fTimeStep) override;

private:
    Ref<TextLabel> m_title;
    Ref<PeriodicChallengeRewardTierBar> m_tierBar;
    Ref<ZRAutocroppedImage> m_banner;
    Ref<Image> m_eventIcon;

    std::shared_ptr<GameDataPeriodicChallengeBase> m_periodicChallengeData;
    bool m_bResetKnightOnExit = false;
};
