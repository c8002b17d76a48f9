#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "game/items/Forward.h"

class CanvasGroup;
class Image;
class TextLabel;
class UINavButton;
class UIScreen_Crafting;
class UpgradingItemStats;
class ZRTweenFillImage;

// Makes the item that is chosen in the list stronger, for ore: the item before and after, the price, and the work.
class Crafting_UpgradesArea final : public Component {
public:
    enum class ScreenState { SelectAnItem, ReadyToUpgrade, WaitingToUpgrade, Upgrading, Upgraded };
    // Whether the player is here to get into a mission, or as he pleases.
    enum class UpgradeContext { UnblockingSlot, Freeform };

    static void Describe(Fields<Crafting_UpgradesArea>& f);

    void SelectItem(ItemPtr item);  // may be none
    void Refresh();
    bool SelectedItemCanBeUpgraded() const;

    void UpgradeItem();
    void ClearUpgradedItem();  // the player has seen what it has become

    void OnFrame(float dt) override;
    void OnDisabled() override;

private:
    // What a press of the button buys.
    struct Offer {
        int m_upgradeCost = 0;  // ore
        int m_numUpgradesProposed = 1;
        int requiredGearScore = 0;  // of the mission; 0 is not shown
        bool fallsShort = false;    // whatever is done to the item
    };

    Offer MakeOffer() const;
    void ShowTitle();
    void ShowStats();
    void ShowUpgradeButton();
    void PurchaseSuccessful(const ItemPtr& item, const Offer& offer);
    void BeginUpgrading();
    void FinishUpgrading();
    void TakeInput(bool on);

    Ref<SceneObject> m_upgradeRoot;
    Ref<UpgradingItemStats> m_leftItemStats, m_rightItemStats;
    Ref<TextLabel> m_selectAnItemText, m_noItemsForUpgradeText;
    Ref<TextLabel> m_itemName;
    Ref<Image> m_itemIconBG, m_itemIconFG;
    Ref<Image> m_itemOnFire;  // marks an item for matches
    Ref<SceneObject> m_itemTitleElements, m_arrows, m_preUpgradeElements, m_postUpgradeElements;
    Ref<UINavButton> m_upgradeButton, m_okButton;
    Ref<TextLabel> m_upgradeButtonText, m_doneButtonText;
    Ref<ZRTweenFillImage> m_upgradeButtonProgressBar;
    Ref<UIScreen_Crafting> m_parentScreen;
    Ref<CanvasGroup> m_inventoryCanvasGroup, m_buttonBarCanvasGroup;
    std::string m_upgradeStartSoundID, m_upgradeCompleteSoundID;

    ItemPtr m_selectedWargearItem;
    ScreenState m_state = ScreenState::SelectAnItem;
    UpgradeContext m_context = UpgradeContext::Freeform;
    Offer m_offer;
    bool m_useUpgradeAgainText = false;  // the item was upgraded since it was selected
    bool m_steered = false;              // by pad or keys, when the work began
};
