/*
 * Shows a patrol's results and lets the salvaged amount grow before the player's eyes. Enter takes
 * a copy of the results, fills in the fixed figures and queues the factors that are to be shown
 * one by one. After a short delay Process works through that queue, and only when it is empty may
 * the rating dialog come up. The delay and the animation run on RealTime, not on the time step
 * passed in.
 */
#include "game/screens/mission/UIScreen_PatrolResultsScreen.h"

#include "engine/canvas/Image.h"
#include "engine/canvas/Sprite.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/RealTime.h"
#include "game/foundation/runtime/ZRMath.h"
#include "game/foundation/text/GameText.h"
#include "game/foundation/text/ZRTextStringID.h"
#include "game/mission/host/Game.h"
#include "game/mission/score/ScoreData.h"
#include "game/presentation/audio/AudioFades.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/audio/ZRMusic.h"
#include "game/screens/mission/UIScreen_ResultsScreen.h"
#include "game/services/platform/ZRRating.h"
#include "game/shell/widgets/UICurrencyBar.h"

namespace patrol_results {

constexpr float kSecondsEach = 2;

std::string Percentage(float value) { return GameText::Format("STR_VALUE_PERCENTAGE_1DP", value); }

// A list that is too short for the rank gives no sprite instead of reading past its end.
std::shared_ptr<Sprite> At(const std::vector<std::shared_ptr<Sprite>>& sprites, PatrolRank rank) {
    const auto index = static_cast<size_t>(rank);
    return index < sprites.size() ? sprites[index] : nullptr;
}

void ShowStringID(ZRTextStringID& label, std::string_view id) {
    label.SetStringID(id);
    label.RefreshTextFromStringID();
}

}  // namespace patrol_results

void UIScreen_PatrolResultsScreen::Describe(Fields<UIScreen_PatrolResultsScreen>& f) {
    f.Base<UIScreen>();
    FIELD(m_performanceDialog).Required();
    FIELD(m_timeBonusColors);
    FIELD(m_timeBonusValue).Required();
    FIELD(m_healthBonusValue).Required();
    FIELD(m_killBonusValue).Required();
    FIELD(m_xpEarnedLabel).Required();
    FIELD(m_killsXpEarnedLabel).Required();
    FIELD(m_missionXpEarnedLabel).Required();
    FIELD(m_softCurrencyRewards).Required();
    FIELD(m_softCurrencySalvagedRewards).Required();
    FIELD(m_rankTitle).Required();
    FIELD(m_rankImage).Required();
    FIELD(m_rankImageList);
    FIELD(m_multiplierImgTransform).Required();
    FIELD(m_consumableCurrencyBoost);
    FIELD(m_rankOreMultImg);
    FIELD(m_multiplierAnimCurve);
    OPERATION(ContinueButtonPressed);
}

void UIScreen_PatrolResultsScreen::Enter() {
    UIScreen::Enter();
    m_results = ScoreData::GetResults();
    m_achievedPatrolRank = m_results.m_patrolRank;
    const auto rank = static_cast<size_t>(m_achievedPatrolRank);
    // The rank's value indexes both string lists directly, so each needs an entry for every rank
    // that a patrol can give.
    patrol_results::ShowStringID(*m_performanceDialog, m_rankBuddyDialog[rank]);
    patrol_results::ShowStringID(*m_rankTitle, m_rankNameList[rank]);
    m_rankImage->SetSprite(patrol_results::At(m_rankImageList, m_achievedPatrolRank));
    ShowFigures();
    // QueueMultipliers must run first, as the amount it returns is the one that the queued factors
    // then raise.
    ShowSalvage(QueueMultipliers());
    ShowMultiplierBadge(nullptr);
    if (ZRMusic* music = ZRMusic::GetInstance()) music->StopCurrentMusic(0.1f);
    ZRAudio::Play("MissionSuccess", Object().Position());
}

void UIScreen_PatrolResultsScreen::ShowFigures() {
    using patrol_results::Percentage;
    // Accuracy is kills out of kills and misses together: 30 kills and 10 misses give 75 percent.
    // Without any shots it shows 0, which avoids dividing by zero.
    const int shots = m_results.m_numKills + m_results.m_numMisses;
    m_timeBonusValue->SetText(ScoreData::FormatTimeString(m_results.m_timeElapsed, true) + "s");
    m_timeBonusValue->SetColor(
        UIScreen_ResultsScreen::GetPatrolTimeBonusColor(m_results.m_patrolTimeBonusPercentage, m_timeBonusColors));
    m_healthBonusValue->SetText(Percentage(m_results.m_healthBonusPercentage * 100));
    m_killBonusValue->SetText(
        Percentage(shots > 0 ? 100.f * static_cast<float>(m_results.m_numKills) / static_cast<float>(shots) : 0));
    m_missionXpEarnedLabel->SetText(GameText::Format("STR_XPVALUE", m_results.m_xpFromMission));
    // Taken as the rest of the total, so the two parts add up to the sum shown below.
    m_killsXpEarnedLabel->SetText(GameText::Format("STR_XPVALUE", m_results.m_xpEarned - m_results.m_xpFromMission));
    m_xpEarnedLabel->SetText(GameText::Format("STR_XPVALUE", m_results.m_xpEarned));
    m_softCurrencyRewards->SetText(GameText::GetCurrencyString(ECurrencyType::Soft, m_results.m_softCurrencyReward));
}

// Gives the amount before those that are queued. Only the two best ranks' factor is worth a show of its own.
int UIScreen_PatrolResultsScreen::QueueMultipliers() {
    m_patrolRewardMultiplierDataList.clear();
    m_patrolRewardMultiplierAnimTimer = 0;
    // A rank without a show of its own has its factor in the starting amount already. With a base
    // of 100, a rank factor of 1.2 and a boost of 2, a low rank starts at 120 and grows to 240 in
    // one step; a high one goes from 100 to 200 and then to 240.
    const bool showsRank = m_achievedPatrolRank >= PatrolRank::Rank4;
    float amount = static_cast<float>(m_results.m_softCurrencySalvagedBaseAmount);
    if (!showsRank) amount *= m_results.m_softCurrencySalvagedRankMultiplier;
    // A factor of exactly 1 would change nothing, so it gets no step. For a lower rank the queue
    // then stays empty and nothing is animated.
    if (m_results.m_softCurrencySalvagedVIPAndConsumableMultiplier != 1)
        m_patrolRewardMultiplierDataList.push_back(
            {m_consumableCurrencyBoost, m_results.m_softCurrencySalvagedVIPAndConsumableMultiplier});
    if (showsRank)
        m_patrolRewardMultiplierDataList.push_back({patrol_results::At(m_rankOreMultImg, m_achievedPatrolRank),
                                                    m_results.m_softCurrencySalvagedRankMultiplier});
    return ZRMath::RoundToNiceFriendlyInt(amount);
}

void UIScreen_PatrolResultsScreen::ShowSalvage(int amount) {
    m_CurrentAmountOfSalvagedSoftCurrency = amount;
    m_softCurrencySalvagedRewards->SetText(GameText::GetCurrencyString(ECurrencyType::Soft, amount));
}

void UIScreen_PatrolResultsScreen::Process(float fTimeStep) {
    UIScreen::Process(fTimeStep);
    if (UICurrencyBar* bar = UICurrencyBar::GetInstance(); bar && GetState() == ZRUIScreenState::Active)
        bar->LockDisplay(false, false, false);
    if (m_delayBeforeShowingRewardMultAnims > 0) {
        m_delayBeforeShowingRewardMultAnims -= RealTime::deltaTime();
    } else if (!m_patrolRewardMultiplierDataList.empty()) {
        AnimateMultipliers();
    } else if (m_results.m_showReviewGameDialog) {
        ZRRating::ShowRatingDialog(1);
        // Cleared in the shared results as well as in this copy, or the next Enter would copy the
        // flag and ask again.
        m_results.m_showReviewGameDialog = ScoreData::GetResults().m_showReviewGameDialog = false;
    }
}

// Works on the first step in the queue, which stays there while it is shown. When its time is up
// it is removed, and the next one begins within the same call.
void UIScreen_PatrolResultsScreen::AnimateMultipliers() {
    auto& steps = m_patrolRewardMultiplierDataList;
    if (m_patrolRewardMultiplierAnimTimer > patrol_results::kSecondsEach) {
        m_patrolRewardMultiplierAnimTimer = 0;
        steps.erase(steps.begin());
    }
    SceneObject& figure = m_softCurrencySalvagedRewards->Object();
    // The last step is over: the badge goes, and the figure returns to normal size wherever the
    // curve had left it.
    if (steps.empty()) {
        ShowMultiplierBadge(nullptr);
        return figure.SetLocalScale(Vec3(1));
    }
    // This is called each frame, but the exchange marks the step as applied, so the amount is
    // multiplied only once.
    if (!std::exchange(steps.front().applied, true)) {
        ShowMultiplierBadge(steps.front().rewardTypeImg);
        const float grown = steps.front().multiplier * static_cast<float>(m_CurrentAmountOfSalvagedSoftCurrency);
        // The last step shows the amount from the results and not the product, so rounding on the
        // way can't leave a different figure on the page.
        ShowSalvage(steps.size() == 1 ? m_results.m_softCurrencySalvaged : ZRMath::RoundToNiceFriendlyInt(grown));
    }
    m_patrolRewardMultiplierAnimTimer += RealTime::deltaTime();
    // Badge and figure share one scale, so they pulse together.
    const Vec3 scale(m_multiplierAnimCurve.Evaluate(m_patrolRewardMultiplierAnimTimer));
    m_multiplierImgTransform->Object().SetLocalScale(scale);
    figure.SetLocalScale(scale);
}

// No sprite means no badge. A factor without a picture therefore still raises the figure, just
// without a badge beside it.
void UIScreen_PatrolResultsScreen::ShowMultiplierBadge(std::shared_ptr<Sprite> sprite) {
    m_multiplierImgTransform->Object().SetActive(sprite != nullptr);
    if (sprite) m_multiplierImgTransform->SetSprite(std::move(sprite));
}

// Game and music may each be absent and are then passed over; the low-pass filters are switched
// off either way.
void UIScreen_PatrolResultsScreen::ContinueButtonPressed() {
    constexpr float kUnheard = 0.00001f;  // the front end turns it up
    if (Game* game = Game::GetInstance()) game->ExitUI(EExitUIType::ExitToFE);
    if (ZRMusic* music = ZRMusic::GetInstance()) music->PlayMusic("CM_Briefing", true, kUnheard);
    OnExitScreen();
}

void UIScreen_PatrolResultsScreen::OnExitScreen() { AudioFades::DisableLowPassFilters(); }
