/*
 * Quests that are fulfilled by counting matching events up to a target. RollTarget settles the
 * target, and for crafting also the quality and kind asked for; HandleQuestEvent in each class
 * filters the events and calls CountOne for those that fit, which also decides completion. Load
 * and Save keep the count and what was rolled under a common key prefix, so a quest goes on with
 * the same task. The descriptions are built from the same members that the filters test.
 */
#include "game/liveops/quests/CountingQuests.h"

#include <fmt/format.h>

#include "engine/core/LetterCase.h"
#include "engine/core/SharedRandom.h"
#include "engine/data/Fields.h"
#include "game/combat/AttackInfo.h"
#include "game/combat/AttackableObject.h"
#include "game/foundation/save/SavedKeys.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/GameDataSettings.h"
#include "game/gamedata/records/ScoreDefs.h"
#include "game/items/InventoryItem.h"
#include "game/items/PlayerStats.h"
#include "game/items/knight/WargearDatabase.h"

namespace counting_quests {

constexpr float kRandomFactor = 0.075f;  // share of the way from the least target to the most

// What the event is about, if it is one of those; null pointers count as nothing.
template <class T>
const T* About(const QuestEventParam& param) {
    // get_if gives null if the event carries another type, so callers need a single check for both
    // a wrong type and a null pointer.
    const auto* pointer = std::get_if<const T*>(&param);
    return pointer ? *pointer : nullptr;
}

// Load and Save both go through this one list, which keeps their keys from drifting apart.
void VisitCount(const auto& visit, auto& count, auto& target) {
    visit(".count", count);
    visit(".target", target);
}

// Gives None if nothing is unlocked. The index relies on Range leaving out its upper bound: with
// three open kinds, Range(0, 3) must give 0, 1 or 2.
ItemSubType DrawSubType() {
    const std::vector<ItemSubType> open = WargearDatabase::GetUnlockedForCraftingItemSubTypes();
    return open.empty() ? ItemSubType::None : open[SharedRandom::Range(0, static_cast<int>(open.size()))];
}

// Looks up what the player's stats name for the slot at the time of the call. Slots without a
// weapon give None.
ItemSubType SubTypeWornIn(ItemSlot slot) {
    const PlayerStats& stats = GameData::GetInstance().GetPlayerData().GetStats();
    switch (slot) {
    case ItemSlot::Weapon_Gun: return stats.m_gunSubtype;
    case ItemSlot::Weapon_Cannon: return stats.m_cannonSubtype;
    case ItemSlot::Weapon_Carapace: return stats.m_carapaceSubtype;
    case ItemSlot::Weapon_Melee: return stats.m_meleeSubtype;
    default: return ItemSubType::None;
    }
}

}  // namespace counting_quests

using counting_quests::About;

// The base

void QuestTypeCounter::Describe(Fields<QuestTypeCounter>& f) {
    f.Base<QuestTypeBase>();
    FIELD(MinCount);
    FIELD(MaxCount);
}

void QuestTypeCounter::RollTarget() {
    m_count = 0;
    m_target = GenerateTargetCount(MinCount, MaxCount, counting_quests::kRandomFactor);
}

// With a target of 3, the calls give false, false, true. The count is not stopped at the target,
// so further events raise it to 4 and the quest stays completed.
void QuestTypeCounter::CountOne() { m_isCompleted = ++m_count >= m_target; }

void QuestTypeCounter::Reset() {
    QuestTypeBase::Reset();
    // The target stays as it was rolled; only RollTarget draws a new one.
    m_count = 0;
}

std::string QuestTypeCounter::GetFormattedProgress() const {
    return GameText::Format(GetProgressStringID(), m_count, m_target);
}

float QuestTypeCounter::GetProgressBarValue() const {
    // A target of 0 gives an empty bar instead of a division by zero. 3 of 12 gives 0.25; a count
    // beyond the target gives more than 1, as nothing is clamped here.
    return m_target > 0 ? static_cast<float>(m_count) / static_cast<float>(m_target) : 0;
}

// The rolled target is read back instead of drawn again, so the player's goal does not change
// between sessions.
void QuestTypeCounter::Load(const ZRKeyValueStore& store, std::string_view prefix) {
    counting_quests::VisitCount(SavedKeyReader{store, std::string(prefix)}, m_count, m_target);
}

void QuestTypeCounter::Save(ZRKeyValueStore& store, std::string_view prefix) const {
    counting_quests::VisitCount(SavedKeyWriter{store, std::string(prefix)}, m_count, m_target);
}

// Events

void QuestTypeEventCounter::Describe(Fields<QuestTypeEventCounter>& f) {
    f.Base<QuestTypeCounter>();
    FIELD(QuestEvent);
    FIELD(ProgressStringID);
    FIELD(DescriptionStringID);
}

// Whoever has invited so many friends may have none left to invite.
bool QuestTypeEventCounter::IsQuestValid() const {
    const bool isInvitation = QuestEvent == EQuestEvent::FacebookInvite;
    return QuestTypeBase::IsQuestValid() &&
           !(isInvitation && GameData::GetInstance().GetSettings().IsEveryFriendRewarded());
}

void QuestTypeEventCounter::HandleQuestEvent(EQuestEvent evt, const QuestEventParam&, const QuestEventParam&) {
    // The event alone decides here; its parameters are ignored. QuestTypeCrafting overrides this
    // to look at the item.
    if (evt == QuestEvent) CountOne();
}

std::string QuestTypeEventCounter::GetFormattedDescription() const {
    return GameText::Format(DescriptionStringID, m_target);
}

// Crafting

QuestTypeCrafting::QuestTypeCrafting() {
    QuestEvent = EQuestEvent::CraftItem;
    ProgressStringID = "STR_QUEST_CRAFTITEMS_PROGRESS";
    m_screen = EScreen::Crafting;
}

void QuestTypeCrafting::Describe(Fields<QuestTypeCrafting>& f) {
    f.Base<QuestTypeEventCounter>();
    f.Field("ItemQuality", &QuestTypeCrafting::m_quality);
    f.Field("ItemSubType", &QuestTypeCrafting::m_subType);
    // The data calls it "Weight", but it is used as the chance that RaiseQuality leaves the
    // quality alone.
    f.Field("Weight", &QuestTypeCrafting::m_keepsQuality);
    f.Field("CraftingType", &QuestTypeCrafting::m_crafting);
    f.Field("MinGearscore", &QuestTypeCrafting::m_minGearScore);
}

bool QuestTypeCrafting::IsQuestValid() const {
    if (!QuestTypeBase::IsQuestValid()) return false;
    const bool draws = m_crafting == ECrafting::RandomSubType || m_crafting == ECrafting::RandomSubTypeAndQuality;
    // With no kind unlocked, DrawSubType would give None, which HandleQuestEvent takes as any
    // kind. Such a quest is therefore not valid in the two modes that draw.
    return !draws || !WargearDatabase::GetUnlockedForCraftingItemSubTypes().empty();
}

void QuestTypeCrafting::RollTarget() {
    switch (m_crafting) {
    case ECrafting::None:
    case ECrafting::SpecificSubType:
    // These modes take quality and kind as they are set; only the target is rolled for them.
    case ECrafting::SpecificSubTypeAndQuality: break;
    case ECrafting::Quality: RaiseQuality(); break;
    case ECrafting::RandomSubType: m_subType = counting_quests::DrawSubType(); break;
    case ECrafting::RandomSubTypeAndQuality:
        RaiseQuality();
        m_subType = counting_quests::DrawSubType();
        break;
    }
    QuestTypeCounter::RollTarget();
}

void QuestTypeCrafting::RaiseQuality() {
    // The chance to keep the quality is m_keepsQuality: at 0.75, random values from 0.25 up return
    // here, and about a quarter go on to the raise. At 1 or more nothing is drawn at all.
    if (m_keepsQuality >= 1 || SharedRandom::Value() >= 1 - m_keepsQuality) return;
    // Goes up one step and stops at Artifact. The arithmetic needs the qualities to be numbered in
    // rising order without gaps.
    m_quality =
        static_cast<ItemQuality>(std::min(static_cast<int>(m_quality) + 1, static_cast<int>(ItemQuality::Artifact)));
}

void QuestTypeCrafting::HandleQuestEvent(EQuestEvent evt, const QuestEventParam& param1, const QuestEventParam&) {
    const auto* item = evt == QuestEvent ? About<InventoryItem>(param1) : nullptr;
    // Quality and gear score are lower limits, so better items count too. Both are tested in every
    // crafting mode.
    if (!item || item->GetQuality() < m_quality || item->CalcGearScore() < m_minGearScore) return;
    // None accepts items of any kind.
    if (m_subType == ItemSubType::None || item->GetSubType() == m_subType) CountOne();
}

std::string QuestTypeCrafting::GetFormattedDescription() const {
    const WargearItemDef* def = WargearDatabase::GetItemDef(m_subType);
    // There may be no definition for the kind, as when none is asked for; the name is then empty,
    // and the texts that don't use it are unaffected.
    const std::string kind = def ? GameText::Get(def->GetStringID()) : std::string();
    const std::string quality = InventoryItem::GetQualityName(m_quality);
    const bool anyScore = m_minGearScore <= 0;
    switch (m_crafting) {
    case ECrafting::SpecificSubType:
    case ECrafting::RandomSubType:
        if (anyScore) return GameText::Format("STR_QUEST_CRAFTITEMS_SUBTYPE_DESC", m_target, kind);
        return GameText::Format("STR_QUEST_CRAFTITEMS_SUBTYPE_GEARRATING_DESC", m_target, kind, m_minGearScore);
    case ECrafting::Quality: return GameText::Format("STR_QUEST_CRAFTITEMS_QUALITY_DESC", m_target, quality);
    case ECrafting::SpecificSubTypeAndQuality:
    case ECrafting::RandomSubTypeAndQuality:
        return GameText::Format("STR_QUEST_CRAFTITEMS_SUBTYPE_QUALITY_DESC", m_target, kind, quality);
    case ECrafting::None: break;
    }
    // Only ECrafting::None gets this far; the other modes have returned their own text.
    if (anyScore) return GameText::Format("STR_QUEST_CRAFTITEMS_DESC", m_target);
    return GameText::Format("STR_QUEST_CRAFTITEMS_GEARRATING_DESC", m_target, m_minGearScore);
}

// One key list for both directions: Load passes a quest it can change, Save a const one, hence the
// template. The fallbacks are neutral, as None lets any kind count and a weight of 1 keeps
// RaiseQuality from raising.
template <class Quest, class Visitor>
void QuestTypeCrafting::VisitKeys(Quest& quest, const Visitor& visit) {
    visit(".quality", quest.m_quality);
    visit(".subtype", quest.m_subType, {.fallback = ItemSubType::None});
    visit(".crafting", quest.m_crafting);
    visit(".weight", quest.m_keepsQuality, {.fallback = 1});
}

void QuestTypeCrafting::Load(const ZRKeyValueStore& store, std::string_view prefix) {
    QuestTypeCounter::Load(store, prefix);
    VisitKeys(*this, SavedKeyReader{store, std::string(prefix)});
}

void QuestTypeCrafting::Save(ZRKeyValueStore& store, std::string_view prefix) const {
    QuestTypeCounter::Save(store, prefix);
    VisitKeys(*this, SavedKeyWriter{store, std::string(prefix)});
}

// Kills

void QuestTypeKill::Describe(Fields<QuestTypeKill>& f) {
    f.Base<QuestTypeCounter>();
    f.Field("Type", &QuestTypeKill::m_type).AsElement();  // the attribute of that name is the class's
}

void QuestTypeKill::HandleQuestEvent(EQuestEvent evt, const QuestEventParam& param1, const QuestEventParam&) {
    // Variants are equal only if they hold the same alternative with the same value. A kill event
    // that carries an AttackableObject, as the two classes below expect, does not count here.
    if (evt == EQuestEvent::Kill && param1 == QuestEventParam(m_type)) CountOne();
}

std::string QuestTypeKill::GetFormattedDescription() const {
    switch (m_type) {
    case EType::None: break;
    case EType::SmallHumanoid: return GameText::Get("STR_QUEST_KILL_SMALL_HUMANOIDS");
    case EType::Vehicle: return GameText::Get("STR_QUEST_KILL_VEHICLES");
    // Of the three texts only this one is given the target.
    case EType::Melee: return GameText::Format("STR_QUEST_MELEEWINS_DESC", m_target);
    }
    return {};
}

std::string_view QuestTypeKill::GetProgressStringID() const {
    return m_type == EType::Melee ? "STR_QUEST_MELEEWINS_PROGRESS" : "STR_QUEST_KILLFACTION_PROGRESS";
}

void QuestTypeKillFaction::Describe(Fields<QuestTypeKillFaction>& f) {
    f.Base<QuestTypeCounter>();
    f.Field("Faction", &QuestTypeKillFaction::m_faction);
}

void QuestTypeKillFaction::HandleQuestEvent(EQuestEvent evt, const QuestEventParam& param1, const QuestEventParam&) {
    const auto* killed = evt == EQuestEvent::Kill ? About<AttackableObject>(param1) : nullptr;
    // The side is found through the score definition of what was killed, not through its Faction
    // member.
    if (killed && GameData::GetInstance().GetScoreDefs().IsOfSide(killed->ScoreDefID, m_faction)) CountOne();
}

std::string QuestTypeKillFaction::GetFormattedDescription() const {
    // The faction's name is part of the text key: "Abc" would look up
    // STR_QUEST_KILLFACTION_DESC_ABC. A new faction needs a text under its key.
    return GameText::Get(fmt::format("STR_QUEST_KILLFACTION_DESC_{}", UpperCase(m_faction)));
}

void QuestTypeKillWithSpecificWeapon::Describe(Fields<QuestTypeKillWithSpecificWeapon>& f) {
    f.Base<QuestTypeCounter>();
    f.Field("WeaponSubType", &QuestTypeKillWithSpecificWeapon::m_weaponSubType);
}

void QuestTypeKillWithSpecificWeapon::HandleQuestEvent(EQuestEvent evt, const QuestEventParam& param1,
                                                       const QuestEventParam& param2) {
    const auto* killed = evt == EQuestEvent::Kill ? About<AttackableObject>(param1) : nullptr;
    // Neither scenery nor a turret that is shot off, or dies with its tank, is an enemy of its own.
    const bool isEnemy =
        killed && killed->Faction != FactionType::DestructibleObject && !killed->IsDestructibleBodyPart();
    // Left null for anything that is no enemy, so the next line turns away both cases with one
    // check.
    const auto* attack = isEnemy ? About<AttackInfo>(param2) : nullptr;
    // The test for None matters: SubTypeWornIn gives None for slots without a weapon, and a quest
    // with no weapon set would otherwise count those attacks.
    if (!attack || attack->Source != AttackSource::Player || m_weaponSubType == ItemSubType::None) return;
    // The attack is asked only for its slot, so the weapon worn when the event arrives is the one
    // that counts.
    if (counting_quests::SubTypeWornIn(attack->Slot) == m_weaponSubType) CountOne();
}

std::string QuestTypeKillWithSpecificWeapon::GetFormattedDescription() const {
    // The enumerator's name ends up in the text key, so renaming one also requires renaming its
    // text.
    const std::string subType = UpperCase(EnumName(m_weaponSubType));
    return GameText::Format(fmt::format("STR_QUEST_KILLWITHSPECIFICWEAPON_DESC_{}", subType), m_target);
}
