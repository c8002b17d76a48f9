#include "game/liveops/events/UIScreen_PeriodicChallengeBaseScreen.h"

#include <utility>

#include "engine/canvas/Image.h"
#include "engine/data/Fields.h"
#include "engine/scene/Routine.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/liveops/events/EventAttempt.h"
#include "game/mission/host/Game.h"
#include "game/mission/score/ScoreData.h"
#include "game/presentation/audio/AudioFades.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/audio/ZRMusic.h"
#include "game/services/adverts/AdvertPoint.h"
#include "game/shell/widgets/UIIcons.h"
#include "game/ui/screens/UINavButton.h"

void UIScreen_PeriodicChallengeBaseScreen::Describe(Fields<UIScreen_PeriodicChallengeBaseScreen>& f) {
    f.Base<UIScreen>();
    FIELD(m_replayButtonText);
    FIELD(m_adButton);
    FIELD(m_replayButton);
    OPERATION(RestartButtonPressed);
    OPERATION(DisplayAdvertDialog);
}

void UIScreen_PeriodicChallengeBaseScreen::Enter() {
    UIScreen::Enter();
    m_activePeriodicChallenge = GameDataPeriodicChallengeBase::GetActive();
    m_activeMissionName = m_activePeriodicChallenge ? m_activePeriodicChallenge->LeaderboardID() : "";
    RefreshButtons();
}

void UIScreen_PeriodicChallengeBaseScreen::Process(float fTimeStep) {
    UIScreen::Process(fTimeStep);
    if (EventAttempt::IsOpen(m_activePeriodicChallenge.get()) != m_wasOpen) RefreshButtons();
}

void UIScreen_PeriodicChallengeBaseScreen::RefreshButtons() {
    const GameDataPeriodicChallengeBase* event = m_activePeriodicChallenge.get();
    m_wasOpen = EventAttempt::IsOpen(event);
    if (m_replayButton) m_replayButton->SetInteractable(m_wasOpen);
    if (m_replayButtonText && event) m_replayButtonText->SetText(EventAttempt::RestartText(*event));
    if (m_adButton)
        EventAttempt::OfferVideo(*m_adButton, "STR_RESTART", m_wasOpen && EventAttempt::IsVideoOffered(*event));
}

// Another attempt

void UIScreen_PeriodicChallengeBaseScreen::RestartButtonPressed() {
    if (!m_activePeriodicChallenge || !m_wasOpen) return;
    EventAttempt::Pay(*m_activePeriodicChallenge, [] {
        Game* game = Game::GetInstance();
        if (!game) return;
        game->ExitUI(EExitUIType::Restart);
        ZRMusic* music = ZRMusic::GetInstance();
        if (game->IsInMeleeMode() && music) music->IncreaseVolume(1, 1);
    });
}

AdvertPoint UIScreen_PeriodicChallengeBaseScreen::AdPoint() const {
    return {.name = m_adPlacement, .mission = m_activeMissionName};
}

void UIScreen_PeriodicChallengeBaseScreen::WatchAdForFreeAttempt() {
    AdPoint().ShowVideo(
        [screen = Ref(this)](bool isAllowReward) {
            if (screen) screen->FinishedWatchingAd(isAllowReward);
        },
        [screen = Ref(this)] {
            if (screen) screen->ClosedVideoAd();
        });
}

void UIScreen_PeriodicChallengeBaseScreen::FinishedWatchingAd(bool isAllowReward) {
    if (isAllowReward && m_activePeriodicChallenge)
        EventAttempt::AnnounceFreeAttempt(*m_activePeriodicChallenge, [] {
            if (Game* game = Game::GetInstance()) game->ExitUI(EExitUIType::Restart);
        });
    AdPoint().RecordFinished(isAllowReward);
}

void UIScreen_PeriodicChallengeBaseScreen::ClosedVideoAd() { AdPoint().RecordClosed(); }

// What has been reached, and the way back

void UIScreen_PeriodicChallengeBaseScreen::PlayFanfare(std::string_view soundID) {
    if (std::exchange(ScoreData::GetResults().m_fanfareWasPlayed, true)) return;
    ZRAudio::Play(soundID, Object().Position());
    ZRMusic* music = ZRMusic::GetInstance();
    Game* game = Game::GetInstance();
    if (!music || !game) return;
    constexpr float kMusicFade = 0.1f;  // seconds
    const ZRMusicPlace place = music->PlaceAfterFade(kMusicFade);
    music->StopCurrentMusic(kMusicFade);
    game->StartRoutine(BringBackMusic(place));  // not on this page, which a visit to the shop hides
}

Routine UIScreen_PeriodicChallengeBaseScreen::BringBackMusic(ZRMusicPlace place) {
    constexpr float kFanfare = 4.5f;  // seconds; the longest is that of a lost duel
    co_await Wait::UnscaledSeconds(kFanfare);
    ZRMusic* music = ZRMusic::GetInstance();
    if (music && !music->IsMusicPlaying() && !place.musicID.empty())  // whoever has left hears the hangar's
        music->PlayMusic(place.musicID, true, 1, c_TimeToFadeOutGameMusic, place.clipTime);
}

void UIScreen_PeriodicChallengeBaseScreen::ShowRank(int tier, PeriodicChallengeContext context,
                                                    const RankView& view) const {
    using Event = GameDataPeriodicChallengeBase;
    constexpr int kUnknownRankPicture = 5;
    const UIIcons& icons = UIIcons::GetInstance();
    const bool isDuel = context == PeriodicChallengeContext::Multiplayer;
    const int ranks = isDuel ? icons.GetNumMultiplayerRanks() : icons.GetNumChallengeRanks();
    const PeriodicChallengeData* data =
        m_activePeriodicChallenge ? m_activePeriodicChallenge->GetChallengeData() : nullptr;
    const bool isKnown = tier > 0 && tier <= ranks && data;

    const int picture = isKnown ? tier - 1 : kUnknownRankPicture;
    view.picture.SetSprite(isDuel ? icons.GetMultiplayerRankIcon(picture) : icons.GetChallengeRankIcon(picture));
    view.name.SetText(isKnown ? Event::GetRankString(Event::RankStringType::Short, context, tier)
                              : GameText::Get("STR_DAILY_RANK_PROCESSING"));
    view.whoIsInIt.SetText(isKnown ? data->m_ChallengeRewards.GetTopPlayersString(
                                         PeriodicChallengeRewards::StringType::TopXPlayers, tier - 1)
                                   : "");
}

void UIScreen_PeriodicChallengeBaseScreen::ReturnToHangar() {
    constexpr float kBarelyHeard = 0.00001f;  // the front end turns it up
    if (Game* game = Game::GetInstance()) game->ExitUI(EExitUIType::ExitToFE);
    if (ZRMusic* music = ZRMusic::GetInstance())
        music->PlayMusic("CM_Briefing", true, kBarelyHeard, c_TimeToFadeOutGameMusic);
    OnExitScreen();
}

void UIScreen_PeriodicChallengeBaseScreen::OnExitScreen() { AudioFades::DisableLowPassFilters(); }
