#include "game/services/purchases/ZRStoreManager.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/core/PerRun.h"
#include "engine/platform/Preferences.h"
#include "game/foundation/data/JsonValue.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/online/facade/BackEndTime.h"
#include "game/services/purchases/SAGoogleAppleStoreProvider.h"
#include "game/services/purchases/UIPurchaseHelper.h"

namespace store_manager {

constexpr const char* kRewardsMember = "localPendingRewards";

struct Owner {
    std::unique_ptr<ZRStoreManager> instance;
};

}  // namespace store_manager

ZRStoreManager& ZRStoreManager::GetInstance() {
    std::unique_ptr<ZRStoreManager>& instance = PerRun<store_manager::Owner>().instance;
    if (!instance) instance = CreateInstance();
    return *instance;
}

std::unique_ptr<ZRStoreManager> ZRStoreManager::CreateInstance() {
    return std::make_unique<SAGoogleAppleStoreProvider>();
}

// How purchases end

void ZRStoreManager::purchaseSuccessful(const PurchaseResponse& response) {
    s_log.Write(fmt::format("purchaseSuccessful: result={}, productID={}", response.Message, response.ProductID));
    if (response.ProductID == c_monthlyPassKey) OnPurchaseMonthlyPass();
    if (m_PurchaseResult) m_PurchaseResult(response);
}

void ZRStoreManager::purchaseFailed(const std::string& error) {
    s_log.Write("Purchase Failed with error: " + error);
    UIDialogPurchaseEnd(c_purchaseFailedKey, error, false);
    if (m_PurchaseResult) m_PurchaseResult({.Result = EPurchaseResult::Failed, .Message = error});
}

void ZRStoreManager::purchaseCancelled(const std::string& error) {
    s_log.Write(fmt::format("Purchase canceled (error: {})", error));
    UIDialogPurchaseEnd(c_purchaseFailedKey, error, false);
    if (m_PurchaseResult) m_PurchaseResult({.Result = EPurchaseResult::Cancelled, .Message = error});
}

void ZRStoreManager::UIDialogPurchaseEnd(std::string_view textID, std::string_view message, bool playSound) const {
    UIPurchaseHelper* helper = UIPurchaseHelper::GetInstance();
    // While ZRIAPs runs the purchase, a success may still follow: it has the last word, and gives the button.
    if (helper)
        helper->ShowOutcome({std::string(textID), std::string(message), playSound, true},
                            /*isFinal*/ !s_PurchaseEndedDelegate);
}

void ZRStoreManager::restoreTransactionsFinished() {
    if (const SimplePurchaseDelegate done = m_onRestoreSuccess) done();
}

void ZRStoreManager::restoreTransactionsFailed(std::string_view error) {
    s_log.Write(error);
    if (const SimplePurchaseDelegate done = m_onRestoreFailure) done();
}

// The monthly pass

bool ZRStoreManager::HoldsValidPass() const {
    using enum StoreSubscription::Answer;
    if (!m_subscriptionInfo || m_subscriptionInfo->isExpired != False) return false;
    // The store was asked at the start, and a run of the game can outlast the pass.
    const DateTime end = m_subscriptionInfo->expires;
    if (end != DateTime() && BackEndTime::GetCurrentSyncedUTCTime() >= end) return false;
    return m_subscriptionInfo->isSubscribed == True || m_subscriptionInfo->isCancelled == True;
}

void ZRStoreManager::RefreshSubscriptionInfo() {
    const StoreProduct* pass = m_controller ? m_controller->FindProduct(c_monthlyPassKey) : nullptr;
    if (pass && !pass->receipt.empty()) m_subscriptionInfo = m_controller->ReadSubscription(*pass);
}

void ZRStoreManager::InitialiseMonthlyPass() {
    RefreshSubscriptionInfo();
    LoadRewardsData();
    OnPassInitialised.Emit();
}

void ZRStoreManager::OnPurchaseMonthlyPass() {
    RefreshSubscriptionInfo();
    // The store hands the pass over with every restore, and after an untimely end of the game.
    const StoreProduct* pass = m_controller ? m_controller->FindProduct(c_monthlyPassKey) : nullptr;
    const std::string transaction = pass ? pass->transactionID : std::string();
    if (transaction.empty() || transaction != PaidPassTransaction) {
        PaidPassTransaction = transaction;
        UIDialogPurchaseEnd(c_purchaseSuccessfulKey, GameText::Get(c_ascendantPassTitleKey), true);
        AddMonthlyPassRewards();
    }
    OnPurchaseCompleted.Emit();
}

void ZRStoreManager::AddMonthlyPassRewards() {
    GameData& data = GameData::GetInstance();
    data.GetPlayerData().AddVIPTokens(static_cast<int>(CoreValues::Get().MonthlyPassBonuses.VIPTOKENS));
    m_pendingLocalRewards = {std::string(c_supplyDropRewardKeyEpic), std::string(c_supplyDropRewardKeyLegendary),
                             std::string(c_monthlyPassBlessingsRewardKey)};
    GivenPassRewards.clear();
    SaveRewardsData();  // before the game, which then knows the pass as paid out
    data.GetPlayerData().RefreshVIPLevel();
    data.SaveGameNow();
}

void ZRStoreManager::LoadRewardsData() {
    const std::string text = Preferences::GetString(c_pendingLocalRewardsKey);
    if (text.empty() || !HoldsValidPass()) return Preferences::SetString(c_pendingLocalRewardsKey, "");
    const std::optional<JsonValue> saved = JsonValue::Parse(text);
    const JsonValue* rewards = saved ? saved->Find(store_manager::kRewardsMember) : nullptr;
    const JsonValue::List* list = rewards ? rewards->As<JsonValue::List>() : nullptr;
    if (!list) {
        s_log.WriteWarning("the list of the monthly pass's rewards is damaged, and they are lost");
        return Preferences::SetString(c_pendingLocalRewardsKey, "");
    }
    m_pendingLocalRewards.clear();
    for (const JsonValue& reward : *list) {
        const auto* id = reward.As<std::string>();
        // The game may have been closed after the set was saved with it, and before it was struck off here.
        if (id && !std::ranges::count(GivenPassRewards, *id)) m_pendingLocalRewards.push_back(*id);
    }
}

bool ZRStoreManager::StrikeOffLocalReward(const std::string& rewardSetID) {
    if (!std::erase(m_pendingLocalRewards, rewardSetID)) return false;
    GivenPassRewards.push_back(rewardSetID);
    return true;
}

void ZRStoreManager::SaveRewardsData() const {
    if (!HoldsValidPass()) return;
    const JsonValue saved{JsonValue::Object{{store_manager::kRewardsMember, ToJsonList(m_pendingLocalRewards)}}};
    Preferences::SetString(c_pendingLocalRewardsKey, saved.ToJson());
    Preferences::Save();
}
