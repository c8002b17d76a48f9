#include "game/shell/frontend/FrontEndPopupManager.h"

#include <limits>

#include "engine/core/SharedRandom.h"
#include "engine/data/Fields.h"
#include "game/foundation/save/ZRCloudSaveManager.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/GameDataSimpleCollectionsManager.h"
#include "game/gamedata/records/UnlockDefs.h"
#include "game/gamedata/rewards/RewardSystem.h"
#include "game/gamedata/rewards/SupplyDrop.h"
#include "game/items/Inventory.h"
#include "game/liveops/dailyrewards/DailyRewards.h"
#include "game/online/calls/NManager.h"
#include "game/online/facade/BackEnd.h"
#include "game/online/facade/NakamaSalesManager.h"
#include "game/online/facade/ServerRewardManager.h"
#include "game/online/server/GameServerNotice.h"
#include "game/screens/knight/loot/UIScreen_OpenSalvage.h"
#include "game/screens/mission/rewards/UIDialog_GenericRewardsPending.h"
#include "game/services/adverts/OfferwallProvider.h"
#include "game/services/adverts/ZRAdvertisingInterstitial.h"
#include "game/services/purchases/UIPurchaseHelper.h"
#include "game/services/purchases/ZRIAPs.h"
#include "game/services/purchases/ZRStoreManager.h"
#include "game/shell/Global.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/dialogs/ZRUIDialogDefinition.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/screens/ZRUIScreenManager.h"

namespace popup_manager {

constexpr float kIdleBeforeVersionNotice = 0.5f;  // seconds

bool IsServerHandingOut() {
    const ServerRewardManager& rewards = ServerRewardManager::GetInstance();
    return rewards.BusyAwardingRewards() || rewards.BusyRemovingRewards();
}

bool AskServerForRewards() {
    if (!BackEnd::IfLoggedIn()) return false;
    ServerRewardManager::GetInstance().RefreshServerRewards();
    return true;
}

void Offer(RewardList rewards, std::string_view messageID) {
    auto* dialog = UIDialog_GenericRewardsPending::FindListed();
    dialog->SetUp(std::move(rewards), messageID);
    UIActions::RequestDialog(dialog);
}

// There is one dialog for all gifts: a second, set up before the first was claimed, would take its place.
bool CanOffer() {
    return UIDialog_GenericRewardsPending::FindListed() && !ZRUIDialogManager::IsDialogActiveOrQueued() &&
           !IsServerHandingOut();
}

void OfferOneOf(std::string_view setID, std::string_view messageID) {
    const GameData& data = GameData::GetInstance();
    if (RewardPtr gift = data.GetRewardSystem().CreateRewardInstance(setID, "", data.GetPlayerData().GetCurrentLevel()))
        Offer({std::move(gift)}, messageID);
}

}  // namespace popup_manager

void FrontEndPopupManager::Describe(Fields<FrontEndPopupManager>& f) {
    f.Base<Component>();
    FIELD(m_newVersionAvailableDialogDef);
}

void FrontEndPopupManager::InitOrRefresh() {
    m_fTimeIdleOnThisScreen = 0;
    m_needToShowInterstitial = true;
    if (SupplyDrop::IsCollectingCrates()) return UIActions::GoToScreen(ZRUIScreenManager::SUPPLY_DROPS_SCREEN_ID);
    if (const std::string wanted = UIActions::GetDelayedGoToScreenID(); !wanted.empty()) {
        UIActions::ClearDelayedGoToScreenID();
        return UIActions::GoToScreen(wanted);
    }

    m_needToRequestPendingRewards = !popup_manager::AskServerForRewards();
    m_needToRequestOfferwallCredits = true;
    GameDataSimpleCollectionsManager::AwardItemsForCompleteCollections();
    if (DailyRewards* daily = DailyRewards::GetInstance()) daily->OnHitTriggerPoint();
    GameData::GetInstance().DoPatrolSoftNotificationIfNeeded();
    m_autoFulfillIsPending = true;
    if (m_needToAwardAnniversaryEmblem) m_canAwardAnniversaryEmblem = IsAnniversaryEventEnabled();
}

void FrontEndPopupManager::Update_(ZRUIScreenState currentScreenState, bool idleOnCurrentScreen) {
    if (std::exchange(m_needToShowInterstitial, false)) ShowInterstitialAfterMission();

    const bool active = currentScreenState == ZRUIScreenState::Active;
    if (!active || ZRUIDialogManager::IsDialogActive()) m_fTimeIdleOnThisScreen = 0;
    if (active && !Global::IsScreenFadedOut() && ZRCloudSaveManager::NeedsResolve())
        ZRCloudSaveManager::CheckConflicts();

    if (idleOnCurrentScreen && BackEnd::IfLoggedIn() && GameServerNotice::ShowIfDue()) return;

    if (idleOnCurrentScreen && !ZRCloudSaveManager::MayReplaceGame()) CollectServerRewards();
    if (idleOnCurrentScreen) SettlePurchasesAndNotices();
    OpenWaitingCrates();
    if (idleOnCurrentScreen) GiveGifts();
}

void FrontEndPopupManager::ShowInterstitialAfterMission() {
    GameData& data = GameData::GetInstance();
    if (ZRAdvertisingInterstitial::IsInterstitialsInitialised() &&
        (data.TestJustPlayedStory() || data.TestJustPlayedMultiplayer()) &&
        NakamaSalesManager::GetServerVariableOrFallback<bool>(NakamaSalesManager::ServerVarTypes::showHomeInterstitial))
        ZRAdvertisingInterstitial::DisplayInterstitialAdvert();
}

void FrontEndPopupManager::CollectServerRewards() {
    if (m_needToRequestPendingRewards) m_needToRequestPendingRewards = !popup_manager::AskServerForRewards();
    ServerRewardManager& rewards = ServerRewardManager::GetInstance();
    if (rewards.GetPendingRewardDataCount() > 0 && !popup_manager::IsServerHandingOut())
        rewards.StartRewardingProcessNextPendingAward();

    OfferwallProvider& offerwall = OfferwallProvider::GetInstance();
    // Not sooner: they are paid once, and would be lost with a saved game that gives way to the cloud's.
    if (std::exchange(m_needToRequestOfferwallCredits, false)) offerwall.RequestOfferwallCredits();
    if (!ZRUIDialogManager::IsDialogActiveOrQueued() && offerwall.AnyPendingAwards()) offerwall.RewardPendingGold();

    UIPurchaseHelper* purchases = UIPurchaseHelper::GetInstance();
    if (std::exchange(m_autoRestoreIsPending, false) && purchases) purchases->StartAutomaticRestorePurchases();
}

void FrontEndPopupManager::SettlePurchasesAndNotices() {
    if (std::exchange(m_autoFulfillIsPending, false)) ZRIAPs::GetInstance().GrantUnfulfilledProducts();
    GameData& data = GameData::GetInstance();
    if (m_fTimeIdleOnThisScreen > popup_manager::kIdleBeforeVersionNotice && data.NewVersionNotificationRequired()) {
        data.NewVersionNotificationDone();
        UIActions::RequestDialog(m_newVersionAvailableDialogDef.Get());
    }
    m_fTimeIdleOnThisScreen += Time::Delta();
}

void FrontEndPopupManager::OpenWaitingCrates() {
    const GameData& data = GameData::GetInstance();
    const bool crates = !ZRUIDialogManager::IsDialogActive() && data.GetInventory().GetNumCrates() > 0;
    const bool loose =
        !ZRUIDialogManager::IsDialogActiveOrQueued() && data.GetRewardSystem().GetNumPendingRewards() > 0;
    if (crates || loose) UIScreen_OpenSalvage::EnterSalvageScreen(ZRUIScreenManager::HOME_SCREEN_ID);
}

void FrontEndPopupManager::GiveGifts() {
    using popup_manager::CanOffer;
    const std::vector<std::string>& ofThePass = ZRStoreManager::GetInstance().PendingLocalRewards();
    // These too are given once, whichever saved game goes on.
    if (!ofThePass.empty() && CanOffer() && !ZRCloudSaveManager::MayReplaceGame()) AwardLocalRewards(ofThePass.front());
    if (m_needToAwardBastionLivery && CanOffer()) AwardBastionLiveryIfNecessary();
    if (m_needToAwardAnniversaryEmblem && m_canAwardAnniversaryEmblem && CanOffer() &&
        NManager::GetActivationStatus() == NakamaActivationStatus::Active)
        AwardAnniversaryEmblemIfNecessary();
}

void FrontEndPopupManager::AwardLocalRewards(std::string_view rewardID) {
    const int seed = SharedRandom::Range(1, std::numeric_limits<int>::max());  // 0 would always give the least
    popup_manager::Offer(GameData::GetInstance().GetRewardSystem().CreateAllRewardInstances(rewardID, seed),
                         "STR_GENERIC_REWARD_BODY");
}

void FrontEndPopupManager::AwardBastionLiveryIfNecessary() {
    const GameData& data = GameData::GetInstance();
    if (!data.GetUnlockDefs().IsDefUnlocked("premiumlivery_45")) {
        if (!data.IsFeatureUnlocked(FeatureAccess::Multiplayer)) return;
        popup_manager::OfferOneOf("GS_PremiumLivery45", "STR_UNLOCK_V50_BASTION_COMPETITION");
    }
    m_needToAwardBastionLivery = false;
}

void FrontEndPopupManager::AwardAnniversaryEmblemIfNecessary() {
    if (!GameData::GetInstance().GetUnlockDefs().IsDefUnlocked("emblem_58"))
        popup_manager::OfferOneOf("N_Emblem58", "STR_UNLOCK_EMBLEM_58_REWARD");
    m_needToAwardAnniversaryEmblem = false;
}

bool FrontEndPopupManager::IsAnniversaryEventEnabled() {
    return NakamaSalesManager::IsServerTimedEventActive(NakamaSalesManager::TimedEventTypes::XJPhotoCompAR);
}
