/*
 * Runs one forge workbench from start to collection and keeps it across restarts. StartPipeline
 * takes the new item, starts the timer, fixes the price of hurrying and books a local
 * notification; EndCrafting marks the item finished, and Clear empties the bench. Load and Save go
 * through shared VisitKeys templates, so a key added there is both read and written. The completed
 * flag has no key of its own: Load derives it from the timer. A collected bench needs Clear before
 * its next start, because StartPipeline leaves the completed flag as it is.
 */
#include "game/items/crafting/GameDataCraftingPipeline.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/core/SharedRandom.h"
#include "game/foundation/save/SavedKeys.h"
#include "game/foundation/save/ZRKeyValueStore.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/GameDataNotifications.h"
#include "game/items/InventoryItem.h"
#include "game/items/crafting/GameDataCrafting.h"
#include "game/screens/knight/forge/UICraftingCompleteNotification.h"
#include "game/services/analytics/Analytics.h"
#include "game/services/platform/ZRNotifications.h"
#include "game/ui/dialogs/ZRUINotificationManager.h"
#include "game/ui/screens/ZRUIScreenManager.h"

namespace {

constexpr std::string_view kForgingDoneKey = "ForgingDone";
constexpr std::string_view kForgingDoneAnalyticsName = "Forging Done";
constexpr int kNotificationWordings = 3;

std::string PipelinePrefix(int index) { return fmt::format("Crafting.Pipeline{}", index); }

// Prefix "Crafting.Pipeline2", name "Quality" and slot 3 give "Crafting.Pipeline2.Quality3".
std::string SlotKey(std::string_view prefix, std::string_view name, int slot) {
    return fmt::format("{}.{}{}", prefix, name, slot);
}

void ToastFinishedCraft(const ItemPtr& item) {
    if (!ZRUINotificationManager::IsInitialised()) return;
    // On the crafting screen itself no toast is queued.
    if (ZRUIScreenManager::GetInstance().GetCurrentScreenName() == ZRUIScreenManager::CRAFTING_SCREEN_ID) return;
    ZRUINotificationManager::QueueEntry(std::make_unique<UICraftingCompleteNotificationData>(
        ZRUINotificationManager::GetListedNotification("UICraftingCompleteNotification"), item));
}

}  // namespace

void GameDataCraftingSlot::AssignItem(ItemPtr item) {
    if (!item) return UnassignItem();
    // The traits are copied out of the item because they are what gets saved, and they must be
    // read before the move below empties the pointer.
    m_quality = item->GetQuality();
    m_subType = item->GetSubType();
    m_isPVP = item->HasPVPStats();
    m_wasWorn = item->IsEquipped();
    m_item = std::move(item);
}

void GameDataCraftingSlot::VisitKeys(auto& self, const auto& visit, std::string_view prefix, int slot) {
    visit(SlotKey(prefix, "Quality", slot), self.m_quality);
    // A missing key reads as None, which DoesSlotContainItem takes for an empty slot.
    visit(SlotKey(prefix, "SubType", slot), self.m_subType, {.fallback = ItemSubType::None});
    visit(SlotKey(prefix, "IsPVP", slot), self.m_isPVP);
}

void GameDataCraftingSlot::Load(const ZRKeyValueStore& store, std::string_view prefix, int slot) {
    m_item = nullptr;
    VisitKeys(*this, SavedKeyReader{store}, prefix, slot);
}

void GameDataCraftingSlot::Save(ZRKeyValueStore& store, std::string_view prefix, int slot) const {
    VisitKeys(*this, SavedKeyWriter{store}, prefix, slot);
}

// The item passes through as text, since the pointer itself can't be stored; Load and Save convert
// it on either side of this call.
void GameDataCraftingPipeline::VisitKeys(auto& self, const auto& visit, std::string& item) {
    visit(".Unlocked", self.m_unlocked);
    visit(".AnalyticsInstanceID", self.m_analyticsInstanceID);
    visit(".Item", item);
}

void GameDataCraftingPipeline::VisitJobKeys(auto& self, const auto& visit) {
    // The empty name puts the timer under the bare pipeline prefix. Changing it would lose the
    // timers in existing saves.
    visit("", self.m_timer);
    visit(".HardCostPS", self.m_hardCostPerSecond);
    visit(".Hurry", self.m_craftingTimeMoreThanHurryThreshold);
    visit(".QualityHigherThanExpected", self.m_qualityHigherThanExpected);
    visit(".Duration", self.m_duration);
}

void GameDataCraftingPipeline::Load(const ZRKeyValueStore& store, int index) {
    *this = {};  // the cloud's copy is loaded over this device's
    const SavedKeyReader reader{store, PipelinePrefix(index)};
    std::string item;
    VisitKeys(*this, reader, item);
    m_craftedItem = InventoryItem::FromXmlText(item);
    // Without an item the job keys are ignored, so whatever an earlier craft left in them does no
    // harm.
    if (!m_craftedItem) return;

    m_targetSubType = m_craftedItem->GetSubType();
    VisitJobKeys(*this, reader);
    for (int slot = 0; slot < NumSlots; ++slot) m_slots[slot].Load(store, reader.prefix, slot);
    // A craft whose time ran out while the game was closed comes back as completed, without
    // passing through EndCrafting.
    m_completed = !m_timer.IsActive();
}

void GameDataCraftingPipeline::Save(ZRKeyValueStore& store, int index) const {
    const SavedKeyWriter writer{store, PipelinePrefix(index)};
    std::string item = m_craftedItem ? m_craftedItem->ToXmlText() : "";
    // Written even when there is no item, so that the text of a collected one does not stay in the
    // store.
    VisitKeys(*this, writer, item);
    if (!m_craftedItem) return;

    VisitJobKeys(*this, writer);
    for (int slot = 0; slot < NumSlots; ++slot) m_slots[slot].Save(store, writer.prefix, slot);
}

void GameDataCraftingPipeline::StartPipeline(ItemPtr item, int hardCost, int secondsToCompletion, int index) {
    if (!item) return;
    const CoreValues::CBV& tuning = CoreValues::Get().CrBase;
    const bool timed = secondsToCompletion > 0;
    m_craftedItem = std::move(item);
    m_duration = std::max(secondsToCompletion, 0);
    // The timer and the rate below both use the clamped duration, so a negative time acts like
    // zero.
    m_timer.Begin(TimeSpan::FromSeconds(m_duration));
    // A cost of 120 over 600 seconds with HCF at 1 gives 0.2 per second. An untimed craft gets 0,
    // which also spares the division by zero and tells EndCrafting that nobody waited.
    m_hardCostPerSecond = timed ? static_cast<float>(hardCost) / static_cast<float>(m_duration) * tuning.HCF : 0;
    // A duration equal to HT does not count as more, and GetHurryCost then returns 0.
    m_craftingTimeMoreThanHurryThreshold = timed && m_duration > tuning.HT;
    if (timed) {
        CreateLocalNotification(*m_craftedItem, index, m_timer.GetCompletionTime());
        m_analyticsInstanceID = Analytics::GenerateID();
    }
    GameData::GetInstance().RequestSaveGame();
}

void GameDataCraftingPipeline::CreateLocalNotification(const InventoryItem& item, int index, DateTime fireDate) {
    const int wording = SharedRandom::Range(0, kNotificationWordings);
    const std::string bodyID = item.IsWeapon() ? fmt::format("STRNOT_CRAFTING_WEAPON_{0}", wording)
                                               : fmt::format("STRNOT_CRAFTING_ARMOR_{0}", wording);
    const std::string notificationID = Analytics::GenerateID();
    // The same key and index are what EndCrafting passes to cancel the notification, so the two
    // places must agree.
    ZRNotifications::Info info{{std::string(kForgingDoneKey), std::to_string(index)}};
    Analytics::GetCastedInstance().AddAnalyticsToInfoDict(info, kForgingDoneAnalyticsName);

    GameData::GetInstance().GetNotifications().CreateNotification(
        "forging", GameText::Get("STR_NOTIF_TITLE_FORGING"), GameText::Format(bodyID, item.GetNameText_NoColour()),
        GameText::Get("STR_NOTIFICATION_SLIDETO_CRAFT"), fireDate, info, kForgingDoneKey,
        GameDataNotifications::SoftNotificationMessage::Crafting);
    Analytics::GetCastedInstance().RecordEvent_NotificationSentLocal(kForgingDoneAnalyticsName, notificationID);
}

void GameDataCraftingPipeline::EndCrafting(int index) {
    m_completed = true;
    m_timer.Skip();
    if (m_hardCostPerSecond <= 0) return;  // it was bought outright, and nobody waited for it

    ToastFinishedCraft(m_craftedItem);
    ZRNotifications::GetInstance().CancelNotification(kForgingDoneKey, std::to_string(index));
}

// Without clearTimer the timer runs on. The duration also keeps its old value until the next
// start.
void GameDataCraftingPipeline::Clear(bool clearTimer) {
    m_craftedItem = nullptr;
    m_hardCostPerSecond = 0;
    if (clearTimer) m_timer.Skip();
    m_craftingTimeMoreThanHurryThreshold = m_completed = m_qualityHigherThanExpected = false;
    m_targetSubType = ItemSubType::None;
    m_slots = {};
    m_analyticsInstanceID.clear();
}

float GameDataCraftingPipeline::GetProgressFraction(float durationOffset) const {
    const float whole = static_cast<float>(m_duration) - durationOffset;
    // With 600 seconds in all, no offset and 150 left this is 0.25. An untimed craft has no whole
    // to divide by and gives 0.
    return whole > 0 ? static_cast<float>(GetTimeRemaining().TotalSeconds()) / whole : 0;
}

// Only whole intervals are charged.
int GameDataCraftingPipeline::GetHurryCost() const {
    if (!m_craftingTimeMoreThanHurryThreshold) return 0;
    const int interval = std::max(1, CoreValues::Get().CrBase.HCI);
    const int intervalsLeft = GetTimeRemainingInSeconds() / interval;
    // At 0.2 per second, intervals of 60 and 150 seconds left, two whole intervals cost 0.2 * 60 *
    // 2 = 24. Under 60 seconds the product is 0 and the floor of 1 applies.
    return std::max(
        1, Math::TruncateToInt(m_hardCostPerSecond * static_cast<float>(interval) * static_cast<float>(intervalsLeft)));
}

ItemList GameDataCraftingPipeline::GetSlotItems() const {
    ItemList items;
    for (int slot = 0; slot < NumSlots; ++slot)
        if (DoesSlotContainItem(slot)) items.push_back(GetSlotItem(slot));
    return items;
}

bool GameDataCraftingPipeline::IsSlotLocked(int slot) {
    const GameData& data = GameData::GetInstance();
    const CoreValues::CS& lock = CoreValues::Get().CrSlots.at(slot);
    // Reaching FL exactly opens the slot: with FL at 5, level 4 is locked and level 5 is not. The
    // VIP flag decides which of the two levels is compared.
    return (lock.VIP ? data.GetPlayerData().GetVIPLevel() : data.GetCraftingData().GetCraftingLevel()) < lock.FL;
}
