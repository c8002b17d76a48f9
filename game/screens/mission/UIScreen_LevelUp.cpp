/*
 * Runs the page shown after a mission that raised the player's level. Enter sets the experience
 * display to its state before the mission, lists what the new level brings and starts a chain of
 * phases. Process moves that chain on, from the filling bar to the rewards popping up line by
 * line, and the button to leave works only once the last phase is reached. Gold is worked out with
 * the list but paid on leaving. A debt kept in the save data covers a page that was never left
 * properly; both ways of paying clear it, so the same gold isn't paid twice.
 */
#include "game/screens/mission/UIScreen_LevelUp.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/Image.h"
#include "engine/data/Fields.h"
#include "engine/effects/ParticleEmitter.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/ZRMath.h"
#include "game/foundation/save/ZRCloudSaveKeyValueStore.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/UnlockDefs.h"
#include "game/gamedata/rewards/RewardKinds.h"
#include "game/gamedata/rewards/RewardSystem.h"
#include "game/liveops/quests/QuestSystem.h"
#include "game/mission/score/ScoreData.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/services/analytics/Analytics.h"
#include "game/services/platform/AchievementManager.h"
#include "game/shell/widgets/UICurrencyBar.h"
#include "game/shell/widgets/UIPlayerLevelDisplay.h"
#include "game/ui/screens/ZRUIScreenButton.h"
#include "game/ui/screens/ZRUIScreenManager.h"
#include "game/ui/screens/ZRUITweeners.h"

namespace level_up {

// Holds the level, not the amount, so the gold is worked out afresh when the debt is paid.
constexpr std::string_view kOwedLevelKey = "LevelUp.GoldOwedFor";  // 0: none

}  // namespace level_up

// One line

void LevelUpRewardTweener::Describe(Fields<LevelUpRewardTweener>& f) {
    f.Base<ZRTweener>();
    FIELD(m_image);
    FIELD(m_text);
    FIELD(m_particles);
}

// The emitters are started here and not in ApplyValue, so they fire once per play instead of at
// each step. Empty entries in the list are skipped.
void LevelUpRewardTweener::Play(bool bForward) {
    ZRTweener::Play(bForward);
    for (ParticleEmitter* emitter : m_particles)
        if (emitter) emitter->Play();
}

void LevelUpRewardTweener::ApplyValue() {
    constexpr float kSwell = 0.3f;
    if (m_image) {
        m_image->SetAlpha(ZRMath::EaseIn(m_fValue));
        // The sine is 0 at both ends, so the image starts and ends at its normal size: at a value
        // of 0.5 it is 1.3 times as large, at 1 it is back to 1.
        m_image->Object().SetLocalScale(Vec3(1 + kSwell * std::sin(m_fValue * Math::kPi)));
    }
    if (m_text) m_text->SetAlpha(m_fValue);
}

void LevelUpRewardItem::Describe(Fields<LevelUpRewardItem>& f) {
    f.Base<Component>();
    FIELD(m_root).Required();
    FIELD(m_tweener).Required();
    FIELD(m_nameLabel).Required();
    FIELD(m_audioID);
}

void LevelUpRewardItem::Hide() { Object().SetActive(false); }

// Undoes Hide. The tweener is reset so that the line waits at the start of its animation until
// Play.
void LevelUpRewardItem::Init(const std::string& name) {
    Object().SetActive(true);
    m_root->SetActive(true);
    m_nameLabel->SetText(name);
    m_tweener->Reset();
}

void LevelUpRewardItem::Play() {
    m_tweener->Play(true);
    ZRAudio::Play2D(m_audioID);
}

// The screen

void UIScreen_LevelUp::Describe(Fields<UIScreen_LevelUp>& f) {
    f.Base<UIScreen>();
    FIELD(m_playerLevelDisplay).Required();
    FIELD(m_sparkles);
    FIELD(m_continueButton).Required();
    FIELD(m_barGroupTweener).Required();
    FIELD(m_rewardsGroupTweener).Required();
    FIELD(m_rewardItemForge).Required();
    FIELD(m_rewardItemHP).Required();
    FIELD(m_rewardItemCustomisation).Required();
    FIELD(m_rewardItemQuest).Required();
    FIELD(m_rewardItemGold).Required();
    OPERATION(ContinueButtonPressed);
}

// The bar starts from the results' values before the mission, while the rewards go by the player's
// present level, so the mission's experience must already have been added when this runs.
void UIScreen_LevelUp::Enter() {
    UIScreen::Enter();
    const ScoreDataResults& results = ScoreData::GetResults();
    m_playerLevelDisplay->InitAnimatedXPGain(results.m_levelBefore, results.m_xpBefore);
    m_continueButton->SetInteractable(false);
    m_barGroupTweener->Reset();
    m_rewardsGroupTweener->Reset();
    EnterPhase(EPhase::AnimateXP);

    const int level = GameData::GetInstance().GetPlayerData().GetCurrentLevel();
    ListRewards(level);
    Analytics::GetCastedInstance().RecordEvent_LevelUp(level);
    AchievementManager::GetInstance().OnNewLevelReached(level);
    // Stays off until ContinueButtonPressed turns the buttons on again.
    UICurrencyBar::EnableButtons(false);
}

// All lines are hidden first, since those shown for an earlier level may not apply to this one.
// The order of the AddReward calls is the order in which the lines are revealed.
void UIScreen_LevelUp::ListRewards(int level) {
    const GameData& data = GameData::GetInstance();
    m_rewardItems.clear();
    for (LevelUpRewardItem* item :
         {m_rewardItemForge, m_rewardItemHP, m_rewardItemCustomisation, m_rewardItemQuest, m_rewardItemGold})
        item->Hide();

    AddReward(*m_rewardItemHP, GameText::Get("STR_LEVELUPREWARD_HITPOINTS"));
    if (const int unlocked = data.GetUnlockDefs().GetNumItemsUnlockedAtLevel(level); unlocked > 0)
        AddReward(*m_rewardItemCustomisation, GameText::Get(unlocked == 1 ? "STR_LEVELUPREWARD_CUSTOMISATION"
                                                                          : "STR_LEVELUPREWARD_CUSTOMISATIONS"));
    if (const std::string_view slot = data.GetQuestSystem().GetQuestSlotUnlockStringId(level); !slot.empty())
        AddReward(*m_rewardItemQuest, GameText::Get(slot));
    // Kept for ContinueButtonPressed, which pays exactly the amount shown here. With 0 the gold
    // line stays hidden.
    m_hardCurrencyReward = GetGoldFor(level);
    if (m_hardCurrencyReward > 0)
        AddReward(*m_rewardItemGold, GameText::Get("STR_LEVELUPREWARD_GOLD") + " " +
                                         GameText::GetCurrencyString(ECurrencyType::Hard, m_hardCurrencyReward));
}

void UIScreen_LevelUp::AddReward(LevelUpRewardItem& item, const std::string& name) {
    item.Init(name);
    m_rewardItems.push_back(&item);
}

// Only for the level that was reached, even when the mission raised the player by several.
int UIScreen_LevelUp::GetGoldFor(int level) {
    const RewardSystem& rewards = GameData::GetInstance().GetRewardSystem();
    // An entry named after the level itself wins, such as "7" for level 7; otherwise "Default" is
    // used, worked out for the same level. No reward, or one in another currency, counts as 0, and
    // so does a negative amount.
    RewardPtr gold = rewards.CreateRewardInstance("LevelUpGold", std::to_string(level), level, true);
    if (!gold) gold = rewards.CreateRewardInstance("LevelUpGold", "Default", level);
    const auto* amount = CurrencyOf(gold);
    return amount && amount->m_curType == ECurrencyType::Hard ? std::max(0, amount->m_count) : 0;
}

void UIScreen_LevelUp::EnterPhase(EPhase phase) {
    m_phase = phase;
    // Each phase starts its timer at 0. The two delays count up from there, but RevealRewards
    // counts down, so its first line comes on the next Process.
    m_phaseTimer = 0;
    switch (phase) {
    case EPhase::AnimateXP: break;
    case EPhase::MoveXPBar: m_barGroupTweener->Play(true); break;
    case EPhase::ShowRewardsPanel:
        m_rewardsGroupTweener->Play(true);
        if (m_sparkles) m_sparkles->Play();
        break;
    case EPhase::DisplayRewards: break;
    case EPhase::Idle: m_continueButton->SetInteractable(true); break;
    }
}

void UIScreen_LevelUp::Process(float fTimeStep) {
    UIScreen::Process(fTimeStep);
    switch (m_phase) {
    case EPhase::AnimateXP:
        if (m_playerLevelDisplay->HasFinishedAnimating()) return EnterPhase(EPhase::MoveXPBar);
        // The bar must not start to fill while the screen is still coming in, so this waits for
        // the active state as well as for the display.
        if (!m_playerLevelDisplay->IsWaitingToAnimate() || GetState() != ZRUIScreenState::Active) return;
        m_playerLevelDisplay->BeginAnimatedXPGain();
        if (UICurrencyBar* bar = UICurrencyBar::GetInstance()) bar->LockDisplay(true, true, false);
        return;
    case EPhase::MoveXPBar:
        if ((m_phaseTimer += fTimeStep) > k_fMoveXPBarDelay) EnterPhase(EPhase::ShowRewardsPanel);
        return;
    case EPhase::ShowRewardsPanel:
        if ((m_phaseTimer += fTimeStep) > k_fShowRewardsPanelDelay) EnterPhase(EPhase::DisplayRewards);
        return;
    case EPhase::DisplayRewards: return RevealRewards(fTimeStep);
    case EPhase::Idle: return;
    }
}

// Reveals one line each time the timer runs out, without waiting for its animation to end. Four
// lines start at about 0, 0.35, 0.7 and 1.05 seconds; the empty list is noticed at about 1.4, and
// only then can the player continue.
void UIScreen_LevelUp::RevealRewards(float seconds) {
    if ((m_phaseTimer -= seconds) > 0) return;
    if (m_rewardItems.empty()) return EnterPhase(EPhase::Idle);
    m_rewardItems.front()->Play();
    m_rewardItems.erase(m_rewardItems.begin());
    m_phaseTimer = k_fTimeBetweenRewardPopups;
}

// There is room for one level only: a later call replaces the earlier debt, and 0 clears it.
void UIScreen_LevelUp::OweGoldFor(int level) {
    GameData::GetInstance().GetSaveData()->SetInt(level_up::kOwedLevelKey, level);
}

void UIScreen_LevelUp::PayOwedGold() {
    const GameData& data = GameData::GetInstance();
    // A debt can't pay for more than the player has reached: with 9 owed at level 7, the gold for
    // level 7 is paid. The 0 that stands for no debt passes through and ends the call below.
    const int level =
        std::min(data.GetSaveData()->GetInt(level_up::kOwedLevelKey), data.GetPlayerData().GetCurrentLevel());
    if (level <= 0) return;
    data.GetPlayerData().AddCurrency(GetGoldFor(level), ECurrencyType::Hard);
    AchievementManager::GetInstance().OnNewLevelReached(level);  // the page may not even have opened
    OweGoldFor(0);
}

void UIScreen_LevelUp::ContinueButtonPressed() {
    GameData& data = GameData::GetInstance();
    OweGoldFor(0);
    // The exchange leaves 0 behind, so a second press pays nothing. The debt is cleared before the
    // save is requested, so that the save doesn't hold both the gold and the debt.
    if (const int gold = std::exchange(m_hardCurrencyReward, 0); gold > 0) {
        data.GetPlayerData().AddCurrency(gold, ECurrencyType::Hard);
        data.RequestSaveGame();
    }
    UICurrencyBar::EnableButtons(true);
    ZRUIScreenManager::ActivateScreen(m_nextScreenName);
}
