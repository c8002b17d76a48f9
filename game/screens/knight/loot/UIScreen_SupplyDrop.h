#pragma once

#include <memory>
#include <vector>

#include "game/gamedata/rewards/FreeSupplyDropTimer.h"
#include "game/items/ItemEnums.h"
#include "game/shell/frontend/UIFrontEndScreen.h"

class ArbitrarySwipeGestureRecognizer;
class Image;
class SupplyDrop;
class TextLabel;
class UINavButton;
class UINavButtonTimer;
class UIRect;
class ZRUIIndexBasedSpriteToggler;
struct PremiumCrate;

// Sells supply crates, one at a time or three, in front of the hangar in which they stand. Some are free. The contents
// are the player's as soon as a crate is paid for; of a pack, the next crate follows when the last one has been opened.
class UIScreen_SupplyDrop final : public UIFrontEndScreen {
public:
    static void Describe(Fields<UIScreen_SupplyDrop>& f);

    void BuyPackX1();
    void BuyPackX3();
    void SelectNextCrate() { StepTo(m_selectedCrateIndex + 1); }
    void SelectPreviousCrate() { StepTo(m_selectedCrateIndex - 1); }
    void SwipeAction(const ArbitrarySwipeGestureRecognizer& swipe);
    int GetIndexForTypeOfCrate(SupplyDropType type) const;  // 0 when there is none

    void BeginEnter() override;
    void Enter() override;
    void Exit() override;
    void Process(float fTimeStep) override;

private:
    enum class CrateCost { MustBuyWithGold, FirstFreeSupplyDrop, TimedFreeSupplyDrop };
    enum class Price { None, Paid };

    void SetUp();
    void SetUpSwipes();
    void SetUpDots();
    void AwardNextOfPack();
    int FirstSelection() const;
    const PremiumCrate* SelectedCrate() const;
    void SelectCrate(int position);
    void DescribeCrate(const PremiumCrate& crate);
    void ConfigureUIElements();
    void SetButtonInteractionStates(bool enabled);
    void StepTo(int position);
    void ShowOffer(bool shown);

    void Buy(int packIndex);
    void PurchaseSuccessful(Price price);
    void CollectCrate();

    static ItemQuality SupplyDropTypeToItemQuality(SupplyDropType type);
    static SupplyDropType FreeDropOf(ItemQuality quality);

    Ref<TextLabel> m_title, m_subtitle, m_randomItemsLabel, m_tokenChanceLabel;
    Ref<UINavButton> m_buyOneButton, m_buyThreeButton;
    Ref<TextLabel> m_buyOneLabel, m_buyThreeLabel;
    Ref<Image> m_crateImage;
    Ref<UINavButton> m_nextButton, m_previousButton, m_backButton;
    Ref<SceneObject> m_navDotTemplate;
    Ref<ZRUIIndexBasedSpriteToggler> m_dotToggler;
    Ref<SceneObject> m_buttonBar, m_cratePanel;
    std::vector<Ref<SceneObject>> m_customisationIcons;  // one below each of the next two
    Ref<SceneObject> m_tokenAvailable, m_tokenUnavailable;
    Ref<UIRect> m_swipeArea;
    Ref<SceneObject> m_nextFreeDrop;
    Ref<UINavButtonTimer> m_nextFreeDropTimer;

    Ref<SupplyDrop> m_supplyDrop;
    std::vector<const PremiumCrate*> m_availableCrates;
    std::vector<Ref<SceneObject>> m_navigationDots;
    int m_selectedCrateIndex = 0;
    int m_selectedPackIndex = 0;  // of the purchase under way: one crate, or three
    CrateCost m_crateCost = CrateCost::MustBuyWithGold;
    bool m_triggerCrateCollection = false;  // a crate that is paid for waits to be opened
    bool m_collectingCrates = false;        // and until the last of its pack is
    std::shared_ptr<ArbitrarySwipeGestureRecognizer> m_swipes;
    Subscription m_refused;
};

// A page of the hangar without rules of its own.
class UIScreen_SupplyDrops final : public UIFrontEndScreen {
public:
    static void Describe(Fields<UIScreen_SupplyDrops>& f);
};
