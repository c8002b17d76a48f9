/*
 * Decides what the player owns, explains what still stands in the way, and keeps the answers in
 * the save. PostLoad indexes the definitions and registers for saving; Load then fills in their
 * saved state and runs the one-time reset. Nearly every question ends in
 * UnlockDef::GetUnlockState, which can itself change the definition, so even a query may unlock
 * something. The last seen state is kept beside it to tell what is new to the player.
 */
#include "game/gamedata/records/UnlockDefs.h"

#include <fmt/format.h>
#include <algorithm>

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/platform/Preferences.h"
#include "game/foundation/data/Invariant.h"
#include "game/foundation/save/ZRCloudSaveKeyValueStore.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/services/platform/AchievementManager.h"
#include "game/services/purchases/ZRStoreManager.h"

namespace {

constexpr const char* kNotLockedText = "[NOT LOCKED!]";

// An id "foo" gives "UnlockDefs.foo" here and "UnlockDefs.foo_lastseen" below.
std::string UnlockedKey(const UnlockDef& def) { return "UnlockDefs." + def.m_unlockId; }
std::string LastSeenKey(const UnlockDef& def) { return UnlockedKey(def) + "_lastseen"; }

}  // namespace

void UnlockDef::Describe(Fields<UnlockDef>& f) {
    FIELD(m_unlockId);
    FIELD(m_level);
    FIELD(m_special);
    FIELD(m_softCurrency);
    FIELD(m_hardCurrency);
    FIELD(m_applyCost);
    FIELD(m_achievementID);
    FIELD(m_vip);
    FIELD(m_monthlyPassReward);
}

bool UnlockDef::LacksLevel() const { return GameData::GetInstance().GetPlayerData().GetCurrentLevel() < m_level; }

bool UnlockDef::LacksVIPLevel() const {
    return m_vip > 0 && GameData::GetInstance().GetPlayerData().GetVIPLevel() < m_vip;
}

// An id for which the manager has no achievement counts as met, so it does not lock the item.
const Achievement* UnlockDef::GetLackingAchievement() const {
    if (m_achievementID.empty()) return nullptr;
    const Achievement* achievement = AchievementManager::GetInstance().GetAchievement(m_achievementID);
    return achievement && !achievement->IsUnlocked() ? achievement : nullptr;
}

UnlockState UnlockDef::GetUnlockState() {
    // The subscription overwrites the flag at every call, so MarkAsUnlocked does not last on such
    // an item.
    if (m_monthlyPassReward) m_isUnlocked = ZRStoreManager::IsSubscriptionValid();
    if (m_isUnlocked) return UnlockState::Unlocked;
    // Not for good: the monthly pass only lends its VIP level.
    if (m_vip > 0) return LacksVIPLevel() ? UnlockState::ProgressLocked : UnlockState::Unlocked;
    // A special gate does not open by itself: it blocks here until m_isUnlocked is set from
    // outside.
    if (LacksLevel() || !m_special.empty() || GetLackingAchievement()) return UnlockState::ProgressLocked;
    if (HasPrice()) return UnlockState::CurrencyLocked;
    // Keeps a pass item whose other conditions are met from reaching the lines below, which would
    // make it the player's own.
    if (m_monthlyPassReward) return UnlockState::ProgressLocked;
    m_isUnlocked = true;
    return UnlockState::Unlocked;
}

// What a lapsed pass takes back is no news.
bool UnlockDef::GetUnseen() { return !m_unlockId.empty() && m_lastSeenState < GetUnlockState(); }

// Names one obstacle, the first found in this order. A pass item with no other condition needs
// m_special, or its text would be "INVALID". With both prices set, the hard one is shown.
std::string UnlockDef::GetLockedText() {
    if (IsUnlocked()) return kNotLockedText;
    if (LacksLevel()) return GameText::Format("STR_REQUIRESLEVELRED", m_level);
    if (LacksVIPLevel()) return GameText::Format("STR_REQUIRESVIP", GameText::RomanNumerals(m_vip));
    if (const Achievement* achievement = GetLackingAchievement())
        return GameText::Format("STR_REQUIRESACHIEVEMENTRED", GameText::Get(achievement->Name()));
    if (!m_special.empty()) return "<#ff2020>" + GameText::Get(m_special);
    if (m_hardCurrency > 0) return GameText::GetCurrencyString(ECurrencyType::Hard, m_hardCurrency);
    if (m_softCurrency > 0) return GameText::GetCurrencyString(ECurrencyType::Soft, m_softCurrency);
    return "INVALID";
}

// Prices are not covered, so an item that lacks nothing but its price gets the bracketed text at
// the end.
std::string UnlockDef::GetLongProgressLockedText(std::string_view itemName) {
    if (IsUnlocked()) return kNotLockedText;
    if (LacksLevel()) return GameText::Format("STR_REQUIRESLEVELLONG", itemName, m_level);
    if (LacksVIPLevel()) return GameText::Format("STR_REQUIRESVIP_LONG", itemName, GameText::RomanNumerals(m_vip));
    if (const Achievement* achievement = GetLackingAchievement())
        return GameText::Format("STR_REQUIRESSACHIEVEMENLONG", itemName, GameText::Get(achievement->Name()));
    if (!m_special.empty()) return GameText::Get(m_special + "_LONG");
    return "[NOT PROGRESS LOCKED!]";
}

// Without a hard price the cost is shown in soft currency, even if the item has no price at all.
std::string UnlockDef::GetApplyCostLockedText() const {
    const ECurrencyType currency = m_hardCurrency > 0 ? ECurrencyType::Hard : ECurrencyType::Soft;
    return GameText::Get("STR_SELECTION_APPLY_COST") + " " + GameText::GetCurrencyString(currency, m_applyCost);
}

void UnlockDefs::Describe(Fields<UnlockDefs>& f) {
    f.Base<ZRXmlResource>();
    f.Field("UnlockDefList", &UnlockDefs::m_unlockDefList).ItemsNamed("UnlockDef");
}

void UnlockDefs::PostLoad() {
    for (size_t i = 0; i < m_unlockDefList.size(); ++i) {
        const std::string& id = m_unlockDefList[i].m_unlockId;
        // The definition stays in the list either way, but lookup by id finds the first of two
        // equal ids and no empty one.
        if (id.empty() || !m_unlockDefDict.emplace(id, i).second)
            Log::Error(fmt::format("UnlockDefs: the id '{}' is empty or stands twice", id));
    }
    // Load and Save walk the list, which is filled by now.
    GameData::GetInstance().RegisterSaveGameHandlers(*this);
}

void UnlockDefs::Load(const ZRKeyValueStore& store) {
    for (UnlockDef& def : m_unlockDefList) {
        def.m_isUnlocked = store.GetBool(UnlockedKey(def));
        // Saved as a plain number, so the order of the UnlockState values is part of the save
        // format. GetUnseen relies on that order too.
        def.m_lastSeenState = static_cast<UnlockState>(store.GetInt(LastSeenKey(def)));
    }
    // Must follow the loop, as the reset judges by the loaded flags and last seen states.
    CheckOneTimeReset();
}

void UnlockDefs::Save(ZRKeyValueStore& store) {
    for (UnlockDef& def : m_unlockDefList) {
        // Asks again so that a pass that lapsed since the last query is not saved as owned.
        if (def.m_monthlyPassReward) def.m_isUnlocked = ZRStoreManager::IsSubscriptionValid();
        const std::string key = UnlockedKey(def);
        // False is written just where a key exists, to replace an older true; an item that was
        // never unlocked adds no key.
        if (def.m_isUnlocked || store.ContainsKey(key)) store.SetBool(key, def.m_isUnlocked);
        store.SetInt(LastSeenKey(def), static_cast<int>(def.m_lastSeenState));
    }
}

// Some saves hold unlocks that were never earned. Once on a device, those that the player has not seen unlocked are
// taken back, to be earned again. What may have been bought or won cannot be told from them, and stays.
void UnlockDefs::CheckOneTimeReset() {
    if (Preferences::Has(m_oneTimeUnlocksResetKey))
        m_oneTimeUnlockFired = Invariant::ParseBool(Preferences::GetString(m_oneTimeUnlocksResetKey)).value_or(false);
    // Reads the old value and sets the flag in one step, so the first call goes on and a later one
    // in the same run stops here.
    if (std::exchange(m_oneTimeUnlockFired, true)) return;

    ZRKeyValueStore* store = GameData::GetInstance().GetSaveData();
    for (UnlockDef& def : m_unlockDefList) {
        if (def.HasPrice() || !def.m_special.empty()) continue;
        // An item last seen as Unlocked is kept. One last seen as ProgressLocked that now counts
        // as Unlocked is reset, and so is any last seen as CurrencyLocked. If its conditions are
        // really met, it unlocks itself again at the next GetUnlockState.
        if (!def.GetUnseen() && def.m_lastSeenState != UnlockState::CurrencyLocked) continue;
        def.m_isUnlocked = false;
        // The store is corrected as well, since another Load before the next Save would bring the
        // old unlock back.
        if (store) store->SetBool(UnlockedKey(def), false);
    }
    Preferences::SetString(m_oneTimeUnlocksResetKey, "True");
    Preferences::Save();
}

// Unknown ids share one m_defaultDef, so a change made through that reference shows up for all of
// them.
UnlockDef& UnlockDefs::GetUnlockDef(std::string_view unlockID) {
    const auto found = m_unlockDefDict.find(unlockID);
    return found == m_unlockDefDict.end() ? m_defaultDef : m_unlockDefList[found->second];
}

bool UnlockDefs::IsDefUnlocked(std::string_view unlockID) {
    // The id is checked first because GetUnlockDef would answer an unknown one with the unlocked
    // default.
    return m_unlockDefDict.contains(unlockID) && GetUnlockDef(unlockID).IsUnlocked();
}

// The gate must match exactly, so an empty `special` selects locked items without a gate. The
// pointers lead into the list and hold until it is resized.
std::vector<UnlockDef*> UnlockDefs::GetLockedDefs(std::string_view special) {
    std::vector<UnlockDef*> locked = GetAllLockedDefs();
    std::erase_if(locked, [&](const UnlockDef* def) { return def->m_special != special; });
    return locked;
}

std::vector<UnlockDef*> UnlockDefs::GetAllLockedDefs() {
    std::vector<UnlockDef*> locked;
    for (UnlockDef& def : m_unlockDefList)
        if (!def.IsUnlocked()) locked.push_back(&def);
    return locked;
}

// Counts items that ask for exactly this level, whether owned or not; an item of level 4 does not
// count for level 5.
int UnlockDefs::GetNumItemsUnlockedAtLevel(int level) const {
    return static_cast<int>(std::ranges::count(m_unlockDefList, level, &UnlockDef::m_level));
}

int UnlockDefs::GetNumUnlocksUnseen() {
    return static_cast<int>(std::ranges::count_if(m_unlockDefList, &UnlockDef::GetUnseen));
}

// Afterwards GetNumUnlocksUnseen gives 0 until some item's state rises again.
void UnlockDefs::RefreshUnlocksSeen() {
    for (UnlockDef& def : m_unlockDefList) def.MarkAsSeen();
}

void UnlockDefs::UnlockAll() {
    // Pass items follow the subscription again at the next query.
    for (UnlockDef& def : m_unlockDefList) def.MarkAsUnlocked();
    GameData::GetInstance().RequestSaveGame();
}
