#pragma once

#include <cstdint>
#include <deque>
#include <limits>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/EnumNames.h"
#include "game/foundation/data/DateTime.h"
#include "game/foundation/diagnostics/ZRModuleLog.h"
#include "game/gamedata/hub/ISaveGameHandler.h"
#include "game/services/purchases/PurchaseResponse.h"
#include "game/services/purchases/ZRStoreManager.h"

class IIAPCollection;
class ZRIAPItem;

// Runs purchases and restores, one at a time: it asks the store, gives what was paid for, and saves the game.
// Screens go through UIPurchaseHelper.
class ZRIAPs final : public ISaveGameHandler {
public:
    enum class EPurchasingState { Idle, Purchasing, PurchaseEnding, RestoringPreviousTransactions, Suspended };
    friend ENUM_NAMES(EPurchasingState, Idle, Purchasing, PurchaseEnding, RestoringPreviousTransactions, Suspended);
    enum class ERestoringState { Idle, Busy, Success, Failure };
    friend ENUM_NAMES(ERestoringState, Idle, Busy, Success, Failure);
    enum class ERestoreEvent { None, ProcessFailure, ProcessSuccess, ItemFailure, ItemSuccess };
    using CachedPurchaseResponse = PurchaseResponse;

    static ZRIAPs& GetInstance();

    void InitialiseIAPs(IIAPCollection& collection);
    void Update();  // once a frame, in every scene
    void RequestStoreData();
    bool IsStoreDataAvailable() const;

    // A product's id at the store may end in its sale level, or in "_base". The raw id is without.
    std::vector<std::string> GetAllStoreConnectIDs(bool includeInGamePurchases) const;
    ZRIAPItem* GetItem(std::string_view storeID, bool skipSuffixProcessing = false) const;
    std::string ConvertStoreIDToRawID(std::string_view storeID) const;
    bool StoreIDHasSaleOrBaseSuffix(std::string_view storeID) const;
    bool IsProductConsumable(std::string_view storeID) const;
    bool IsProductSubscription(std::string_view storeID) const;

    bool CanPurchase() const;
    // False when it did not start; then neither is called.
    bool PurchaseProduct(ZRIAPItem& item, ZRStoreManager::PurchaseEndedDelegate ended,
                         ZRStoreManager::SimplePurchaseDelegate inProgress);
    void PurchaseResult(const PurchaseResponse& response);
    void PurchaseInProg() {}
    void ResetPurchaseListeners();
    bool APurchaseHasBeenMade() const { return m_APurchaseHasBeenMade; }
    DateTime GetLastPurchaseDate() const { return m_lastPurchaseMadeDate; }  // UTC
    void GrantUnfulfilledProducts();
    bool WasGranted(const std::string& transactionID) const;  // in this saved game, and not long ago

    bool RestoreCompletedTransactions();  // false when it did not start
    bool IsRestoring() const { return m_RestoreState == ERestoringState::Busy; }
    bool GetNextRestoreEvent(ERestoreEvent& event, ZRIAPItem*& item);

    void Load(const ZRKeyValueStore& store) override;
    void Save(ZRKeyValueStore& store) override;
    void DumpAll() const;

private:
    void CompleteInGamePurchase();
    void Grant(ZRIAPItem& item, const PurchaseResponse& response);
    void NotePurchase();
    void FinishPurchase(const PurchaseResponse& response);
    void OnReceiveSuccessResponse(const PurchaseResponse& response);
    void OnReceiveNONSuccessResponse(const PurchaseResponse& response);
    void OnRestored(const PurchaseResponse& response);
    void RestoreProcessSuccess();
    void RestoreProcessFailure();
    void VisitKeys(const auto& visit);

    static constexpr int c_framesToWaitForSuccessAfterFailure = 30;
    static constexpr int c_UnresolvedTransactionCount = -1;
    static constexpr float c_storeQueryCooldown = 3;  // seconds
    static inline const ZRModuleLog s_Log{"ZRIAPs"};

    IIAPCollection* m_IAPs = nullptr;
    EPurchasingState m_State = EPurchasingState::Idle;
    ZRIAPItem* m_PurchasingThisItem = nullptr;
    int64_t m_frameCountOfFirstPurchaseResponse = std::numeric_limits<int64_t>::max();
    CachedPurchaseResponse m_cachedPurchaseResponse;
    int m_inGamePurchaseTotalFramesToWait = 3;
    int m_inGamePurchaseFrameCounter = 0;
    bool m_APurchaseHasBeenMade = false;
    DateTime m_lastPurchaseMadeDate;
    std::vector<std::string> m_grantedTransactions;  // the latest

    struct RestoreEvent {
        bool IsEnd() const { return event == ERestoreEvent::ProcessFailure || event == ERestoreEvent::ProcessSuccess; }

        ERestoreEvent event = ERestoreEvent::None;
        ZRIAPItem* item = nullptr;
    };
    ERestoringState m_RestoreState = ERestoringState::Idle;
    std::deque<RestoreEvent> m_RestoreEvents;
    int m_CountOfSavedTransactions = c_UnresolvedTransactionCount;
    int m_CountOfPreviousTransactions = 0;
    double m_lastStoreQueryRealtime = std::numeric_limits<float>::lowest();
    std::vector<std::string> m_saleVariantStrings;
};
