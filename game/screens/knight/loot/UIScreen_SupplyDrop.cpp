#include "game/screens/knight/loot/UIScreen_SupplyDrop.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/assets/Assets.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Sprite.h"
#include "engine/data/Fields.h"
#include "engine/render/Screen.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/GameDataSimpleCollectionsManager.h"
#include "game/gamedata/rewards/FreeSupplyDropManager.h"
#include "game/gamedata/rewards/SupplyDrop.h"
#include "game/gamedata/rewards/SupplyDropsData.h"
#include "game/items/InventoryItem.h"
#include "game/presentation/input/GestureKit.h"
#include "game/presentation/input/GestureRecognizers.h"
#include "game/screens/knight/loot/UIScreen_OpenSalvage.h"
#include "game/services/analytics/Analytics.h"
#include "game/shell/FrontEnd.h"
#include "game/shell/widgets/UICurrencyBar.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/screens/UINavButton.h"
#include "game/ui/screens/UINavButtonBadges.h"
#include "game/ui/screens/ZRUIScreenManager.h"
#include "game/ui/widgets/IndexBasedWidgets.h"

namespace supply_drop_screen {

constexpr float kDesignHeight = 1080;
constexpr float kShortestSwipe = 100;  // at that height
enum Pack { One, Three };
constexpr int kCratesInPack[] = {1, 3};
constexpr std::string_view kTokenChances[] = {"",
                                              "STR_SUPPLY_SCREEN_CHANCE_LOW",
                                              "STR_SUPPLY_SCREEN_CHANCE_MEDIUM",
                                              "STR_SUPPLY_SCREEN_CHANCE_HIGH",
                                              "STR_SUPPLY_SCREEN_CHANCE_GUARANTEED",
                                              "STR_SUPPLY_SCREEN_CHANCE_GUARANTEED"};  // by quality

GameDataPlayer& Player() { return GameData::GetInstance().GetPlayerData(); }

bool IsFreeDropReady(SupplyDropType type) {
    FreeSupplyDropManager* drops = FreeSupplyDropManager::Instance();
    return drops && type != SupplyDropType::Undefined && drops->GetNumFreeSupplyDropsForCollection(type) > 0;
}

// The one crate that a new player gets as a gift.
bool IsFirstCrate(const PremiumCrate* crate) {
    return crate && SupplyDrop::IsFirstPremiumCrateFree(*crate) && !SupplyDrop::IsFTUECompleted();
}

std::string PriceOf(const PremiumCrate& crate, Pack pack) {
    return pack < std::ssize(crate.PremiumPacks)
               ? GameText::GetCurrencyString(crate.CurrencyType, crate.PremiumPacks[pack].Cost)
               : "";
}

std::string TokenChanceOf(ItemQuality quality) {
    const auto index = static_cast<size_t>(quality);
    if (quality == ItemQuality::Common) return "???";
    return index < std::size(kTokenChances) ? GameText::Get(kTokenChances[index]) : "";
}

std::string ColourTagOf(ItemQuality quality) {
    return InventoryItem::GetStyledTextColor(InventoryItem::GetQualityColor(quality));
}

}  // namespace supply_drop_screen

void UIScreen_SupplyDrops::Describe(Fields<UIScreen_SupplyDrops>& f) { f.Base<UIFrontEndScreen>(); }

void UIScreen_SupplyDrop::Describe(Fields<UIScreen_SupplyDrop>& f) {
    f.Base<UIFrontEndScreen>();
    FIELD(m_title).Required();
    FIELD(m_subtitle).Required();
    FIELD(m_randomItemsLabel).Required();
    FIELD(m_tokenChanceLabel).Required();
    FIELD(m_buyOneButton).Required();
    FIELD(m_buyThreeButton).Required();
    FIELD(m_buyOneLabel).Required();
    FIELD(m_buyThreeLabel).Required();
    FIELD(m_crateImage).Required();
    FIELD(m_nextButton).Required();
    FIELD(m_previousButton).Required();
    FIELD(m_backButton).Required();
    FIELD(m_navDotTemplate).Required();
    FIELD(m_dotToggler).Required();
    FIELD(m_buttonBar).Required();
    FIELD(m_cratePanel).Required();
    FIELD(m_customisationIcons);
    FIELD(m_tokenAvailable).Required();
    FIELD(m_tokenUnavailable).Required();
    FIELD(m_swipeArea).Required();
    FIELD(m_nextFreeDrop).Required();
    FIELD(m_nextFreeDropTimer).Required();
    OPERATION(BuyPackX1);
    OPERATION(BuyPackX3);
    OPERATION(SelectNextCrate);
    OPERATION(SelectPreviousCrate);
}

// Coming and going

void UIScreen_SupplyDrop::BeginEnter() {
    const FrontEnd* frontEnd = FrontEnd::GetInstance();
    m_supplyDrop = frontEnd ? frontEnd->GetSupplyDrops() : nullptr;
    if (m_supplyDrop) {
        m_supplyDrop->Object().SetActive(true);
        m_supplyDrop->CloseAndForgetFocus();  // while the crates that were in it still cover the bay
    }
    UIFrontEndScreen::BeginEnter();
}

void UIScreen_SupplyDrop::Enter() {
    UIFrontEndScreen::Enter();
    UIActions::StoreScreenPriorToShop();
    SetUpSwipes();
    if (m_supplyDrop) m_refused = m_supplyDrop->OnSalvageRefused().Listen([this] { SetUp(); });
    SetUp();
}

void UIScreen_SupplyDrop::SetUp() {
    const bool hasToken =
        SupplyDrop::IsFTUECompleted() &&
        GameData::GetInstance().GetSimpleCollectionsData().HasCollectables(SimpleCampaignType::OstrevanKnight_S);
    m_tokenAvailable->SetActive(hasToken);
    m_tokenUnavailable->SetActive(!hasToken);

    if (m_supplyDrop) m_supplyDrop->OnEnter();
    const bool wasCollecting = m_collectingCrates;
    m_availableCrates = SupplyDrop::GetAvailableCrates();
    SetUpDots();
    if (m_availableCrates.empty() && SupplyDrop::IsCollectingCrates()) SupplyDrop::SetCratesToCollect(-1, 0);

    const int cratesLeft = SupplyDrop::GetCratesToCollect();
    m_collectingCrates = cratesLeft > 0;
    m_triggerCrateCollection = false;
    ShowOffer(cratesLeft == 0);
    if (cratesLeft > 0)
        AwardNextOfPack();
    else
        SelectCrate(wasCollecting ? m_selectedCrateIndex : FirstSelection());
    SetButtonInteractionStates(false);
    if (m_availableCrates.empty()) m_backButton->SetInteractable(true);
    UICurrencyBar::EnableButtons(false);
}

void UIScreen_SupplyDrop::Exit() {
    UICurrencyBar::EnableButtons(true);
    m_refused = {};
    if (m_swipes) GestureKit::Instance().RemoveGestureRecognizer(*m_swipes);
    m_swipes = nullptr;
    if (m_collectingCrates && UIScreen_OpenSalvage::IsNext()) return;
    m_availableCrates.clear();
    SetUpDots();
    if (m_supplyDrop) m_supplyDrop->Close();
}

void UIScreen_SupplyDrop::SetUpSwipes() {
    GestureKit& kit = GestureKit::Instance();
    kit.SetEnabled(true);  // the walker of the last mission may have switched it off
    kit.runtimeDistanceModifier = static_cast<float>(Screen::Height()) / supply_drop_screen::kDesignHeight;
    m_swipes = std::make_shared<ArbitrarySwipeGestureRecognizer>(supply_drop_screen::kShortestSwipe);
    m_swipes->gestureRecognizedEvent.Listen(*this,
                                            [this](ArbitrarySwipeGestureRecognizer& swipe) { SwipeAction(swipe); });
    kit.AddGestureRecognizer(m_swipes);
}

void UIScreen_SupplyDrop::SetUpDots() {
    for (SceneObject* dot : m_navigationDots)
        if (dot) dot->Destroy();
    m_navigationDots.clear();
    m_navDotTemplate->SetActive(false);
    std::vector<SceneObject*> toggles;
    if (m_availableCrates.size() > 1) {
        for (size_t i = 0; i < m_availableCrates.size(); ++i) {
            SceneObject& dot = m_navDotTemplate->Copy({.parent = m_navDotTemplate->Parent()});
            dot.SetName(fmt::format("Nav-Dot-{}", i));
            dot.SetActive(true);
            if (Image* image = dot.Get<Image>())
                image->SetColor(InventoryItem::GetQualityColor(m_availableCrates[i]->ItemQuality));
            m_navigationDots.emplace_back(&dot);
            toggles.push_back(&dot);
        }
    }
    m_dotToggler->SetTogglesManually(toggles);
}

void UIScreen_SupplyDrop::AwardNextOfPack() {
    const int last = static_cast<int>(m_availableCrates.size()) - 1;
    const int position = SupplyDrop::GetPurchasedPremiumCrateID();
    SelectCrate(position < 0 ? last : std::min(position, last));  // the last, when it is no longer for sale
    m_selectedPackIndex = supply_drop_screen::Three;
    m_triggerCrateCollection = true;
    SupplyDrop::AwardRewards(*SelectedCrate(), m_selectedPackIndex, false);
    GameData::GetInstance().RequestSaveGame();
    SupplyDrop::ReduceCratesToCollect(m_selectedCrateIndex, 1);
}

void UIScreen_SupplyDrop::ShowOffer(bool shown) {
    for (SceneObject* dot : m_navigationDots) SceneUtil::SetActive(dot, shown);
    m_cratePanel->SetActive(shown && !m_availableCrates.empty());
    m_buttonBar->SetActive(shown && !m_availableCrates.empty());
}

// The carousel

ItemQuality UIScreen_SupplyDrop::SupplyDropTypeToItemQuality(SupplyDropType type) {
    return type == SupplyDropType::Undefined ? ItemQuality::Count : static_cast<ItemQuality>(type);
}

SupplyDropType UIScreen_SupplyDrop::FreeDropOf(ItemQuality quality) {
    for (const SupplyDropType type : {SupplyDropType::Uncommon, SupplyDropType::Rare, SupplyDropType::Epic})
        if (SupplyDropTypeToItemQuality(type) == quality) return type;
    return SupplyDropType::Undefined;
}

int UIScreen_SupplyDrop::GetIndexForTypeOfCrate(SupplyDropType type) const {
    const auto found =
        std::ranges::find(m_availableCrates, SupplyDropTypeToItemQuality(type), &PremiumCrate::ItemQuality);
    return found == m_availableCrates.end() ? 0 : static_cast<int>(found - m_availableCrates.begin());
}

int UIScreen_SupplyDrop::FirstSelection() const {
    // The gift is lost with the first crate that is bought.
    const auto gift = std::ranges::find_if(m_availableCrates, supply_drop_screen::IsFirstCrate);
    if (gift != m_availableCrates.end()) return static_cast<int>(gift - m_availableCrates.begin());
    for (const SupplyDropType type : {SupplyDropType::Epic, SupplyDropType::Rare, SupplyDropType::Uncommon})
        if (supply_drop_screen::IsFreeDropReady(type)) return GetIndexForTypeOfCrate(type);
    return static_cast<int>(m_availableCrates.size()) - 1;
}

const PremiumCrate* UIScreen_SupplyDrop::SelectedCrate() const {
    const bool exists = m_selectedCrateIndex >= 0 && m_selectedCrateIndex < std::ssize(m_availableCrates);
    return exists ? m_availableCrates[m_selectedCrateIndex] : nullptr;
}

void UIScreen_SupplyDrop::SelectCrate(int position) {
    m_selectedCrateIndex = std::clamp(position, 0, std::max(0, static_cast<int>(m_availableCrates.size()) - 1));
    const PremiumCrate* crate = SelectedCrate();
    if (!crate) return;
    const auto bay = static_cast<SupplyDrop::ECrate>(crate->ID);
    if (m_supplyDrop && bay >= SupplyDrop::ECrate::Green && bay <= SupplyDrop::ECrate::Red)
        m_supplyDrop->SelectCrate(bay);
    ConfigureUIElements();
    DescribeCrate(*crate);
    m_dotToggler->TriggerRefresh(m_selectedCrateIndex);
}

void UIScreen_SupplyDrop::DescribeCrate(const PremiumCrate& crate) {
    using namespace supply_drop_screen;
    const std::string colour = ColourTagOf(crate.ItemQuality);
    const int gearScore = InventoryItem::CalcGearScore(Player().GetCurrentLevel(), crate.ItemQuality);
    m_title->SetText(SupplyDrop::GetCrateTitle(crate.ItemQuality));
    m_subtitle->SetText(fmt::format("{}\n{}", SupplyDrop::GetDescription(crate.ItemQuality),
                                    GameText::Format("STR_SUPPLY_DROP_MIN_GEARSCORE", colour, gearScore)));
    m_randomItemsLabel->SetText(GameText::Format("STR_SUPPLY_DROP_RANDOM_ITEMS", crate.NumberRewards - 1));
    m_tokenChanceLabel->SetText(colour + TokenChanceOf(crate.ItemQuality) + "<#ffffff>");
    m_crateImage->SetSprite(Assets::Load<Sprite>(crate.ImageReference));
}

void UIScreen_SupplyDrop::ConfigureUIElements() {
    using namespace supply_drop_screen;
    const PremiumCrate* crate = SelectedCrate();
    if (!crate) return;
    const SupplyDropType freeDrop = FreeDropOf(crate->ItemQuality);
    m_crateCost = IsFirstCrate(crate)         ? CrateCost::FirstFreeSupplyDrop
                  : IsFreeDropReady(freeDrop) ? CrateCost::TimedFreeSupplyDrop
                                              : CrateCost::MustBuyWithGold;
    m_buyThreeLabel->SetText(GameText::Format("STR_SUPPLY_DROP_X3", PriceOf(*crate, Three)));
    const bool paid = m_crateCost == CrateCost::MustBuyWithGold;
    const PremiumCrate* gift = paid ? nullptr : SupplyDrop::GetFreePremiumCrate(*crate);  // has its own contents
    SceneUtil::SetActive(m_customisationIcons, SupplyDrop::IsCosmeticsRewardsAvailable(gift ? *gift : *crate));
    m_buyOneButton->SetHighlighted(!paid);
    m_buyOneLabel->SetText(paid ? GameText::Format("STR_SUPPLY_DROP_X1", PriceOf(*crate, One))
                                : GameText::Get("STR_SUPPLY_DROP_FREE"));

    FreeSupplyDropManager* drops = FreeSupplyDropManager::Instance();
    const bool awaitsFreeDrop = paid && freeDrop != SupplyDropType::Undefined && drops &&
                                drops->HasValidSupplyDropTimerDuration() && SupplyDrop::IsFTUECompleted();
    m_nextFreeDrop->SetActive(awaitsFreeDrop);
    if (awaitsFreeDrop)
        m_nextFreeDropTimer->SetState(true, drops->TimeRemainingUntilNextFreeClaimable(freeDrop), false, false);
}

void UIScreen_SupplyDrop::SetButtonInteractionStates(bool enabled) {
    const PremiumCrate* crate = SelectedCrate();
    const bool choosing = enabled && !supply_drop_screen::IsFirstCrate(crate);
    const int last = static_cast<int>(m_availableCrates.size()) - 1;
    if (m_swipes) m_swipes->enabled = choosing;
    m_buyThreeButton->SetInteractable(choosing && crate);
    m_backButton->SetInteractable(choosing);
    m_buyOneButton->SetInteractable(enabled && crate);
    m_previousButton->SetInteractable(choosing && m_selectedCrateIndex > 0);
    m_nextButton->SetInteractable(choosing && m_selectedCrateIndex < last);
    if (enabled) return ConfigureUIElements();
    m_buyOneLabel->SetText(GameText::Format("STR_SUPPLY_DROP_X1", ""));
    m_buyThreeLabel->SetText(GameText::Format("STR_SUPPLY_DROP_X3", ""));
    m_nextFreeDrop->SetActive(false);
}

void UIScreen_SupplyDrop::StepTo(int position) {
    if (position >= 0 && position < std::ssize(m_availableCrates)) SelectCrate(position);
    SetButtonInteractionStates(false);
}

void UIScreen_SupplyDrop::SwipeAction(const ArbitrarySwipeGestureRecognizer& swipe) {
    // A dialog holds back taps, but not gestures.
    if (m_collectingCrates || ZRUIDialogManager::IsDialogActiveOrQueued() || !SupplyDrop::IsSupplyDropAvailable())
        return;
    if (swipe.closestUDLRDirection == SwipeDirection::Right) SelectPreviousCrate();
    if (swipe.closestUDLRDirection == SwipeDirection::Left) SelectNextCrate();
}

void UIScreen_SupplyDrop::Process(float fTimeStep) {
    UIFrontEndScreen::Process(fTimeStep);
    if (m_swipes) m_swipes->boundaryFrame = m_swipeArea->ScreenRect();  // the window may change its size
    if (GetState() != ZRUIScreenState::Active || !SelectedCrate()) return;
    if (m_supplyDrop && m_supplyDrop->GetCurrentCrateState() != SupplyDropCrate::EState::Opened) return;
    if (!m_triggerCrateCollection) return SetButtonInteractionStates(true);
    if (ZRUIDialogManager::IsDialogActiveOrQueued()) return;
    m_triggerCrateCollection = false;
    CollectCrate();
}

// Buying

void UIScreen_SupplyDrop::BuyPackX1() {
    const PremiumCrate* crate = SelectedCrate();
    if (!crate || m_triggerCrateCollection || ZRUIDialogManager::IsDialogActiveOrQueued()) return;
    switch (m_crateCost) {
    case CrateCost::MustBuyWithGold: return Buy(supply_drop_screen::One);
    case CrateCost::FirstFreeSupplyDrop: break;
    case CrateCost::TimedFreeSupplyDrop: {
        const SupplyDropType type = FreeDropOf(crate->ItemQuality);
        if (FreeSupplyDropManager::Instance()->ClaimFreeSupplyDrop(type) != 0) return;
        Analytics::GetCastedInstance().RecordEvent_FreeSupplyDropAwarded(EnumName(type));
        break;
    }
    }
    m_selectedPackIndex = supply_drop_screen::One;
    PurchaseSuccessful(Price::None);
}

void UIScreen_SupplyDrop::BuyPackX3() {
    if (!SelectedCrate() || m_triggerCrateCollection || ZRUIDialogManager::IsDialogActiveOrQueued()) return;
    Buy(supply_drop_screen::Three);
}

void UIScreen_SupplyDrop::Buy(int packIndex) {
    const PremiumCrate& crate = *SelectedCrate();
    if (packIndex >= std::ssize(crate.PremiumPacks)) return;
    m_selectedPackIndex = packIndex;
    const auto paid = [screen = Ref<UIScreen_SupplyDrop>(this)] {
        if (screen) screen->PurchaseSuccessful(Price::Paid);
    };
    UIActions::SpendCurrency(GameText::Get("STR_SUPPLY_DROP"), false, crate.CurrencyType,
                             crate.PremiumPacks[packIndex].Cost, paid);
}

void UIScreen_SupplyDrop::PurchaseSuccessful(Price price) {
    const PremiumCrate* crate = SelectedCrate();
    if (!crate) return;
    SupplyDrop::SetCratesToCollect(m_selectedCrateIndex, supply_drop_screen::kCratesInPack[m_selectedPackIndex]);
    SupplyDrop::AwardRewards(*crate, m_selectedPackIndex, price == Price::None);
    m_triggerCrateCollection = true;
    if (!SupplyDrop::IsFTUECompleted()) supply_drop_screen::Player().SetPurchasedFirstPremiumCrate();
    m_crateCost = CrateCost::MustBuyWithGold;
    GameData::GetInstance().RequestSaveGame();
    SupplyDrop::ReduceCratesToCollect(m_selectedCrateIndex, 1);  // last, since it saves
}

void UIScreen_SupplyDrop::CollectCrate() {
    SetButtonInteractionStates(false);
    ShowOffer(false);
    m_collectingCrates = true;
    if (m_supplyDrop) m_supplyDrop->CollectCrate();
}
