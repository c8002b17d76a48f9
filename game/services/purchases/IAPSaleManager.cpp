/*
 * Keeps at most one sale in each of three slots and carries its prices into the shop.
 * ProcessSaleParams checks a set of parameters, builds the sale, applies it and installs it in a
 * free slot; Load does the same from the saved game. m_activeSales must name exactly the filled
 * slots, in the order they were filled, so Install and KillSale change both together. Sales end
 * through KillSale, which also clears the items and the saved keys.
 */
#include "game/services/purchases/IAPSaleManager.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/core/LetterCase.h"
#include "engine/core/PerRun.h"
#include "game/foundation/data/Invariant.h"
#include "game/foundation/save/ZRCloudSaveKeyValueStore.h"
#include "game/gamedata/hub/GameData.h"
#include "game/online/facade/BackEndTime.h"
#include "game/online/facade/NakamaSalesManager.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/screens/ZRUIScreen.h"
#include "game/ui/screens/ZRUIScreenManager.h"

namespace iap_sales {

using Slot = IAPSaleManager::SaleSlot;

struct SlotFacts {
    Slot slot;
    std::string_view name, saveID, heading;
};
// Ties each slot to its name in the parameters, its save id and its heading. Load goes through the
// table in this order, which therefore becomes the order of m_activeSales.
constexpr SlotFacts kSlots[] = {
    {Slot::Broad, IAPSaleManager::c_slot_broadSale, IAPSaleManager::c_saveID_Broad, "Broad Sale Currently Active:\n"},
    {Slot::Targeted, IAPSaleManager::c_slot_targetedSale, IAPSaleManager::c_saveID_Targeted,
     "Targeted Sale Currently Active:\n"},
    {Slot::Multiplayer, IAPSaleManager::c_slot_multiplayerIAP, IAPSaleManager::c_saveID_Multiplayer,
     "Multiplayer Sale Currently Active:\n"}};
// Expiry and refreshing go through this list, so a slot missing here would never run out.
constexpr Slot kRefreshOrder[] = {Slot::Targeted, Slot::Broad, Slot::Multiplayer};

// Searches by whichever member is given, the name or the slot. The result points into kSlots and
// stays valid; null means no such slot.
const SlotFacts* FindSlot(const auto& value, auto SlotFacts::*member) {
    const auto found = std::ranges::find(kSlots, value, member);
    return found == std::end(kSlots) ? nullptr : found;
}

// The whole name must match, in any case: "SALE" is the same as "sale", but "sale" does not find
// "bigsale".
std::optional<ZRIAPItem::SaleLevels> ParseLevel(std::string_view text) {
    for (ZRIAPItem::SaleLevels level : EnumValues<ZRIAPItem::SaleLevels>())
        if (LowerCase(EnumName(level)) == LowerCase(text)) return level;
    return {};
}

// The broad slot understands only a date, the other two only a number of minutes from now. Now is
// the synced time of the back end, not the device's clock. A slot given the wrong kind of end gets
// none, and the sale is dropped.
std::optional<DateTime> ParseEnd(Slot slot, const std::optional<std::string>& date,
                                 const std::optional<std::string>& minutes) {
    if (slot == Slot::Broad) return date ? NakamaSalesManager::TryParseDateTime(*date) : std::nullopt;
    const std::optional<int> count = minutes ? Invariant::ParseInt(*minutes) : std::nullopt;
    if (!count) return {};
    return BackEndTime::GetCurrentSyncedUTCTime().AddMinutes(*count);
}

}  // namespace iap_sales

IAPSaleManager& IAPSaleManager::GetInstance() { return PerRun<IAPSaleManager>(); }

void IAPSaleManager::Init() { GameData::GetInstance().RegisterSaveGameHandlers(*this); }

// The slot's number is the index into m_sales, so the values of SaleSlot must run from 0 without
// gaps. An empty slot gives null.
const IAPSale* IAPSaleManager::Get(SaleSlot slot) const {
    const std::optional<IAPSale>& sale = m_sales[static_cast<size_t>(slot)];
    return sale ? &*sale : nullptr;
}

// Coming

std::optional<std::string> IAPSaleManager::TryGetSaleParam(const SaleParams& params, std::string_view key,
                                                           bool errorIfMissing) const {
    const auto found = params.find(std::string(key));
    if (found != params.end()) return found->second;
    if (errorIfMissing) s_Log.Write(fmt::format("a sale without its '{}' is left out", key));
    return {};
}

void IAPSaleManager::ProcessSaleParams(const SaleParams& params) {
    using namespace iap_sales;
    // Comes first, and also when there are no parameters, so that a sale that is over does not
    // block its slot.
    RemoveExpiredSales();
    if (params.empty()) return;
    const auto itemCode = TryGetSaleParam(params, c_param_itemCode, true);
    const auto saleType = TryGetSaleParam(params, c_param_saleType, true);
    std::string themeRef = TryGetSaleParam(params, c_param_themeRef, false).value_or("");
    const auto endDate = TryGetSaleParam(params, c_param_endDate, false);
    const auto duration = TryGetSaleParam(params, c_param_duration, false);
    const auto slotName = TryGetSaleParam(params, c_param_slot, false);
    const auto level = saleType ? ParseLevel(*saleType) : std::nullopt;
    // An unknown theme does not cost the sale: it goes on as an unthemed one.
    if (!EnumFromName<IAPSale::ThemedSaleTypes>(LowerCase(themeRef))) themeRef.clear();

    // Exactly one of end date and duration must be given; both or neither drops the sale.
    if (endDate.has_value() == duration.has_value()) return;
    // Without a slot name the kind of end decides: a date means the broad slot, a duration the
    // targeted one. A name that is not in the table is not replaced by this default.
    const SlotFacts* slot = slotName ? FindSlot(std::string_view(*slotName), &SlotFacts::name)
                                     : FindSlot(endDate ? Slot::Broad : Slot::Targeted, &SlotFacts::slot);
    if (!slot || !level || !itemCode) return;
    const std::optional<DateTime> end = ParseEnd(slot->slot, endDate, duration);
    if (!end) return;

    IAPSale sale(slot->saveID, *itemCode, *level, themeRef, *end);
    // A sale that is already over or fits no item in the catalogue is dropped before it can touch
    // a price.
    if (sale.TimeRemaining() <= TimeSpan::Zero() || sale.SaleItemCount_All() == 0) return;
    sale.ApplySaleToShopItems();  // also while the slot is taken
    if (!In(slot->slot)) Install(slot->slot, std::move(sale));
}

// The slot must be empty, or it would be listed twice in m_activeSales. ProcessSaleParams tests
// for that, and Load clears everything first.
void IAPSaleManager::Install(SaleSlot slot, IAPSale sale) {
    In(slot) = std::move(sale);
    m_activeSales.push_back(slot);
}

// Takes the same path as other sales, checks included; 2940 minutes are 49 hours. While the slot
// is taken, the running sale keeps its end time.
void IAPSaleManager::GenerateMultiplayerIAPSale() {
    ProcessSaleParams(
        {{"slot", "multiplayer"}, {"saletype", "sale"}, {"itemfilter", "pack_valor"}, {"durationmins", "2940"}});
}

// Going

void IAPSaleManager::KillSale(SaleSlot slot) {
    std::optional<IAPSale>& sale = In(slot);
    if (!sale) return;
    // Without this the next Load would bring back a sale that was ended early. If there is no
    // saved game, the sale ends all the same.
    if (ZRKeyValueStore* store = GameData::GetInstance().GetSaveData()) sale->RemoveFromSave(*store);
    sale->ClearSaleFromShopItems();
    std::erase(m_activeSales, slot);
    // Comes last, because striking out the keys and clearing the items both need the sale.
    sale.reset();
}

void IAPSaleManager::RemoveExpiredSales() {
    for (SaleSlot slot : iap_sales::kRefreshOrder)
        if (In(slot) && In(slot)->TimeRemaining() <= TimeSpan::Zero()) KillSale(slot);
}

// Sales that are over go first, so that only running ones look up their items again. Prices are
// not applied anew here.
void IAPSaleManager::RefreshLoadedSales() {
    RemoveExpiredSales();
    for (SaleSlot slot : iap_sales::kRefreshOrder)
        if (In(slot)) In(slot)->RefreshSaleItems();
}

// The multiplayer sale is not ended here; it is refreshed, and goes only if its time is up.
void IAPSaleManager::KillAllSales() {
    KillSale(SaleSlot::Broad);
    KillSale(SaleSlot::Targeted);
    RefreshLoadedSales();
}

// For the screens

const IAPSale* IAPSaleManager::GetNextEndingSale(bool themedOnly, bool unthemedOnly) const {
    const IAPSale* next = nullptr;
    for (SaleSlot slot : m_activeSales) {
        // Get can't return null here, because m_activeSales names only filled slots.
        const IAPSale& sale = *Get(slot);
        if ((themedOnly && !sale.IsThemed()) || (unthemedOnly && sale.IsThemed())) continue;
        if (!next || sale.UTCEndTime() < next->UTCEndTime()) next = &sale;
    }
    return next;
}

bool IAPSaleManager::ShowInterstitialForThemedSale(const IAPSale&) const {
    const ZRUIScreen* screen = ZRUIScreenManager::GetInstance().GetCurrentScreen();
    // The screen is opened only if no dialog is up and the current screen is fully active. The
    // result tells whether it was, so a caller can try again later.
    if (ZRUIDialogManager::IsDialogActive() || !screen || screen->GetState() != ZRUIScreenState::Active) return false;
    ZRUIScreenManager::ActivateScreen(std::string(c_themedSaleInterstitialSceneName), ZRUIScreenActivate::Normal);
    return true;
}

// The saved game

void IAPSaleManager::Load(const ZRKeyValueStore&) {
    // Both are emptied before the store is looked for, so nothing from an earlier game stays in
    // the slots, even if there is no store.
    m_sales = {};
    m_activeSales.clear();
    ZRKeyValueStore* store = GameData::GetInstance().GetSaveData();  // a sale that is over is struck out of it
    if (!store) return;
    for (const auto& facts : iap_sales::kSlots) {
        std::optional<IAPSale> sale = IAPSale::TryLoad(*store, facts.saveID);
        if (!sale) continue;
        // Must come before Install, which moves the sale away.
        sale->ApplySaleToShopItems();
        Install(facts.slot, std::move(*sale));
    }
    RefreshLoadedSales();
}

// Empty slots need nothing struck out here, since KillSale has already removed their keys.
void IAPSaleManager::Save(ZRKeyValueStore& store) {
    for (const std::optional<IAPSale>& sale : m_sales)
        if (sale) sale->Save(store);
}

// For developers

std::string IAPSaleManager::DEBUG_GetStateString() const {
    std::string text = " IAP SALES STATE:\n==========================\n";
    for (const auto& facts : iap_sales::kSlots)
        if (const IAPSale* sale = Get(facts.slot))
            text += fmt::format("{}{}\n------------------------------------------------------\n", facts.heading,
                                sale->DEBUG_LogString());
    return m_activeSales.empty() ? text + "(no sales currently active)" : text;
}

// Fills two slots through the usual path: the end date leads to the broad slot, the two minutes to
// the targeted one, which is soon over.
void IAPSaleManager::DEBUG_GenerateFakeSales() {
    // Midnight of today plus a day less a minute, so 23:59 today by synced UTC. Called within the
    // last minute of the day, the broad sale is already over and is dropped.
    const DateTime tonight = BackEndTime::GetCurrentSyncedUTCTime().Date().AddDays(1).AddMinutes(-1);
    ProcessSaleParams({{"saletype", "sale"},
                       {"itemfilter", "gold_medium/gold_extralarge/ore_large"},
                       {"enddate", tonight.ToString(NakamaSalesManager::c_dateFormat)}});
    ProcessSaleParams({{"saletype", "bigsale"}, {"itemfilter", "ore_booster/ore_medium"}, {"durationmins", "2"}});
}
