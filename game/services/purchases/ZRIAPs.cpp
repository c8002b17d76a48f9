#include "game/services/purchases/ZRIAPs.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/core/LetterCase.h"
#include "engine/core/PerRun.h"
#include "engine/core/Time.h"
#include "game/foundation/runtime/ZRInternet.h"
#include "game/foundation/save/SavedKeys.h"
#include "game/gamedata/hub/GameData.h"
#include "game/online/facade/BackEndTime.h"
#include "game/services/analytics/Analytics.h"
#include "game/services/purchases/IAPSaleManager.h"
#include "game/services/purchases/IIAPCollection.h"
#include "game/services/purchases/ZRIAPItem.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"

namespace iaps {

constexpr size_t kRememberedTransactions = 50;

ZRStoreManager& Store() { return ZRStoreManager::GetInstance(); }

std::string_view IdOf(const ZRIAPItem* item) { return item ? item->StoreConnectID() : std::string_view(); }

bool EqualIgnoringCase(std::string_view a, std::string_view b) {
    const auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c - 'A' + 'a') : c; };
    return std::ranges::equal(a, b, {}, lower, lower);
}

template <class Visit>
void ForEachItem(IIAPCollection* items, const Visit& visit) {
    for (int i = 0; items && i < items->GetNumItems(); ++i) visit(items->GetZRIAPItem(i));
}

}  // namespace iaps

ZRIAPs& ZRIAPs::GetInstance() { return PerRun<ZRIAPs>(); }

void ZRIAPs::InitialiseIAPs(IIAPCollection& collection) {
    m_saleVariantStrings = {std::string(ZRIAPItem::c_noSaleSuffix.substr(1))};
    for (ZRIAPItem::SaleLevels level : EnumValues<ZRIAPItem::SaleLevels>())
        m_saleVariantStrings.push_back(LowerCase(EnumName(level)));
    m_IAPs = &collection;
    iaps::ForEachItem(m_IAPs, [](ZRIAPItem& item) { item.Init(); });
    iaps::Store().Initialise([this](const PurchaseResponse& response) { PurchaseResult(response); }, {});
}

// Ids

std::vector<std::string> ZRIAPs::GetAllStoreConnectIDs(bool includeInGamePurchases) const {
    std::vector<std::string> ids;
    iaps::ForEachItem(m_IAPs, [&](const ZRIAPItem& item) {
        if (item.InGamePurchase && !includeInGamePurchases) return;
        for (std::string& id : item.GetAllStoreIDVariants()) ids.push_back(std::move(id));
    });
    return ids;
}

std::string ZRIAPs::ConvertStoreIDToRawID(std::string_view storeID) const {
    std::string rawID(storeID);
    if (!StoreIDHasSaleOrBaseSuffix(storeID)) return rawID;
    const std::string suffix = LowerCase(storeID.substr(storeID.rfind('_')));
    for (size_t at = rawID.find(suffix); at != std::string::npos; at = rawID.find(suffix, at))
        rawID.erase(at, suffix.size());
    return rawID;
}

bool ZRIAPs::StoreIDHasSaleOrBaseSuffix(std::string_view storeID) const {
    const size_t last = storeID.rfind('_');
    return last != std::string_view::npos &&
           std::ranges::count(m_saleVariantStrings, LowerCase(storeID.substr(last + 1))) > 0;
}

ZRIAPItem* ZRIAPs::GetItem(std::string_view storeID, bool skipSuffixProcessing) const {
    if (storeID.empty()) return nullptr;
    if (!skipSuffixProcessing && StoreIDHasSaleOrBaseSuffix(storeID))
        return GetItem(ConvertStoreIDToRawID(storeID), true);
    for (int i = 0; m_IAPs && i < m_IAPs->GetNumItems(); ++i) {
        ZRIAPItem& item = m_IAPs->GetZRIAPItem(i);
        if (iaps::EqualIgnoringCase(item.GetUnSuffixedStoreID(), storeID)) return &item;
    }
    return nullptr;
}

bool ZRIAPs::IsProductConsumable(std::string_view storeID) const {
    const ZRIAPItem* item = GetItem(storeID);
    return item && item->Consumable;
}

bool ZRIAPs::IsProductSubscription(std::string_view storeID) const {
    const ZRIAPItem* item = GetItem(storeID);
    return item && item->Subscription;
}

// Each frame

void ZRIAPs::Update() {
    if (!m_IAPs) return;
    using State = ZRStoreManager::EProductDataState;
    const State data = iaps::Store().GetProductDataState();
    const double now = Time::RealSinceStart();
    if ((data == State::Null || data == State::Unavailable) && now >= m_lastStoreQueryRealtime + c_storeQueryCooldown) {
        m_lastStoreQueryRealtime = now;
        RequestStoreData();
    }

    if (m_State == EPurchasingState::Purchasing && m_PurchasingThisItem && m_PurchasingThisItem->InGamePurchase &&
        m_inGamePurchaseFrameCounter++ == m_inGamePurchaseTotalFramesToWait)
        CompleteInGamePurchase();
    if (m_State == EPurchasingState::PurchaseEnding &&
        Time::Frame() > m_frameCountOfFirstPurchaseResponse + c_framesToWaitForSuccessAfterFailure)
        FinishPurchase(PurchaseResponse(m_cachedPurchaseResponse));
    if (m_State == EPurchasingState::Idle && std::exchange(iaps::Store().IsPendingRestorePrompt, false))
        ZRUIDialogManager::QueueDialog(ZRUIDialogManager::GetListedDialogDef("DialogDef_PromptToRestorePurchases"),
                                       ZRUIDialogManager::BackgroundMode::Blur, 0);
}

void ZRIAPs::RequestStoreData() {
    if (!StoreService::Exists() || !ZRInternet::IsConnected()) return;
    if (const auto ids = GetAllStoreConnectIDs(false); !ids.empty()) iaps::Store().RequestStoreProductData(ids);
}

bool ZRIAPs::IsStoreDataAvailable() const {
    return iaps::Store().GetProductDataState() == ZRStoreManager::EProductDataState::Available;
}

// Buying

bool ZRIAPs::CanPurchase() const {
    return m_State == EPurchasingState::Idle && ZRInternet::IsConnected() && iaps::Store().CanPurchase();
}

bool ZRIAPs::PurchaseProduct(ZRIAPItem& item, ZRStoreManager::PurchaseEndedDelegate ended,
                             ZRStoreManager::SimplePurchaseDelegate inProgress) {
    // A sale also shows what the player has; at the store its price is another product, and would be charged for
    // nothing.
    if (!item.CouldBePurchased() && !item.Subscription) return false;
    if (m_RestoreState != ERestoringState::Idle || item.GetCurrentStoreID().empty() ||
        m_State != EPurchasingState::Idle || (!item.InGamePurchase && !CanPurchase()))
        return false;
    ZRStoreManager& store = iaps::Store();
    store.s_PurchaseEndedDelegate = std::move(ended);
    store.s_PurchaseInProgDelegate = std::move(inProgress);
    m_PurchasingThisItem = &item;
    m_State = EPurchasingState::Purchasing;
    m_inGamePurchaseFrameCounter = 0;
    Analytics::GetCastedInstance().RecordEvent_PurchaseStarted(item.StoreConnectID(), EnumName(m_RestoreState));
    if (!item.InGamePurchase) store.purchaseProduct(item.GetCurrentStoreID(), 1);
    return true;
}

void ZRIAPs::CompleteInGamePurchase() {
    const ZRIAPItem& item = *m_PurchasingThisItem;
    PurchaseResult({.Result = EPurchaseResult::Succeeded,
                    .Message = "In-game purchase successful",
                    .TransactionId = item.LastTransactionId,
                    .Receipt = item.LastTransactionReceipt,
                    .ReceiptSig = item.LastTransactionReceiptSignature,
                    .ProductID = item.GetCurrentStoreID()});
}

void ZRIAPs::PurchaseResult(const PurchaseResponse& response) {
    if (IsRestoring()) return OnRestored(response);

    ZRIAPItem* product = GetItem(response.ProductID);
    const bool wasRunning = m_PurchasingThisItem;
    if (!wasRunning) m_PurchasingThisItem = product;  // the payment for an earlier purchase has come
    if (response.Result != EPurchaseResult::Succeeded) return OnReceiveNONSuccessResponse(response);
    if (!m_PurchasingThisItem) return;
    // An earlier purchase of the same pack, handed over again, is no answer to this one.
    if (wasRunning && !m_PurchasingThisItem->InGamePurchase && WasGranted(response.TransactionId)) return;
    if (product == m_PurchasingThisItem) return OnReceiveSuccessResponse(response);

    s_Log.Write(fmt::format(
        "Transaction response for unexpected item '{}' (result= {}, msg= {}). Was expecting item: '{}'",
        response.ProductID, EnumName(response.Result), response.Message, m_PurchasingThisItem->GetCurrentStoreID()));
    if (!product) return;
    Grant(*product, response);
    GameData::GetInstance().SaveGameNow();
}

void ZRIAPs::OnReceiveNONSuccessResponse(const PurchaseResponse& response) {
    m_State = EPurchasingState::PurchaseEnding;
    m_frameCountOfFirstPurchaseResponse = Time::Frame();
    m_cachedPurchaseResponse = response;
}

void ZRIAPs::OnReceiveSuccessResponse(const PurchaseResponse& response) {
    if (m_PurchasingThisItem) Grant(*m_PurchasingThisItem, response);
    FinishPurchase(response);
}

bool ZRIAPs::WasGranted(const std::string& transactionID) const {
    return std::ranges::count(m_grantedTransactions, transactionID) > 0;
}

void ZRIAPs::Grant(ZRIAPItem& item, const PurchaseResponse& response) {
    // The store hands a purchase over again if the game was ended before it could answer.
    if (!response.TransactionId.empty() && !item.InGamePurchase) {
        if (WasGranted(response.TransactionId)) return;
        m_grantedTransactions.push_back(response.TransactionId);
        if (m_grantedTransactions.size() > iaps::kRememberedTransactions)
            m_grantedTransactions.erase(m_grantedTransactions.begin());
    }
    NotePurchase();
    item.LastTransactionReceipt = response.Receipt;
    item.LastTransactionReceiptSignature = response.ReceiptSig;
    item.LastTransactionId = response.TransactionId;
    item.AwardIAPContent(IsRestoring());
}

void ZRIAPs::NotePurchase() {
    m_APurchaseHasBeenMade = true;
    m_lastPurchaseMadeDate = BackEndTime::GetCurrentSyncedUTCTime();
}

void ZRIAPs::FinishPurchase(const PurchaseResponse& response) {
    m_frameCountOfFirstPurchaseResponse = std::numeric_limits<int64_t>::max();
    m_cachedPurchaseResponse = {};
    // A copy, since the listener takes itself off.
    if (const auto ended = iaps::Store().s_PurchaseEndedDelegate) ended(response);
    Analytics::GetCastedInstance().RecordEvent_PurchaseEnded(iaps::IdOf(m_PurchasingThisItem),
                                                             EnumName(m_RestoreState));
    IAPSaleManager::GetInstance().RefreshLoadedSales();
    m_State = EPurchasingState::Idle;
    m_PurchasingThisItem = nullptr;
    GameData::GetInstance().SaveGameNow();
}

void ZRIAPs::ResetPurchaseListeners() {
    iaps::Store().s_PurchaseEndedDelegate = {};
    iaps::Store().s_PurchaseInProgDelegate = {};
}

void ZRIAPs::GrantUnfulfilledProducts() { iaps::Store().GrantUnfulfilledProducts(); }

// Restoring

bool ZRIAPs::RestoreCompletedTransactions() {
    if (m_RestoreState != ERestoringState::Idle || m_State != EPurchasingState::Idle) return false;
    m_RestoreEvents.clear();
    m_RestoreState = ERestoringState::Busy;
    ResetPurchaseListeners();
    m_CountOfSavedTransactions = c_UnresolvedTransactionCount;
    m_CountOfPreviousTransactions = iaps::Store().GetSavedTransactionsCount();
    iaps::Store().RestoreCompletedTransactions([this] { RestoreProcessSuccess(); },
                                               [this] { RestoreProcessFailure(); });
    return true;
}

void ZRIAPs::OnRestored(const PurchaseResponse& response) {
    ZRIAPItem* item = GetItem(response.ProductID);
    const bool succeeded = item && response.Result == EPurchaseResult::Succeeded;
    if (item) {
        item->LastTransactionReceipt = response.Receipt;
        item->LastTransactionReceiptSignature = response.ReceiptSig;
        item->LastTransactionId = response.TransactionId;
    }
    // A used-up consumable is never restored, so this one has been paid for and not given yet. The store will not hand
    // it over again, and the event may wait for frames.
    if (succeeded && item->Consumable) {
        Grant(*item, response);
        GameData::GetInstance().SaveGameNow();
    }
    // What comes after the restore's end is not read any more.
    const auto end = std::ranges::find_if(m_RestoreEvents, &RestoreEvent::IsEnd);
    const bool hasEnded = end != m_RestoreEvents.end();
    m_RestoreEvents.insert(end, {succeeded ? ERestoreEvent::ItemSuccess : ERestoreEvent::ItemFailure, item});
    if (!hasEnded && m_CountOfSavedTransactions != c_UnresolvedTransactionCount &&
        static_cast<int>(m_RestoreEvents.size()) >= m_CountOfSavedTransactions)
        m_RestoreEvents.push_back({ERestoreEvent::ProcessSuccess});
    Analytics::GetCastedInstance().RecordEvent_PurchaseEnded(iaps::IdOf(item), EnumName(m_RestoreState));
}

void ZRIAPs::RestoreProcessSuccess() {
    m_CountOfSavedTransactions = iaps::Store().GetSavedTransactionsCount() - m_CountOfPreviousTransactions;
    if (m_CountOfSavedTransactions == 0) m_RestoreEvents.push_back({ERestoreEvent::ProcessSuccess});
}

void ZRIAPs::RestoreProcessFailure() {
    m_CountOfSavedTransactions = 0;
    m_RestoreEvents.push_back({ERestoreEvent::ProcessFailure});
}

bool ZRIAPs::GetNextRestoreEvent(ERestoreEvent& event, ZRIAPItem*& item) {
    event = ERestoreEvent::None;
    item = nullptr;
    if (m_RestoreEvents.empty()) return false;
    const RestoreEvent next = m_RestoreEvents.front();
    m_RestoreEvents.pop_front();
    event = next.event;
    item = next.item;
    switch (event) {
    case ERestoreEvent::ProcessFailure:
    case ERestoreEvent::ProcessSuccess: m_RestoreState = ERestoringState::Idle; break;
    case ERestoreEvent::ItemSuccess:
        NotePurchase();
        if (item->Consumable) break;
        if (item->PreviouslyPurchased) {  // itself: who has paid for a pack and for its offer gets both
            event = ERestoreEvent::None;
            item = nullptr;
        } else {
            item->AwardIAPContent(true);
        }
        break;
    case ERestoreEvent::None:
    case ERestoreEvent::ItemFailure: break;
    }
    return true;
}

// The saved game

void ZRIAPs::VisitKeys(const auto& visit) {
    visit("ZRIAPs.APurchaseHasBeenMade", m_APurchaseHasBeenMade);
    visit("ZRIAPs.ALastPurchaseDate", m_lastPurchaseMadeDate);
    visit("ZRIAPs.GrantedTransactions", m_grantedTransactions);
    visit("ZRIAPs.PaidPassTransaction", iaps::Store().PaidPassTransaction);
    visit("ZRIAPs.GivenPassRewards", iaps::Store().GivenPassRewards);
}

void ZRIAPs::Load(const ZRKeyValueStore& store) {
    VisitKeys(SavedKeyReader{store});
    iaps::ForEachItem(m_IAPs, [&](ZRIAPItem& item) { item.LoadIAPData(store); });
    iaps::ForEachItem(m_IAPs, [](ZRIAPItem& item) {
        if (item.HasJustExpired()) item.UnlockExpiredEquivalentItem();  // whose own data may have come after it
    });
}

void ZRIAPs::Save(ZRKeyValueStore& store) {
    VisitKeys(SavedKeyWriter{store});
    iaps::ForEachItem(m_IAPs, [&](const ZRIAPItem& item) { item.SaveIAPData(store); });
}

void ZRIAPs::DumpAll() const {
    iaps::ForEachItem(m_IAPs, [](const ZRIAPItem& item) { item.Dump(); });
}
