/*
 * Holds what the kinds of quest share: whether a definition may be handed out, how a copy starts
 * in a slot, and how large its target is. A definition is tested by slot, platform, unlock level
 * and its spent mark. BeginIn then turns a copy into a running quest and has it roll a target, for
 * which GenerateTargetCount is the common helper. The spent mark is saved apart from a running
 * quest's progress.
 */
#include "game/liveops/quests/QuestTypeBase.h"

#include <algorithm>

#include "engine/core/SharedRandom.h"
#include "engine/core/Strings.h"
#include "engine/data/Fields.h"
#include "game/foundation/runtime/ZRMath.h"
#include "game/foundation/save/ZRKeyValueStore.h"
#include "game/foundation/text/GameText.h"
#include "game/foundation/text/ZRText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/hub/GameDataPlayer.h"

namespace quest_type_base {

// The saved mark hangs on the ID, so a definition that is given another ID no longer finds it.
std::string NeverAgainKey(const std::string& id) { return "QuestDefs." + id + ".neverAgain"; }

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
    // These have no screen to lead to. The empty ID makes GetGoToString return an empty string
    // without looking up a text.
    case None:
    case Count: break;
    }
    return {};
}

}  // namespace quest_type_base

void QuestSettings::Describe(Fields<QuestSettings>& f) {
    FIELD(ID);
    FIELD(UnlockAt);
    FIELD(DisableOnPlatforms);
    FIELD(Weight);
    FIELD(OnceEver);
    FIELD(SlotProgress);
    FIELD(SlotAlways);
    FIELD(SlotDaily);
    FIELD(SlotWeekly);
    FIELD(SlotVIP);
    FIELD(DailyScale);
    FIELD(WeeklyScale);
}

void QuestTypeBase::Describe(Fields<QuestTypeBase>& f) {
    f.Field("Settings", &QuestTypeBase::m_settings);
    f.Field("RewardID", &QuestTypeBase::m_rewardId);
    f.Field("Screen", &QuestTypeBase::m_screen);
}

bool QuestTypeBase::IsQuestValid() const {
    if (m_neverAgain || !IsAvailableOnThisPlatform()) return false;
    const GameDataLevel* level = GameData::GetInstance().GetLevelByID(m_settings.UnlockAt);
    // If no level is found for UnlockAt, the quest counts as unlocked. Otherwise one cleared
    // challenge of that level is enough.
    return !level || level->IsAnyChallengeCleared();
}

// The copy brings along the definition's flags, so they are cleared here. The slot must be set
// before RollTarget, because GenerateTargetCount scales by it.
void QuestTypeBase::BeginIn(EQuestSlot slot) {
    m_questSlot = slot;
    m_isQuestDef = m_isCompleted = m_neverAgain = false;
    RollTarget();
}

void QuestTypeBase::Reset() { m_isCompleted = m_neverAgain = false; }

std::string QuestTypeBase::GetGoToString() const {
    const std::string_view id = quest_type_base::GoToTextID(m_screen);
    return id.empty() ? std::string() : GameText::Get(id);
}

void QuestTypeBase::LoadDef(const ZRKeyValueStore& store) {
    // Assigned in either case, so loading also clears a mark left from before, and a quest without
    // OnceEver is never spent.
    m_neverAgain = m_settings.OnceEver && store.GetBool(quest_type_base::NeverAgainKey(m_settings.ID));
}

void QuestTypeBase::SaveDef(ZRKeyValueStore& store) const {
    if (m_settings.OnceEver && m_neverAgain) store.SetBool(quest_type_base::NeverAgainKey(m_settings.ID), true);
}

bool QuestTypeBase::IsQuestValidForSlot(EQuestSlot slot) const {
    switch (slot) {
    case EQuestSlot::Progress: return m_settings.SlotProgress;
    case EQuestSlot::AlwaysOn: return m_settings.SlotAlways;
    case EQuestSlot::Daily: return m_settings.SlotDaily;
    case EQuestSlot::Weekly: return m_settings.SlotWeekly;
    case EQuestSlot::VIP: return m_settings.SlotVIP;
    }
    return true;
}

bool QuestTypeBase::IsAvailableOnThisPlatform() const {
    // An unknown platform rules out nothing.
    return ZRText::s_currentPlatform == ZRText::Platform::Unknown ||
           IsAvailableOnPlatform(EnumName(ZRText::s_currentPlatform));
}

bool QuestTypeBase::IsAvailableOnPlatform(std::string_view platform) const {
    // Names must match exactly: with "Android,iOS" a platform named "iOS" is found once, and the
    // quest is refused there.
    return std::ranges::count(Strings::Words(m_settings.DisableOnPlatforms, ","), platform) == 0;
}

int QuestTypeBase::GenerateTargetCount(int min, int max, float randomFactor) const {
    const float level = static_cast<float>(GameData::GetInstance().GetPlayerData().GetCurrentLevel());
    const float cap = static_cast<float>(GameDataLevelling::GetPlayerLevelCap());
    // With min 10, max 50, level 20 of 50 and a random part of 0.1, progress is 0.5 and the count
    // 30. The clamp keeps the count between min and max before scaling.
    const float progress = std::clamp(SharedRandom::Range(-randomFactor, randomFactor) + level / cap, 0.f, 1.f);
    float count = static_cast<float>(min) + static_cast<float>(max - min) * progress;
    // Scaling comes after the clamp, so a weekly scale of 2 turns 30 into 60, beyond the max of
    // 50.
    if (m_questSlot == EQuestSlot::Weekly) count *= m_settings.WeeklyScale;
    if (m_questSlot == EQuestSlot::Daily) count *= m_settings.DailyScale;
    // Small counts could round to 0, which would leave nothing to do.
    return std::max(1, ZRMath::RoundToNiceFriendlyInt(count));
}
