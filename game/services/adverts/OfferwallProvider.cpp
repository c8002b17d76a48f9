/*
 * Carries gold from the offerwall to the player in two stages. A credit result is added to the
 * pending gold and saved at once; RewardPendingGold later turns the whole sum into a reward,
 * announces it and resets the pending amount. Credits are asked for through
 * RequestOfferwallCredits, which also runs some time after the offerwall closes. Creating the
 * component hooks up both callbacks, so it has to exist before results can arrive.
 */
#include "game/services/adverts/OfferwallProvider.h"

#include <fmt/format.h>

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/save/ZRCloudSaveManager.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/GameDataAdvertising.h"
#include "game/gamedata/rewards/RewardInstance.h"
#include "game/gamedata/rewards/RewardKinds.h"
#include "game/gamedata/rewards/RewardSystem.h"
#include "game/screens/knight/loot/UIScreen_OpenSalvage.h"
#include "game/services/adverts/UIDialog_AdReward.h"
#include "game/services/adverts/ZRAdvertisingOfferwall.h"
#include "game/services/analytics/Analytics.h"
#include "game/services/analytics/AnalyticsHelper.h"
#include "game/shell/FrontEnd.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"

namespace offerwall_provider {

constexpr float kCreditDelay = 30;  // real seconds after the offerwall has closed

GameDataPlayer& Player() { return GameData::GetInstance().GetPlayerData(); }

}  // namespace offerwall_provider

void OfferwallProvider::Describe(Fields<OfferwallProvider>& f) { f.Base<Component>(); }

OfferwallProvider& OfferwallProvider::GetInstance() {
    // Add has to run OnCreated before it returns, as that is what sets s_instance for the line
    // below.
    if (!s_instance) SceneObject::Create("[OfferwallProvider]").Add<OfferwallProvider>();
    return *s_instance;
}

void OfferwallProvider::OnCreated() {
    // A second component removes its own object and leaves the first one's callbacks in place.
    if (s_instance) return Object().Destroy();
    Object().KeepAcrossScenes();
    s_instance = this;
    // The result handler is static and needs no object, while the closing handler checks its Ref
    // because it may be called after the component has gone.
    ZRAdvertisingOfferwall::SetProviderDelegates(ReceivedOfferwallResult, [self = Ref(this)] {
        if (self) self->ClosedOfferwall();
    });
}

bool OfferwallProvider::AnyPendingAwards() const { return offerwall_provider::Player().GetOfferwallPendingGold() > 0; }

void OfferwallProvider::RequestOfferwallCredits() {
    // They come only once, and not for a saved game that may give way to the cloud's.
    if (FrontEnd::GetInstance() && !ZRCloudSaveManager::MayReplaceGame()) ZRAdvertisingOfferwall::GetOfferwallCredits();
}

void OfferwallProvider::ReceivedOfferwallResult(int rewardCount) {
    Log::Info(fmt::format("Offerwall FinishedOfferwallReward {}", rewardCount));
    if (rewardCount <= 0) return;
    GameDataAdvertising& adverts = GameData::GetInstance().GetAdvertisingData();
    offerwall_provider::Player().IncrementOfferwallPendingGold(rewardCount);
    adverts.IncrementOfferwallSuccessCount();
    Analytics::GetCastedInstance().RecordEvent_OfferwallState(Analytics::EOfferwallType::Reward, "", rewardCount,
                                                              adverts.GetOfferwallVisitsCount(),
                                                              adverts.GetOfferwallSuccessCount());
    GameData::GetInstance().SaveGameNow();  // the provider pays only once
}

void OfferwallProvider::ClosedOfferwall() {
    ZRUIDialogManager::QueueDialog(ZRUIDialogManager::GetListedDialogDef("DialogDef_OfferwallWarning"),
                                   ZRUIDialogManager::BackgroundMode::Blur, 0);
    // The latest closing counts: closed at 0 s and again at 10 s, the request goes out at 40 s and
    // not at 30 s.
    delayedRequestCreditsRoutine.Stop();
    delayedRequestCreditsRoutine = StartRoutine(DelayedPostCloseRequestCredits());
}

Routine OfferwallProvider::DelayedPostCloseRequestCredits() {
    // Unscaled, so the wait also runs down while the time scale is 0.
    co_await Wait::UnscaledSeconds(offerwall_provider::kCreditDelay);
    RequestOfferwallCredits();
}

void OfferwallProvider::RewardPendingGold() {
    GameData& data = GameData::GetInstance();
    // Read once, so that the reward, the message and the analytics name the same amount.
    const int gold = data.GetPlayerData().GetOfferwallPendingGold();
    if (gold <= 0) return;
    const RewardPtr reward = data.GetRewardSystem().GetRewardInstance("OfferwallRewards", "FreeHardCurrency", 0);
    if (!CurrencyOf(reward)) return Log::Warning("OfferwallRewards has no gold to give, so the player's stays pending");
    // The reward's own amount gives way to the pending one, so 70 pending pays 70.
    reward->OverrideCurrencyValue(gold);
    reward->Award(ItemCrateType::Bonus);
    UIDialog_AdReward::Announce(
        GameText::Format("STR_OFFERWALL_REWARD_FREEGOLD", GameText::GetCurrencyString(ECurrencyType::Hard, gold)),
        GoToSalvageScreen);
    Analytics::GetCastedInstance().RecordEvent_Transaction(
        AnalyticsHelper::CreateRewardTransaction("offerwall_reward", fmt::format("gold_{}", gold), "",
                                                 ECurrencyType::Hard, gold),
        false);
    // Reset after the award, with a save request behind it, so that the saved game does not go on
    // holding gold already paid.
    data.GetPlayerData().ResetOfferwallPendingGold();
    data.RequestSaveGame();
}

void OfferwallProvider::GoToSalvageScreen() { UIScreen_OpenSalvage::EnterSalvageScreen(); }
