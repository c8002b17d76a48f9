#include "game/screens/knight/loot/UIScreen_SupplyRun.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/audio/SoundSource.h"
#include "engine/canvas/UIRect.h"
#include "engine/core/PerRun.h"
#include "engine/core/SharedRandom.h"
#include "engine/data/Fields.h"
#include "engine/scene/Routine.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/TextLabel.h"
#include "engine/widgets/ScrollArea.h"
#include "game/foundation/data/SaturatingAdd.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/runtime/animation/AnimationEvents.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/GameDataAdvertising.h"
#include "game/gamedata/records/GameDataMultiplayer.h"
#include "game/gamedata/records/GameDataNotifications.h"
#include "game/gamedata/records/GameDataSimpleCollectionsManager.h"
#include "game/gamedata/rewards/RewardDef.h"
#include "game/gamedata/rewards/RewardSystem.h"
#include "game/gamedata/rewards/SupplyRunDropsite.h"
#include "game/gamedata/rewards/SupplyRunScaner.h"
#include "game/hud/tutorials/TutorialCallOut.h"
#include "game/hud/tutorials/WargearTutorialsChecker.h"
#include "game/liveops/guidance/ZRCollectableCounter.h"
#include "game/liveops/guidance/ZRCollectablesManager.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/screens/knight/loot/UIScreen_OpenSalvage.h"
#include "game/screens/knight/loot/UISupplyRunLocator.h"
#include "game/screens/knight/loot/UISupplyRunReward.h"
#include "game/services/adverts/AdvertPoint.h"
#include "game/services/adverts/ZRAdvertisingRewardedVideo.h"
#include "game/services/analytics/Analytics.h"
#include "game/services/analytics/AnalyticsHelper.h"
#include "game/shell/FrontEnd.h"
#include "game/shell/widgets/UICurrencyBar.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/input/ZRMouse.h"
#include "game/ui/screens/UINavButton.h"
#include "game/ui/screens/UINavButtonBadges.h"
#include "game/ui/screens/ZRUIScreenManager.h"

namespace supply_run_screen {

constexpr int kFirstValourPosition = 6;  // what a player's first chest brings, or the last where there are fewer
constexpr float kPodFlight = 2.6f;       // seconds
constexpr AdvertPoint kAdvert{.name = "SupplyRun_FreeSalvage"};
constexpr std::string_view kBuyText = "STR_SUPPLY_RUN_BUY_SALVAGE";

enum ValourCost { BundleForGold, OneForMedals, BundleForMedals, ValourCostCount };

GameDataPlayer& Player() { return GameData::GetInstance().GetPlayerData(); }
GameDataMultiplayer& Season() { return GameData::GetInstance().GetMultiplayerData(); }
SupplyRun* Map() {
    const FrontEnd* frontEnd = FrontEnd::GetInstance();
    return frontEnd ? frontEnd->GetSupplyRun() : nullptr;
}

Animator* Carrier() {
    const FrontEnd* frontEnd = FrontEnd::GetInstance();
    return frontEnd ? frontEnd->GetValourCrateBringingAnim() : nullptr;
}

void ShowMap(bool shown) {
    if (SupplyRun* map = Map()) map->Object().SetActive(shown);
}

const std::vector<int>* ValourCosts() {
    const std::vector<int>* costs = Season().GetValourMedalCosts();
    return costs && costs->size() >= ValourCostCount ? costs : nullptr;
}

bool IsIntroduced(const ZRCollectableCampaign* campaign) { return campaign && campaign->Introduced; }

}  // namespace supply_run_screen

void UIScreen_SupplyRun::Describe(Fields<UIScreen_SupplyRun>& f) {
    f.Base<UIFrontEndScreen>();
    FIELD(m_backButton).Required();
    FIELD(m_freeButton).Required();
    FIELD(m_advertButton).Required();
    FIELD(m_buyButton).Required();
    FIELD(m_timer).Required();
    FIELD(m_rewardsPanel).Required();
    FIELD(m_noRewardsLabel).Required();
    FIELD(m_costLabel).Required();
    FIELD(m_subtitlePanel).Required();
    FIELD(m_rewardTemplate).Required();
    FIELD(m_map).Required();
    FIELD(m_rewardsScroll).Required();
    FIELD(m_supplyRunObjects);
    FIELD(m_valourObjects);
    FIELD(m_valourButtons).Required();
    FIELD(m_valourLabels).Required();
    FIELD(m_valourGuidanceButton).Required();
    FIELD(m_tokenCounter).Required();
    FIELD(m_mainPanelWidth_Supply);
    FIELD(m_mainPanelWidth_Valor);
    OPERATION(SendFreeSalvageTeam);
    OPERATION(DisplayAdvertDialog);
    OPERATION(BuyAdditionalSalvage);
    OPERATION(BuyValourCrateWithGold);
    OPERATION(BuyValourCrateWithValourMedals);
}

UIScreen_SupplyRun::Seen& UIScreen_SupplyRun::Visits() { return PerRun<Seen>(); }

void UIScreen_SupplyRun::OnLoaded() {
    if (!s_instance) s_instance = this;
    m_rewardTemplate->Object().SetActive(false);
}

// Coming and going

void UIScreen_SupplyRun::BeginEnter() {
    const bool supplyRun = GetCurrentMode() == SingleCrateScreen::SupplyRun;
    OverrideSceneCamera(supplyRun ? "SupplyRun" : "ValourCrate");
    const float right = supplyRun ? m_mainPanelWidth_Supply : m_mainPanelWidth_Valor;
    m_rewardsPanel->SetAnchorMax({right, m_rewardsPanel->AnchorMax().y});
    if (SupplyRun* map = supply_run_screen::Map()) map->HideDropsites();  // while crates still cover the last one
    if (FrontEnd* frontEnd = FrontEnd::GetInstance(); frontEnd && !supplyRun)
        frontEnd->SetupKnight(FEKnightLocation::Multiplayer, nullptr, true);
    UIFrontEndScreen::BeginEnter();
}

void UIScreen_SupplyRun::Enter() {
    // No earlier, since its night falls on the hangar, too.
    supply_run_screen::ShowMap(GetCurrentMode() == SingleCrateScreen::SupplyRun);
    UIFrontEndScreen::Enter();
    Visits().s_seen = true;
    Visits().s_runningSequence = false;
    m_scanning = false;
    if (SupplyRun::CanReset(GetCurrentMode())) Reset(GetCurrentMode());
    SetUp();
}

void UIScreen_SupplyRun::Exit() {
    m_activeDropsite = nullptr;
    m_scanning = false;
    if (m_audioSrc) ZRAudio::StopLoopingSound(m_audioSrc);
    m_audioSrc = nullptr;
    if (GetCurrentMode() == SingleCrateScreen::ValourCrates)
        supply_run_screen::Season().RefreshCollectableTokens();
    else
        GameData::GetInstance().GetSimpleCollectionsData().RefreshCollectableTokens();
    UICurrencyBar::EnableButtons(true);
    if (UIScreen_OpenSalvage::IsNext()) return;
    supply_run_screen::ShowMap(false);
    if (FrontEnd* frontEnd = FrontEnd::GetInstance()) frontEnd->ToggleValourChestRoot(false);
}

void UIScreen_SupplyRun::Reset(SingleCrateScreen mode) {
    SupplyRun::Reset(mode);
    if (mode == SingleCrateScreen::ValourCrates) supply_run_screen::Season().SetFlagNeedToResetValourCrate(false);
    GameData::GetInstance().RequestSaveGame();
}

void UIScreen_SupplyRun::SetUp() {
    const bool supplyRun = GetCurrentMode() == SingleCrateScreen::SupplyRun;
    m_tokenCounter->SetActive(false);
    for (UISupplyRunReward* row : m_uiRewardEntries)
        if (row) row->Object().Destroy();
    m_uiRewardEntries.clear();
    SceneUtil::SetActive(m_supplyRunObjects, supplyRun);
    SceneUtil::SetActive(m_valourObjects, !supplyRun);

    if (supplyRun) {
        SetUpSupplyRun();
        SetUpAllCollected(SupplyRun::IsCollectedAllRewards(SingleCrateScreen::SupplyRun));
        ShowSupplyRunRewards();
    } else {
        SetUpValourCrates();
    }

    if (SupplyRun* map = supply_run_screen::Map()) map->HideDropsites();
    for (const UISupplyRunLocator* marker : m_map->GetLocators()) marker->Object().SetActive(false);
    m_rewardsPanel->Object().SetActive(true);
    m_adReceivedReward = false;
    if (supplyRun && !SupplyRun::IsFreeSalvageAvailable())
        GameData::GetInstance().GetNotifications().DoSoftNotificationRequest(
            GameDataNotifications::SoftNotificationMessage::SupplyRun, "SupplyRun_Notification");
    m_rewardsScroll->SetNormalizedPosition({0, 1});
}

void UIScreen_SupplyRun::SetUpSupplyRun() {
    using namespace supply_run_screen;
    const bool free = SupplyRun::IsFreeSalvageAvailable();
    SetUpFreeSalvage(free);
    UICurrencyBar::EnableButtons(!free);
    if (free) {
        m_costLabel->SetText(GameText::Format(kBuyText, ""));
    } else {
        const std::vector<int>& costs = CoreValues::Get().SupplyRunCosts;
        const int last = static_cast<int>(costs.size()) - 1;
        m_spinIndex = std::clamp(Player().GetSalvageSpinCostIndex(), 0, std::max(last, 0));
        m_spinCost = costs.empty() ? 0 : costs[m_spinIndex];
        m_costLabel->SetText(GameText::Format(kBuyText, GameText::GetCurrencyString(ECurrencyType::Hard, m_spinCost)));
        if (costs.empty()) m_buyButton->SetInteractable(false);
    }

    const bool advert = !free && GameData::GetInstance().GetAdvertisingData().IsFreeSalvageAvailable() &&
                        !SupplyRun::IsCollectedAllRewards(SingleCrateScreen::SupplyRun) &&
                        ZRAdvertisingRewardedVideo::IsVideoAdvertAvailable();
    m_advertButton->Object().SetActive(advert);
    m_freeButton->Object().SetActive(!advert);
}

void UIScreen_SupplyRun::SetUpFreeSalvage(bool available) {
    m_freeTeamIsShown = available;
    m_freeButton->Object().SetActive(true);
    m_advertButton->Object().SetActive(false);
    m_noRewardsLabel->Object().SetActive(false);
    m_buyButton->SetInteractable(!available);
    m_freeButton->SetInteractable(available);
    // A new player is to send the first team.
    m_backButton->SetInteractable(!available || supply_run_screen::Player().HasUsedSupplyRunBefore());
    m_timer->SetState(!available, SupplyRun::GetLeftTime(), true, false);
}

void UIScreen_SupplyRun::SetUpAllCollected(bool allCollected) {
    m_noRewardsLabel->Object().SetActive(allCollected);
    m_subtitlePanel->SetActive(!allCollected);
    if (!allCollected) return;
    m_buyButton->SetInteractable(false);
    m_freeButton->SetInteractable(false);
    m_timer->SetState(true, SupplyRun::GetLeftTime(), true, false);
    m_costLabel->SetText(GameText::Format(supply_run_screen::kBuyText, ""));
}

void UIScreen_SupplyRun::SetUpValourCrates() {
    const int chestsLeft = ShowValourRewards();
    if (chestsLeft < 0) return ZRUIScreenManager::GoBackToPreviousScreen();
    SetUpAllCollected(chestsLeft == 0);  // the last chests may hold tokens only
    SetValourButtonsInteractable(chestsLeft);
    ShowPurchaseLabels();
    if (FrontEnd* frontEnd = FrontEnd::GetInstance()) frontEnd->ToggleValourChestRoot(true);

    const bool guided = WargearTutorialsChecker::IsValorChestTutorialActive();
    m_valourGuidanceButton->SetHighlighted(guided);
    m_backButton->SetInteractable(!guided);
    if (!guided) SetUpTokenCounter();

    ZRUIScreenManager& screens = ZRUIScreenManager::GetInstance();
    if (screens.GetPreviousScreenName() != ZRUIScreenManager::SHOP_DETAILS_SCREEN_ID) return;
    screens.SetBackScreen("EventDetails", ZRUIScreenManager::HOME_SCREEN_ID);
    screens.SetBackScreen(ZRUIScreenManager::SALVAGE_RUN_SCREEN_ID, "EventDetails");
}

void UIScreen_SupplyRun::SetUpTokenCounter() {
    const GameDataMultiplayer& season = supply_run_screen::Season();
    const ZRCollectableCampaign* campaign = season.CurrentCollectableCampaign();
    if (!campaign) return;
    if (season.HasActiveCollectableCampaign() && campaign->Introduced) {
        m_tokenCounter->Setup(campaign->Reference, GameDataMultiplayer::ShowMultiplayerCollectionCampaignDialog, true);
        m_tokenCounter->SetActive(true);
    } else if (campaign->IsComplete() && !campaign->Rewarded) {
        GameDataMultiplayer::ShowMultiplayerCollectionCampaignDialog(campaign->Reference);
    }
}

// The frame

void UIScreen_SupplyRun::Process(float fTimeStep) {
    UIFrontEndScreen::Process(fTimeStep);
    if (GetState() != ZRUIScreenState::Active) return;
    const SingleCrateScreen mode = GetCurrentMode();
    if (mode == SingleCrateScreen::ValourCrates && !supply_run_screen::Season().IsValourCrateDataAvailable())
        return ZRUIScreenManager::GoBackToPreviousScreen();

    // The list changes neither under a team that is out, nor under a question about a price of the old one.
    const bool idle = !RunningSequence() && !ZRUIDialogManager::IsDialogActiveOrQueued();
    const bool awaitsTeam = mode == SingleCrateScreen::SupplyRun && !m_freeTeamIsShown;
    const bool teamIsBack = awaitsTeam && SupplyRun::IsFreeSalvageAvailable();
    const bool renews = (awaitsTeam || mode == SingleCrateScreen::ValourCrates) && SupplyRun::CanReset(mode);
    if (idle && (teamIsBack || renews)) {
        if (renews) Reset(mode);
        return SetUp();
    }
    ShowCountdown();
    if (RunningSequence()) StepSequence();
}

void UIScreen_SupplyRun::ShowCountdown() {
    const SingleCrateScreen mode = GetCurrentMode();
    if (mode == SingleCrateScreen::SupplyRun && SupplyRun::IsFreeSalvageAvailable()) return;
    m_timer->SetState(true, SupplyRun::GetLeftTime(), true, false);
    if (!m_noRewardsLabel->Object().IsActive()) return;
    m_noRewardsLabel->SetText(mode == SingleCrateScreen::SupplyRun
                                  ? GameText::Format("STR_SUPPLY_RUN_ALL_REWARDS_COLLECTED",
                                                     GameText::GetHoursMinsSecs(SupplyRun::GetLeftTime()))
                                  : GameText::Get("STR_NO_VALOUR_CRATES_LEFT"));
}

// Rewards

void UIScreen_SupplyRun::GenerateRewardListEntries(size_t count) {
    while (m_uiRewardEntries.size() < count) {
        UISupplyRunReward& row = CopyOf(*m_rewardTemplate, {.parent = m_rewardTemplate->Object().Parent()});
        row.SetID(static_cast<int>(m_uiRewardEntries.size()));
        m_uiRewardEntries.emplace_back(&row);
    }
}

RewardList UIScreen_SupplyRun::RewardsOfRows() const {
    RewardList rewards;
    for (const UISupplyRunReward* row : m_uiRewardEntries) rewards.push_back(row ? row->RewardInstance() : nullptr);
    return rewards;
}

void UIScreen_SupplyRun::ShowSupplyRunRewards() {
    const auto& collected = supply_run_screen::Player().GetSupplyRunRewardCollected();
    GenerateRewardListEntries(collected.size());
    for (size_t i = 0; i < collected.size(); ++i) {
        UISupplyRunReward& row = *m_uiRewardEntries[i];
        row.Object().SetActive(!collected[i]);
        if (!collected[i])
            row.Setup(UISupplyRunReward::Mode::ShowRarity,
                      SupplyRun::GetReward(static_cast<int>(i), SupplyRun::kOwnSeed, SingleCrateScreen::SupplyRun));
    }
    const float total = SupplyRun::GetRewardsTotalWeight_SupplyRun(RewardsOfRows());
    for (UISupplyRunReward* row : m_uiRewardEntries) {
        const RewardDef* def = row->RewardInstance() ? row->RewardInstance()->GetRewardDef() : nullptr;
        if (def) row->SetRewardChance(SupplyRun::GetChanceOfGettingItem(def->GetAuthoredWeight(), total));
    }
}

int UIScreen_SupplyRun::ShowValourRewards() {
    const GameDataMultiplayer& season = supply_run_screen::Season();
    const std::vector<int>& collected = supply_run_screen::Player().GetValourChestsCollectCounts();
    m_numOf_Real_ValorRewardEntries = SupplyRun::GetRewardEntryCount_Valor();
    if (std::ssize(collected) != m_numOf_Real_ValorRewardEntries) return -1;

    const RewardPtr token = CollectableTokenReward();
    m_collectableTokenRewardActive = token && season.HasActiveCollectableCampaign() &&
                                     supply_run_screen::IsIntroduced(season.CurrentCollectableCampaign());
    GenerateRewardListEntries(collected.size() + (m_collectableTokenRewardActive ? 1 : 0));

    int chestsLeft = 0;
    const auto show = [&](UISupplyRunReward& row, RewardPtr reward, int left) {
        row.Setup(UISupplyRunReward::Mode::ShowCount, std::move(reward));
        row.SetRewardCount(left);
        row.Object().SetActive(left > 0);
        chestsLeft = SaturatingAdd(chestsLeft, left);
    };
    for (size_t i = 0; i < collected.size(); ++i) {
        const RewardPtr reward =
            SupplyRun::GetReward(static_cast<int>(i), season.GetValourMedalSeed(), SingleCrateScreen::ValourCrates);
        const RewardDef* def = reward ? reward->GetRewardDef() : nullptr;
        show(*m_uiRewardEntries[i], reward, def ? std::max(0, def->GetPoolSize() - collected[i]) : 0);
    }
    if (m_collectableTokenRewardActive) {
        show(*m_uiRewardEntries.back(), token, TokensLeft());
        m_uiRewardEntries.back()->Object().SetSiblingIndex(0);
    }
    return chestsLeft;
}

RewardPtr UIScreen_SupplyRun::CollectableTokenReward() const {
    const GameDataMultiplayer& season = supply_run_screen::Season();
    auto reward = std::make_shared<RewardInstance>("Collectable_" + season.TokenReference(), 0, 1, -1);
    if (!reward->GetRewardDef()) return nullptr;
    reward->GetRewardDef()->SetPoolSize(season.TokensTotalThisSeason());
    return reward;
}

// Neither those that the collection has no use for, nor those in chests that wait to be opened.
int UIScreen_SupplyRun::TokensLeft() const {
    const GameDataMultiplayer& season = supply_run_screen::Season();
    const ZRCollectableCampaign* collection = season.CurrentCollectableCampaign();
    if (!collection) return 0;
    const std::string tokenSet = "Collectable_" + season.TokenReference();
    const auto inChests =
        std::ranges::count_if(GameData::GetInstance().GetRewardSystem().GetPendingRewards(),
                              [&](const RewardPtr& reward) { return reward->GetRewardSetID() == tokenSet; });
    return std::min(season.TokensRemainingThisSeason(), collection->TotalCollectables - collection->CurrentCollected) -
           static_cast<int>(inChests);
}

// Paying

void UIScreen_SupplyRun::SendFreeSalvageTeam() {
    using namespace supply_run_screen;
    if (RunningSequence() || !SupplyRun::IsFreeSalvageAvailable()) return;
    if (!GiveReward(!Player().HasUsedSupplyRunBefore())) return;
    ScanForSalvage();
    SupplyRun::SetNextFreeSalvage();
    GameData::GetInstance().GetAdvertisingData().SetFreeSalvageAvailable(true);
    GameData::GetInstance().RequestSaveGame();
}

void UIScreen_SupplyRun::DisplayAdvertDialog() { WatchAdForFreeSalvage(); }

void UIScreen_SupplyRun::WatchAdForFreeSalvage() {
    using supply_run_screen::kAdvert;
    const auto finished = [](bool allowReward) {
        UIScreen_SupplyRun* screen = GetInstance();
        if (screen && allowReward) {
            screen->m_adReceivedReward = true;
            screen->GiveReward(false);
            GameData::GetInstance().GetAdvertisingData().SetFreeSalvageAvailable(false);
        }
        kAdvert.RecordFinished(allowReward);
    };
    const auto closed = [] {
        UIScreen_SupplyRun* screen = GetInstance();
        if (screen && std::exchange(screen->m_adReceivedReward, false)) screen->ScanForSalvage();
        kAdvert.RecordClosed();
    };
    kAdvert.ShowVideo(finished, closed);
}

void UIScreen_SupplyRun::BuyAdditionalSalvage() {
    if (RunningSequence()) return;
    m_amountOfCratesToAward = 1;
    m_currencyType = ECurrencyType::Hard;
    UIActions::SpendCurrency(supply_run_screen::kBuyText, true, ECurrencyType::Hard, m_spinCost, OnPaid,
                             OnAcknowledged);
}

void UIScreen_SupplyRun::BuyValourCrateWithGold(int amount) {
    using namespace supply_run_screen;
    const std::vector<int>* costs = ValourCosts();
    if (costs && amount == m_MAGICNUMBER_valorCrateBundleSize)
        BuyValourCrates(amount, ECurrencyType::Hard, costs->at(BundleForGold));
}

void UIScreen_SupplyRun::BuyValourCrateWithValourMedals(int amount) {
    using namespace supply_run_screen;
    const std::vector<int>* costs = ValourCosts();
    if (!costs || (amount != 1 && amount != m_MAGICNUMBER_valorCrateBundleSize)) return;
    BuyValourCrates(amount, ECurrencyType::ValourMedal, costs->at(amount == 1 ? OneForMedals : BundleForMedals));
}

void UIScreen_SupplyRun::BuyValourCrates(int amount, ECurrencyType currency, int cost) {
    if (RunningSequence()) return;
    m_amountOfCratesToAward = amount;
    m_currencyType = currency;
    m_valourCost = cost;
    // A new season, whose chests are others, may begin while the question is open.
    const auto isStillOffered = [seed = supply_run_screen::Season().GetValourMedalSeed()] {
        return GetInstance() && supply_run_screen::Season().GetValourMedalSeed() == seed;
    };
    UIActions::SpendCurrency(GetPurchaseString(amount), false, currency == ECurrencyType::Hard ? cost : 0, 0,
                             currency == ECurrencyType::ValourMedal ? cost : 0, OnPaid,
                             {.purchaseAcknowledgedFunc = OnAcknowledged, .isStillNeeded = isStillOffered});
}

void UIScreen_SupplyRun::OnPaid() {
    if (UIScreen_SupplyRun* screen = GetInstance()) screen->PurchaseSuccessful();
}

// Whoever had to buy gold first is still reading the thanks when the price is paid, and would miss the crates.
void UIScreen_SupplyRun::OnAcknowledged() {
    if (UIScreen_SupplyRun* screen = GetInstance()) screen->ScanForSalvage();
}

std::string UIScreen_SupplyRun::GetPurchaseString(int amount) const {
    return amount < 2 ? GameText::Format("STR_BUY_VALOUR_CRATE", amount, GameText::Get("STR_VALOR_CHEST"))
                      : GameText::Format("STR_BUY_X_VALOUR_CRATES", amount, GameText::Get("STR_VALOR_CHESTS"));
}

void UIScreen_SupplyRun::ShowPurchaseLabels() {
    using namespace supply_run_screen;
    const std::vector<int>* costs = ValourCosts();
    if (!costs) return;
    const auto price = [&](ECurrencyType type, ValourCost which) {
        return GameText::GetCurrencyString(type, costs->at(which));
    };
    constexpr int kBundle = m_MAGICNUMBER_valorCrateBundleSize;
    const std::string texts[] = {
        GameText::Format("STR_BUY_X_VALOUR_CRATES", kBundle, price(ECurrencyType::Hard, BundleForGold)),
        GameText::Format("STR_BUY_VALOUR_CRATE", 1, price(ECurrencyType::ValourMedal, OneForMedals)),
        GameText::Format("STR_BUY_X_VALOUR_CRATES", kBundle, price(ECurrencyType::ValourMedal, BundleForMedals)),
    };
    for (size_t i = 0; i < m_valourLabels.size(); ++i) m_valourLabels[i]->SetText(i < std::size(texts) ? texts[i] : "");
}

void UIScreen_SupplyRun::SetValourButtonsInteractable(int chestsLeft) {
    for (size_t i = 0; i < m_valourButtons.size(); ++i)
        m_valourButtons[i]->SetInteractable(
            chestsLeft >= (i == supply_run_screen::OneForMedals ? 1 : m_MAGICNUMBER_valorCrateBundleSize));
}

void UIScreen_SupplyRun::PurchaseSuccessful() {
    using namespace supply_run_screen;
    const SingleCrateScreen mode = GetCurrentMode();
    RewardList rewards;
    for (int i = 0; i < m_amountOfCratesToAward; ++i)
        if (RewardPtr reward = GiveReward(false)) rewards.push_back(std::move(reward));

    if (mode == SingleCrateScreen::ValourCrates) {
        SupplyRunAnalytics(rewards, m_currencyType, mode, 0, m_valourCost, m_amountOfCratesToAward);
    } else if (const std::vector<int>& costs = CoreValues::Get().SupplyRunCosts; !costs.empty()) {
        m_spinIndex = std::min(m_spinIndex + 1, static_cast<int>(costs.size()) - 1);
        m_spinCost = costs[m_spinIndex];
        m_costLabel->SetText(GameText::Format(kBuyText, GameText::GetCurrencyString(ECurrencyType::Hard, m_spinCost)));
        Player().SetSalvageSpinCostIndex(m_spinIndex);
    }
    GameData::GetInstance().RequestSaveGame();
}

RewardPtr UIScreen_SupplyRun::GiveReward(bool initial) {
    return GetCurrentMode() == SingleCrateScreen::SupplyRun ? GiveSupplyRunReward(initial) : GiveValourReward();
}

RewardPtr UIScreen_SupplyRun::GiveSupplyRunReward(bool initial) {
    auto& collected = supply_run_screen::Player().GetSupplyRunRewardCollected();
    const RewardList rewards = RewardsOfRows();
    const auto isOnOffer = [&](int position) {
        return position >= 0 && position < std::ssize(collected) && position < std::ssize(rewards) &&
               !collected[position] && rewards[position];
    };
    int position = initial ? static_cast<int>(rewards.size()) - 1 - CoreValues::Get().SupplyRunFreeRewardIndex
                           : SupplyRun::GetRandomRewardIndex_SupplyRun(rewards);
    if (!isOnOffer(position)) {
        position = 0;
        while (position < std::ssize(rewards) && !isOnOffer(position)) ++position;
        if (position == std::ssize(rewards)) return nullptr;
    }

    collected[position] = true;
    m_uiRewardEntries[position]->Object().SetActive(false);
    rewards[position]->Award(ItemCrateType::Bonus);
    GameData::GetInstance().RequestSaveGame();
    SupplyRunAnalytics({rewards[position]}, ECurrencyType::Hard, SingleCrateScreen::SupplyRun, position, m_spinCost, 1);
    return rewards[position];
}

RewardPtr UIScreen_SupplyRun::GiveValourReward() {
    using namespace supply_run_screen;
    GameDataPlayer& player = Player();
    const GameDataMultiplayer& season = Season();
    std::vector<int> collected = player.GetValourChestsCollectCounts();
    if (m_collectableTokenRewardActive) collected.push_back(season.TokensTotalThisSeason() - TokensLeft());
    const RewardList rewards = RewardsOfRows();
    const auto isOnOffer = [&](int position) {
        const bool exists = position >= 0 && position < std::ssize(rewards) && position < std::ssize(collected);
        const RewardDef* def = exists && rewards[position] ? rewards[position]->GetRewardDef() : nullptr;
        return def && def->GetPoolSize() > collected[position];
    };
    int position = player.HasClaimedAValorChest() ? SupplyRun::GetRandomRewardIndex_Valour(rewards, collected)
                                                  : std::min(kFirstValourPosition, m_numOf_Real_ValorRewardEntries - 1);
    if (!isOnOffer(position)) {
        position = 0;
        while (position < std::ssize(rewards) && !isOnOffer(position)) ++position;
        if (position == std::ssize(rewards)) return nullptr;
    }

    UISupplyRunReward& row = *m_uiRewardEntries[position];
    const bool isToken = position >= m_numOf_Real_ValorRewardEntries;
    if (!isToken) {
        int& count = player.GetValourChestsCollectCounts()[position];
        if (++count >= rewards[position]->GetRewardDef()->GetPoolSize()) {
            player.GetValourChestsFullyCollected()[position] = true;
            row.Object().SetActive(false);
        }
    }
    rewards[position]->Award(ItemCrateType::ValourChest);
    player.SetHasClaimedAValorChest(true);
    TutorialCallOut::CloseCurrent();
    GameData::GetInstance().RequestSaveGame();

    // The one that was awarded waits for its chest: the next needs an instance of its own.
    const RewardPtr next =
        isToken ? CollectableTokenReward()
                : SupplyRun::GetReward(position, season.GetValourMedalSeed(), SingleCrateScreen::ValourCrates);
    row.Setup(UISupplyRunReward::Mode::ShowCount, next);
    return next;
}

void UIScreen_SupplyRun::SupplyRunAnalytics(const RewardList& rewards, ECurrencyType currency, SingleCrateScreen mode,
                                            int position, int price, int amount) const {
    const auto record = [&](std::string_view name, std::string_view product, int spent,
                            const ZRDeltaDNAProducts& received) {
        Analytics::GetCastedInstance().RecordEvent_Transaction(
            AnalyticsHelper::CreatePurchaseTransaction(name, product, currency, spent, received), false);
    };
    if (mode == SingleCrateScreen::ValourCrates)
        return record("Valour Chest", fmt::format("Amount: {}", amount), price,
                      AnalyticsHelper::CreateIndexedProducts(rewards));

    const ZRDeltaDNAProducts received = AnalyticsHelper::CreateProducts(rewards, nullptr);
    const std::string tier = fmt::format("Reward Tier: {}", position);
    if (SupplyRun::IsFreeSalvageAvailable())
        record("Salvage Team (FREE)", tier, 0, received);
    else if (m_adReceivedReward)
        record("Supersonic Ad", "supersonic_free_ore", 0, received);
    else
        record("Salvage Team", tier, price, received);
}

// The team's way to the crates

void UIScreen_SupplyRun::ScanForSalvage() {
    using namespace supply_run_screen;
    Visits().s_runningSequence = true;
    UICurrencyBar::EnableButtons(false);
    m_advertButton->Object().SetActive(false);
    m_freeButton->Object().SetActive(true);
    m_backButton->SetInteractable(false);
    m_rewardsPanel->Object().SetActive(false);
    m_tokenCounter->SetActive(false);  // or keys would find it alone, and open its dialog over the crates
    m_costLabel->SetText(GameText::Format(kBuyText, ""));
    if (GetCurrentMode() == SingleCrateScreen::ValourCrates) return BringValourChest();

    m_buyButton->SetInteractable(false);
    m_freeButton->SetInteractable(false);
    SupplyRun* map = Map();
    if (!map || !map->GetScaner()) return OpenCrates();
    map->StartScanning();
    m_audioSrc = ZRAudio::Play("FrontEnd_SalvageScan", Object().Position(), 1, true, &Object(), true);
    m_scanning = true;
}

void UIScreen_SupplyRun::BringValourChest() {
    for (UINavButton* button : m_valourButtons) button->SetInteractable(false);
    for (TextLabel* label : m_valourLabels) label->SetText(GameText::Get("STRIAP_PURCHASING"));

    Animator* carrier = supply_run_screen::Carrier();
    auto* finished = carrier ? carrier->Object().Get<ZRAnimationFinishedEvent>() : nullptr;
    if (!finished) return OnValourCrateBringingAnimDone();
    const auto done = [](int) {
        if (UIScreen_SupplyRun* screen = GetInstance()) screen->OnValourCrateBringingAnimDone();
    };
    finished->SetFinishedCallback(done, true);
    carrier->SetTrigger("BringChest");
}

void UIScreen_SupplyRun::StepSequence() {
    SupplyRun* map = supply_run_screen::Map();
    if (m_scanning && map && map->GetScaner()->IsFinishedScanning()) {
        map->GetScaner()->Object().SetActive(false);
        ShowDropsite();
        StartRoutine(LaunchSalvageTeam(m_activeDropsite));
        m_scanning = false;
    }
    if (GetCurrentMode() != SingleCrateScreen::ValourCrates || !ZRMouse::GetButtonDown(0)) return;
    if (Animator* carrier = supply_run_screen::Carrier())
        if (auto* finished = carrier->Object().Get<ZRAnimationFinishedEvent>()) finished->SetFinishedCallback({}, true);
    OnValourCrateBringingAnimDone();
}

void UIScreen_SupplyRun::ShowDropsite() {
    SupplyRun& map = *supply_run_screen::Map();
    map.Object().SetActive(true);
    map.HideDropsites();
    if (map.GetDropsites().empty()) return;
    m_activeDropsite = map.GetDropsites()[SharedRandom::Range(0, static_cast<int>(map.GetDropsites().size()))];
    if (!m_activeDropsite) return;
    m_activeDropsite->SetActive(true);

    const auto* site = m_activeDropsite->Get<SupplyRunDropsite>();
    const auto& markers = m_map->GetLocators();
    for (size_t i = 0; site && i < markers.size(); ++i) {
        if (markers[i]->GetID() != site->GetID()) continue;
        markers[i]->Object().SetActive(true);
        markers[i]->GetTitleText()->SetText(GameText::Get(fmt::format("STR_SUPPLY_RUN_DROPSITE{}", i + 1)));
        break;
    }
}

Routine UIScreen_SupplyRun::LaunchSalvageTeam(Ref<SceneObject> dropsite) {
    if (m_audioSrc) ZRAudio::StopLoopingSound(m_audioSrc);
    m_audioSrc = nullptr;
    const SceneObject* pod = dropsite ? dropsite->FindChild("Launch_POD/DA_Droppod_Decorative") : nullptr;
    const Vec3 place = pod ? pod->Position() : Object().Position();
    for (const std::string_view sound : {"FrontEnd_SalvageDrop", "FrontEnd_SalvageWhoosh"})
        ZRAudio::Play(sound, place, 1, false, nullptr, true);
    co_await Wait::Seconds(supply_run_screen::kPodFlight);
    OpenCrates();
}

void UIScreen_SupplyRun::OnValourCrateBringingAnimDone() {
    ShowPurchaseLabels();
    OpenCrates();
}

void UIScreen_SupplyRun::OpenCrates() {
    if (UIScreen_OpenSalvage::EnterSalvageScreen({}, nullptr, ZRUIScreenManager::SALVAGE_RUN_SCREEN_ID)) return;
    if (Animator* carrier = supply_run_screen::Carrier()) carrier->SetTrigger("Reset");
    Visits().s_runningSequence = false;
    SetUp();
}
