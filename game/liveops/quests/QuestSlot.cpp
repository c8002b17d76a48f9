/*
 * Runs one quest slot from drawing a quest to paying its reward. CheckForCompletion notices a
 * finished quest and announces it once, CollectReward pays and empties the slot, and
 * CheckForNewQuest fills it again, at once or when the timer runs out. m_completed holds back a
 * new quest until the reward is collected and a later CheckForCompletion has cleared the flag.
 * Load and Save keep the quest, its reward and the expiry time under the slot's own prefix.
 */
#include "game/liveops/quests/QuestSlot.h"

#include <fmt/format.h>

#include "game/foundation/save/SavedKeys.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/rewards/RewardSystem.h"
#include "game/liveops/quests/QuestSystem.h"
#include "game/mission/score/ScoreData.h"
#include "game/online/facade/BackEndTime.h"
#include "game/screens/mission/UIQuestCompleteNotification.h"
#include "game/services/analytics/Analytics.h"
#include "game/services/analytics/AnalyticsHelper.h"
#include "game/services/platform/AchievementManager.h"
#include "game/ui/dialogs/ZRUINotificationManager.h"

namespace quest_slot {

// Lies so far back that a slot with a timer but no saved expiry draws a quest at the first check.
const DateTime kNeverSet{1900, 1, 1};

}  // namespace quest_slot

QuestSlot::QuestSlot(QuestSystem& questSystem, const Rules& rules)
    : m_questSystem(questSystem),
      m_rules(rules),
      m_savePrefix(fmt::format("Quests.{}", EnumName(rules.slot))),
      m_expiryTime(quest_slot::kNeverSet) {}

bool QuestSlot::IsUnlocked() const {
    const GameDataPlayer& player = GameData::GetInstance().GetPlayerData();
    // The VIP slot needs the level as well as a VIP level above 0.
    return player.GetCurrentLevel() >= m_rules.unlockLevel &&
           (m_rules.slot != EQuestSlot::VIP || player.GetVIPLevel() > 0);
}

std::string QuestSlot::GetTitle() const { return GameText::Get(m_rules.slotNameStringId); }

std::string QuestSlot::GetLockedMessage() const {
    const bool vip = m_rules.slot == EQuestSlot::VIP;
    return GameText::Format(vip ? "STR_QUESTSLOT_UNLOCKSAT_VIP" : "STR_QUESTSLOT_UNLOCKSAT", m_rules.unlockLevel);
}

std::string QuestSlot::GetNoQuestMessage() const {
    const TimeSpan left = BackEndTime::TimeUntil(m_expiryTime);
    if (!UsesTimer() || left == TimeSpan::Zero()) return GameText::Get("STR_QUESTSLOT_MORESOON");
    return GameText::Format("STR_QUESTSLOT_MOREINTIME", ScoreData::FormatTimeSpan(left, false));
}

std::string QuestSlot::GetTimerString() const {
    const TimeSpan left = m_expiryTime - BackEndTime::GetCurrentSyncedUTCTime();
    // A quest past its time shows dashes instead of a negative time.
    return UsesTimer() && left >= TimeSpan::Zero() ? ScoreData::FormatTimeSpan(left, false) : "-:--:--";
}

// From one quest to the next

void QuestSlot::CheckForCompletion() {
    // Returning here leaves m_cheatSkip set, so that CheckForNewQuest can fill an empty slot
    // without waiting for the timer.
    if (!m_activeQuest) {
        m_completed = false;
        return;
    }
    // Asked only while the quest is open, so the announcement, the achievement and the analytics
    // event come once per quest.
    if (!m_completed) {
        m_completed = m_activeQuest->IsCompleted() || m_cheatSkip;
        if (m_completed) AnnounceCompletion();
    }
    m_cheatSkip = false;
}

void QuestSlot::AnnounceCompletion() const {
    if (ZRUINotification* toast = ZRUINotificationManager::GetListedNotification("UIQuestCompleteNotification"))
        ZRUINotificationManager::QueueEntry(
            std::make_unique<UIQuestCompleteNotificationData>(toast, m_activeQuest, m_rules.slot));
    AchievementManager::GetInstance().OnQuestCompleted();
    Analytics::GetCastedInstance().RecordEvent_QuestCompleted(*this);
    GameData::GetInstance().RequestSaveGame();
}

void QuestSlot::CheckForNewQuest() {
    // A finished quest waits for its reward to be collected, even past the end of its period.
    if (m_completed) return;
    // With a timer, the end of the period replaces even an unfinished quest, and a slot emptied
    // early stays empty until then. Without one, a new quest comes as soon as the slot is empty.
    if (!(UsesTimer() ? IsPeriodOver() : !m_activeQuest) && !m_cheatSkip) return;
    m_cheatSkip = false;
    CreateQuest();
}

// Also when it would end later than the next one: it began while the clock was ahead. Clocks may differ by a day.
bool QuestSlot::IsPeriodOver() const {
    // On the 5th a daily quest should end at midnight to the 6th. An expiry up to midnight to the
    // 7th is accepted; a later one is treated as over.
    return BackEndTime::GetCurrentSyncedUTCTime() >= m_expiryTime || m_expiryTime > EndOfPeriod().AddDays(1);
}

void QuestSlot::TakeQuest(std::shared_ptr<QuestTypeBase> quest) {
    m_activeQuest = nullptr;  // or it could not be drawn again
    m_completed = false;
    // A quest passed in, as by a session line, is used as it is; otherwise the system draws one
    // for this slot.
    m_activeQuest = quest ? std::move(quest) : m_questSystem.CreateQuest(m_rules.slot);
    // With nothing to draw, the expiry time is not moved, so the next check can try again.
    if (!m_activeQuest) return;
    if (UsesTimer()) m_expiryTime = EndOfPeriod();

    GameData& data = GameData::GetInstance();
    const int level = data.GetPlayerData().GetCurrentLevel();
    const std::string set(m_rules.rewardSetId);
    // In the Progress slot the quest itself names its reward; the other slots have one made from
    // their set for the player's level.
    m_reward = m_rules.slot == EQuestSlot::Progress
                   ? data.GetRewardSystem().GetRewardInstance(set, m_activeQuest->GetRewardID(), level, 0, false)
                   : data.GetRewardSystem().CreateRewardInstance(set, "", level);
    Analytics::GetCastedInstance().RecordEvent_QuestActivated(*this);
    data.RequestSaveGame();  // or a restart would draw another
}

// Midnight; for a week's quest that of a Monday, and of the second one on a Sunday.
DateTime QuestSlot::EndOfPeriod() const {
    constexpr int kDaysAWeek = 7;
    const DateTime today = BackEndTime::GetCurrentSyncedUTCTime().Date();
    if (m_rules.slot != EQuestSlot::Weekly) return today.AddDays(1);
    // Sunday counts as 0. On a Wednesday, 8 - 3 adds 5 days and gives the coming Monday; on a
    // Monday, 8 - 1 adds a full week.
    return today.AddDays(kDaysAWeek + 1 - static_cast<int>(today.DayOfWeek()));
}

void QuestSlot::RecordCollection() const {
    std::string product = m_activeQuest->GetQuestDefID();
    // A quest with a target of 5 is recorded as its ID followed by " (5)", while single goals keep
    // the bare ID.
    if (const int count = m_activeQuest->GetTargetCount(); count > 1) product += fmt::format(" ({})", count);
    const RewardList rewards = m_reward ? RewardList{m_reward} : RewardList();
    Analytics::GetCastedInstance().RecordEvent_Transaction(
        AnalyticsHelper::CreatePurchaseTransaction("Quest Collect", product, Analytics::GenerateID(),
                                                   ECurrencyType::Soft, 0, AnalyticsHelper::CreateProducts(rewards)),
        false);
}

void QuestSlot::CollectReward() {
    // The quest is cleared at the end, so a second call does nothing and the reward is not paid
    // twice.
    if (!m_activeQuest || !m_completed) return;
    // Must come before the quest is cleared, since its ID and target are read here.
    RecordCollection();
    if (m_reward) m_reward->Award(ItemCrateType::QuestReward);
    // The mark goes to the shared definition, because the slot's own copy is dropped right after.
    if (QuestTypeBase* definition = m_questSystem.GetQuestDef(m_activeQuest->GetQuestDefID()))
        definition->MarkAsCompleted();
    m_activeQuest = nullptr;
}

void QuestSlot::Abandon() {
    // The expiry time stays, so a slot with a timer does not get a replacement before its period
    // ends.
    m_activeQuest = nullptr;
    m_reward = nullptr;
}

// The saved game

// A slot that is locked keeps its quest: whether the monthly pass opens it is not known this early.
void QuestSlot::Load(const ZRKeyValueStore& store) {
    const SavedKeyReader read{store, m_savePrefix};
    std::string definitionID;
    read(".questDef", definitionID);
    const QuestTypeBase* definition = m_questSystem.GetQuestDef(definitionID);
    // An ID that no longer has a definition leaves the slot empty.
    m_activeQuest = definition ? definition->Instantiate(m_rules.slot) : nullptr;
    m_reward = nullptr;
    m_completed = m_cheatSkip = false;
    // The quest's saved values must be in place before IsQuestValidOnLoad, which judges by them.
    if (m_activeQuest) m_activeQuest->Load(store, m_savePrefix);
    if (m_activeQuest && !m_activeQuest->IsQuestValidOnLoad()) m_activeQuest = nullptr;
    if (m_activeQuest) {
        read(".completed", m_completed);
        if (RewardInstance::IsSaved(store, m_savePrefix))
            m_reward = std::make_shared<RewardInstance>(store, m_savePrefix);
    }
    // Read even without a quest, so that an emptied slot goes on waiting after a restart.
    if (UsesTimer()) read(".expiry", m_expiryTime, {.fallback = quest_slot::kNeverSet});
}

void QuestSlot::Save(ZRKeyValueStore& store) const {
    const SavedKeyWriter write{store, m_savePrefix};
    // Written for an empty slot too, so that the ID of the former quest does not come back on
    // loading.
    write(".questDef", m_activeQuest ? m_activeQuest->GetQuestDefID() : std::string());
    if (UsesTimer()) write(".expiry", m_expiryTime);
    if (!m_activeQuest) return;
    // The quest may have been done since the last check.
    write(".completed", m_completed || m_activeQuest->IsCompleted());
    m_activeQuest->Save(store, m_savePrefix);
    // Without a reward, an earlier one under the same prefix has to be removed, or Load would
    // attach it to this quest.
    if (m_reward)
        m_reward->Save(store, m_savePrefix);
    else
        RewardInstance::RemoveSaved(store, m_savePrefix);
}
