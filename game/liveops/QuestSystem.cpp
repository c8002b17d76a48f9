/*
 * Gives a quest slot its texts, its lock and the handing over of its reward. The texts are looked
 * up by string ID, and the timers measure the slot's expiry against the synced server time rather
 * than the device's clock. A slot moves from an active quest to a completed one and, through
 * CollectReward, back to empty.
 */
#include "game/liveops/QuestSystem.h"

#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/mission/score/ScoreData.h"
#include "game/online/facade/BackEndTime.h"

namespace {

std::string_view GoToTextID(QuestTypeBase::EScreen screen) {
    using enum QuestTypeBase::EScreen;
    switch (screen) {
    case Campaign: return "STR_CAMPAIGN_MAP";
    case Crafting: return "STR_CRAFTING";
    case Wargear: return "STR_WARGEAR";
    case Settings: return "STR_SETTINGS";
    case Codex: return "STR_CODEX";
    case Customisation: return "STR_CUSTOMISE";
    case PeriodicChallenge: return "STR_EVENTS";
    case ViewKnight: return "STR_VIEW_KNIGHT";
    case FacebookConnect:
    case FacebookInvite: return "STR_FACEBOOK";
    case None:
    case Count: break;
    }
    // Reached for None and Count, and gives an empty ID, for which GetGoToString returns an empty
    // string without a lookup.
    return {};
}

}  // namespace

std::string QuestTypeBase::GetGoToString() const {
    const std::string_view id = GoToTextID(m_screen);
    return id.empty() ? std::string() : GameText::Get(id);
}

bool QuestSlot::IsUnlocked() const {
    const GameDataPlayer& player = GameData::GetInstance().GetPlayerData();
    // The VIP slot needs both: with an unlock level of 5, a player of level 7 without a VIP level
    // opens the other slots but not this one.
    return player.GetCurrentLevel() >= m_unlockLevel && (m_slot != EQuestSlot::VIP || player.GetVIPLevel() > 0);
}

std::string QuestSlot::GetTitle() const { return GameText::Get(m_slotNameStringId); }

std::string QuestSlot::GetLockedMessage() const {
    return GameText::Format(m_slot == EQuestSlot::VIP ? "STR_QUESTSLOT_UNLOCKSAT_VIP" : "STR_QUESTSLOT_UNLOCKSAT",
                            m_unlockLevel);
}

std::string QuestSlot::GetNoQuestMessage() const {
    const TimeSpan left = m_expiryTime - BackEndTime::GetCurrentSyncedUTCTime();
    // Once the time is up there is nothing to count down, so the text promises no time.
    if (!m_usesTimer || left <= TimeSpan::Zero()) return GameText::Get("STR_QUESTSLOT_MORESOON");
    return GameText::Format("STR_QUESTSLOT_MOREINTIME", ScoreData::FormatTimeSpan(left, false));
}

std::string QuestSlot::GetTimerString() const {
    const TimeSpan left = m_expiryTime - BackEndTime::GetCurrentSyncedUTCTime();
    return m_usesTimer && left >= TimeSpan::Zero() ? ScoreData::FormatTimeSpan(left, false) : "-:--:--";
}

void QuestSlot::CollectReward() {
    // Since the quest is cleared below, a second call stops here and cannot award the reward
    // twice.
    if (!m_activeQuest || !m_completed) return;
    if (m_reward) m_reward->Award(ItemCrateType::QuestReward);
    m_activeQuest = nullptr;
    m_completed = false;
}
