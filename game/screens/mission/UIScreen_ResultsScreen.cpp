#include "game/screens/mission/UIScreen_ResultsScreen.h"

#include "engine/assets/Assets.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/RawImage.h"
#include "engine/canvas/Sprite.h"
#include "engine/data/Fields.h"
#include "engine/render/Texture.h"
#include "engine/text/TextLabel.h"
#include "engine/widgets/KeyNavigation.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/runtime/tweeners/ZRTweenSequencer.h"
#include "game/foundation/text/GameText.h"
#include "game/foundation/text/ZRTextCycler.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/GameDataConsumables.h"
#include "game/mission/host/Game.h"
#include "game/mission/score/ScoreData.h"
#include "game/presentation/audio/AudioFades.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/audio/ZRMusic.h"
#include "game/screens/mission/ResultsTweeners.h"
#include "game/services/platform/ZRRating.h"
#include "game/shell/widgets/UICurrencyBar.h"
#include "game/ui/input/ZRMouse.h"
#include "game/ui/screens/UINavButton.h"

namespace results_screen {

std::string Number(int value) { return Culture::Format("{0:n0}", value); }
std::string Percentage(float value) { return GameText::Format("STR_VALUE_PERCENTAGE_1DP", value); }
std::string Ore(int amount) { return GameText::GetCurrencyString(ECurrencyType::Soft, amount); }

// A tap, or what would press a button.
bool WantsToSeeAll() { return ZRMouse::GetButtonUp(0) || KeyNavigation::SubmitWentDown(); }

}  // namespace results_screen

void UIScreen_ResultsScreen::Describe(Fields<UIScreen_ResultsScreen>& f) {
    f.Base<UIScreen>();
    FIELD(m_MissionTweenSequencer).Required();
    FIELD(m_PatrolTweenSequencer).Required();
    FIELD(m_SpecialTweenSequencer).Required();
    FIELD(m_patrolMedalPanel).Required();
    FIELD(m_missionMedalPanel).Required();
    FIELD(m_specialMedalPanel).Required();
    FIELD(m_title).Required();
    FIELD(m_missionXPlabel).Required();
    FIELD(m_timeLabel).Required();
    FIELD(m_specialMissionPic).Required();
    FIELD(m_baseScoreTweener).Required();
    FIELD(m_timeBonusTweener).Required();
    FIELD(m_healthBonusTweener).Required();
    FIELD(m_killsTweener).Required();
    FIELD(m_totalScoreTweener).Required();
    FIELD(m_rankImage).Required();
    FIELD(m_rankImageList);
    FIELD(m_rankName);
    FIELD(m_rankBuddyMessage).Required();
    FIELD(m_timeBonus).Required();
    FIELD(m_timeBonusColors);
    FIELD(m_patrolRankTweener).Required();
    FIELD(m_patrolMedalTweener).Required();
    FIELD(m_medalTweener).Required();
    FIELD(m_medalInfoTextCycler).Required();
    FIELD(m_missionXPTweener).Required();
    FIELD(m_killXPTweener).Required();
    FIELD(m_totalXPTweener).Required();
    FIELD(m_medalRewardTweener).Required();
    FIELD(m_salvagedOreTweener).Required();
    FIELD(m_totalOreTweener).Required();
    FIELD(m_restartButton).Required();
    FIELD(m_continueButton).Required();
    FIELD(m_boostSalvagedOre).Required();
    FIELD(m_boostTotalXP).Required();
    OPERATION(RestartButtonPressed);
    OPERATION(ContinueButtonPressed);
}

void UIScreen_ResultsScreen::Enter() {
    UIScreen::Enter();
    const GameDataChallenge& challenge = *GameData::GetInstance().GetSelectedChallenge();
    const bool special = challenge.GetSpecialMissionType() != SpecialMissionType::None;
    m_isPatrol = challenge.IsPatrol();
    m_results = ScoreData::GetResults();
    const bool firstTime = std::exchange(ScoreData::GetResults().m_firstTimeIntoResultsScreen, false);

    m_patrolMedalPanel->SetActive(m_isPatrol);
    m_missionMedalPanel->SetActive(!m_isPatrol && !special);
    m_specialMedalPanel->SetActive(!m_isPatrol && special);
    m_restartButton->Object().SetActive(!m_isPatrol);  // a patrol that is won is gone
    if (m_isPatrol)
        ShowPatrol();
    else
        ShowMission(special);
    ShowScore();
    ShowGains();
    ShowMedalNotes(challenge);
    if (firstTime) SilenceMission();
    BeginSequence(special      ? m_SpecialTweenSequencer
                  : m_isPatrol ? m_PatrolTweenSequencer
                               : m_MissionTweenSequencer,
                  firstTime);
}

void UIScreen_ResultsScreen::ShowPatrol() {
    constexpr float kSecondsForTotal = 1;
    m_achievedPatrolRank = m_results.m_patrolRank;
    const auto rank = static_cast<size_t>(m_achievedPatrolRank);
    m_title->SetText(GameText::Get("STR_PATROL_COMPLETED"));
    m_missionXPlabel->SetText(GameText::Get("STR_PATROL_XP_EARNED"));
    m_timeLabel->SetText(GameText::Get("STR_FIGURE_TIME"));  // it counts for the rank, and brings no points
    m_timeBonus->SetColor(GetPatrolTimeBonusColor(m_results.m_patrolTimeBonusPercentage, m_timeBonusColors));
    if (rank < m_rankImageList.size()) m_rankImage->SetSprite(m_rankImageList[rank]);
    m_rankBuddyMessage->SetText(GameText::Get(m_patrolRankBuddyDialog[rank]));
    m_totalScoreTweener->duration = kSecondsForTotal;
    m_patrolRankTweener->Init(GameText::Get("STR_RANK"),
                              GameText::Format("STR_PATROL_RANK", GameText::Get(m_patrolRankNameList[rank])),
                              m_achievedPatrolRank);
    m_patrolMedalTweener->Init(GameText::Get("STR_STAR"), GameText::Get("STR_PATROLMEDAL"), m_achievedPatrolRank);
}

void UIScreen_ResultsScreen::ShowMission(bool special) {
    m_title->SetText(GameText::Get("STR_MISSION_COMPLETED"));
    m_missionXPlabel->SetText(GameText::Get("STR_MISSION_XP_EARNED"));
    m_timeLabel->SetText(GameText::Get("STR_RESULTS_TIME"));
    if (m_timeBonusColors.size() > 1) m_timeBonus->SetColor(m_timeBonusColors[1]);
    if (special) {
        m_specialMissionPic->SetTexture(Assets::Load<Texture>("SpecialMission_Overkill"));
    } else {
        m_medalTweener->duration = m_totalScoreTweener->duration =
            Math::Clamp(m_results.m_starsWithFraction, 1.f, 2.f);  // seconds
        m_medalTweener->Init(m_results.m_starsWithFraction);
    }
}

Color UIScreen_ResultsScreen::GetPatrolTimeBonusColor(float percentage, const std::vector<Color>& colors) {
    const std::vector<float>& limits = CoreValues::Get().Patrols.BonusTimeDiffPercentage;
    if (colors.size() < 3 || limits.size() < 5) return Color::White();
    if (percentage < limits[4] || percentage < limits[3]) return colors[2];
    return percentage < limits[2] ? colors[1] : colors[0];
}

void UIScreen_ResultsScreen::ShowScore() {
    using namespace results_screen;
    const int shots = m_results.m_numKills + m_results.m_numMisses;
    const float accuracy = shots > 0 ? 100.f * static_cast<float>(m_results.m_numKills) / static_cast<float>(shots) : 0;
    m_baseScoreTweener->Init(Number(m_results.m_baseScore), "");
    m_timeBonusTweener->Init(m_isPatrol ? "" : Number(m_results.m_timeBonus),
                             ScoreData::FormatTimeString(m_results.m_timeElapsed, true));
    m_healthBonusTweener->Init(Number(m_results.m_healthBonus), Percentage(m_results.m_healthBonusPercentage * 100));
    m_killsTweener->Init(Culture::Format("{0} / {1}", m_results.m_numKills, shots), Percentage(accuracy));
    m_totalScoreTweener->Init(m_results.m_totalScore);
}

void UIScreen_ResultsScreen::ShowGains() {
    using namespace results_screen;
    m_missionXPTweener->Init(GameText::Format("STR_XPVALUE", m_results.m_xpFromMission), "");
    m_killXPTweener->Init(GameText::Format("STR_XPVALUE", m_results.m_xpEarned - m_results.m_xpFromMission), "");
    m_totalXPTweener->Init(m_results.m_xpEarned);
    m_medalRewardTweener->Init(Ore(m_results.m_softCurrencyReward), "");
    m_salvagedOreTweener->Init(Ore(m_results.m_softCurrencySalvaged), "");
    m_totalOreTweener->Init(m_results.m_softCurrencyReward + m_results.m_softCurrencySalvaged);

    GameDataConsumables& boosts = GameData::GetInstance().GetConsumables();
    m_boostSalvagedOre->Init(boosts.IsCurrentlyActive(EConsumable::BoostCurrency));
    m_boostTotalXP->Init(boosts.IsCurrentlyActive(EConsumable::BoostXP));
}

void UIScreen_ResultsScreen::ShowMedalNotes(const GameDataChallenge& challenge) {
    ZRTextCycler& notes = *m_medalInfoTextCycler;
    notes.ClearStrings();
    if (m_results.m_newStars == 1) notes.AddString(GameText::Get("STR_NEWSTAR"));
    if (m_results.m_newStars > 1) notes.AddString(GameText::Format("STR_NEWSTARS", m_results.m_newStars));
    if (m_results.m_stars < GameDataChallenge::kMaxStars) {
        const int next = m_results.m_stars == 2 ? challenge.GetThreeStarScore() : challenge.GetTwoStarScore();
        notes.AddString(GameText::Get("STR_NEXTMEDALAT") + " " + results_screen::Number(next));
    } else if (m_results.m_newHighScore) {
        notes.AddString(GameText::Get("STR_NEWHIGHSCORE"));
    }
}

void UIScreen_ResultsScreen::SilenceMission() {
    if (ZRMusic* music = ZRMusic::GetInstance()) {
        const ZRMusicPlace place = music->PlaceAfterFade(c_TimeToFadeOutGameMusic);
        m_timeInGameMusicStopped = place.clipTime;
        m_InGameMusicID = place.musicID;
        music->StopCurrentMusic(c_TimeToFadeOutGameMusic);
    }
    ZRAudio::Play("MissionSuccess", Object().Position());
}

void UIScreen_ResultsScreen::BeginSequence(ZRTweenSequencer* sequencer, bool firstTime) {
    m_tweenSequencer = sequencer;
    sequencer->Reset();
    if (!firstTime) sequencer->Skip();
    m_startedTweenSequencer = !firstTime;
    m_restartButton->SetInteractable(false);
    m_continueButton->SetInteractable(false);
}

void UIScreen_ResultsScreen::Process(float fTimeStep) {
    UIScreen::Process(fTimeStep);
    if (m_tweenSequencer && m_startedTweenSequencer && !m_continueButton->InteractableFlag()) {
        if (m_tweenSequencer->IsTweening() && results_screen::WantsToSeeAll()) m_tweenSequencer->Skip();
        if (!m_tweenSequencer->IsTweening()) OfferWayOut();
    }
    if (m_restartButton->InteractableFlag() && m_results.m_showReviewGameDialog) {
        m_results.m_showReviewGameDialog = ScoreData::GetResults().m_showReviewGameDialog = false;
        ZRRating::ShowRatingDialog(1);
    }

    if (GetState() != ZRUIScreenState::Active || !m_tweenSequencer) return;
    UICurrencyBar* bar = UICurrencyBar::GetInstance();
    if (!std::exchange(m_startedTweenSequencer, true)) {
        m_tweenSequencer->Play(true);
        if (bar) bar->LockDisplay(true, true, false);
    }
    if (bar && !m_tweenSequencer->IsTweening()) bar->LockDisplay(false, false, false);
}

void UIScreen_ResultsScreen::OfferWayOut() {
    m_continueButton->SetInteractable(true);
    m_restartButton->SetInteractable(true);
    if (ZRMusic* music = ZRMusic::GetInstance(); music && !m_InGameMusicID.empty())
        music->PlayMusic(m_InGameMusicID, true, 1, 1, m_timeInGameMusicStopped);
}

void UIScreen_ResultsScreen::RestartButtonPressed() {
    GameData::GetInstance().GetPlayerData().DoIntegrityCheckForMissionStart(
        [screen = Ref<UIScreen_ResultsScreen>(this)] {
            if (screen) screen->RestartMission();
        });
}

void UIScreen_ResultsScreen::RestartMission() {
    if (Game* game = Game::GetInstance()) game->ExitUI(EExitUIType::Restart);
    OnExitScreen();
}

void UIScreen_ResultsScreen::ContinueButtonPressed() {
    if (Game* game = Game::GetInstance()) game->ExitUI(EExitUIType::ExitToFE);
    if (ZRMusic* music = ZRMusic::GetInstance()) music->PlayMusic(c_FEMusicID);
    OnExitScreen();
}

void UIScreen_ResultsScreen::OnExitScreen() { AudioFades::DisableLowPassFilters(); }

void UIScreen_ResultsScreen::Exit() {
    UIScreen::Exit();
    m_specialMissionPic->SetTexture(nullptr);
    // The shop can be opened while the figures still count.
    if (UICurrencyBar* bar = UICurrencyBar::GetInstance()) bar->LockDisplay(false, false, false);
}
