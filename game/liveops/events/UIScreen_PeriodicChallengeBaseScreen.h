#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "game/ui/screens/UIScreen.h"

class GameDataPeriodicChallengeBase;
class Image;
class TextLabel;
class UIAdButton;
class UINavButton;
enum class PeriodicChallengeContext;
struct AdvertPoint;
struct ZRMusicPlace;

// What follows a mission of an event: another attempt, for gold or for a video, or the way back to the hangar.
class UIScreen_PeriodicChallengeBaseScreen : public UIScreen {
public:
    static constexpr float c_TimeToFadeOutGameMusic = 1;  // seconds

    static void Describe(Fields<UIScreen_PeriodicChallengeBaseScreen>& f);

    void RestartButtonPressed();
    void DisplayAdvertDialog() { WatchAdForFreeAttempt(); }

    void Enter() override;
    void Process(float fTimeStep) override;

protected:
    struct RankView {
        Image& picture;
        TextLabel& name;
        TextLabel& whoIsInIt;
    };

    // The placement is that of the video's button, for the analytics.
    explicit UIScreen_PeriodicChallengeBaseScreen(std::string_view adPlacement) : m_adPlacement(adPlacement) {}

    virtual void WatchAdForFreeAttempt();
    virtual void FinishedWatchingAd(bool isAllowReward);
    virtual void ClosedVideoAd();

    void PlayFanfare(std::string_view soundID);  // in place of the mission's music, which goes on after it
    void ShowRank(int tier, PeriodicChallengeContext context, const RankView& view) const;  // from 1; less: not known
    static void ReturnToHangar();                                                           // with the hangar's music
    static void OnExitScreen();

    std::shared_ptr<GameDataPeriodicChallengeBase> m_activePeriodicChallenge;
    std::string m_activeMissionName;  // the event's leaderboard id; empty without an event

private:
    static Routine BringBackMusic(ZRMusicPlace place);
    void RefreshButtons();
    AdvertPoint AdPoint() const;

    Ref<TextLabel> m_replayButtonText;
    Ref<UIAdButton> m_adButton;  // may be none, as may the next
    Ref<UINavButton> m_replayButton;

    const std::string_view m_adPlacement;
    bool m_wasOpen = false;  // the event, when the buttons were refreshed
};
