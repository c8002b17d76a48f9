#pragma once

#include <array>
#include <optional>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"
#include "game/items/Forward.h"
#include "game/items/crafting/CraftingRecipe.h"
#include "game/items/crafting/GameDataCrafting.h"

class CraftingSlot;
class CraftingTemplate;
class Crafting_CompletedItem;
class Crafting_Facilities;
class Crafting_ForgeAnimator;
class Graphic;
class Image;
class TextLabel;
class UINavButton;
class UIScreen_Crafting;

// One pipeline of the forge through its life: choosing what to make, filling the crucibles, waiting or paying, and
// collecting the new item.
class Crafting_UnlockedPipeline final : public Component {
public:
    enum class CraftingPurchaseType { CraftImmediately, CraftWait, CraftSkip };

    static void Describe(Fields<Crafting_UnlockedPipeline>& f);

    void Refresh();
    void ClearCraftingCostIsHighFlag() { m_craftingCostIsHighDialogDone = false; }  // the advice may be given again
    void CheckCraftingCostIsHigh();

    void BeginCrafting(bool immediate);  // for gold, or with a wait for ore
    void SkipSelectedCrafting();
    void SkipCrafting(int pipelineIndex);
    void CollectItem(bool equip);

    // Ingredients. They go into the first crucibles that are free.
    void AutoFillSlots();
    bool PutItemInNextAvailableCraftingSlot(ItemPtr item);  // false when none is free
    ItemList GetItemsInCraftingSlots() const;
    void InitSlots();

    // What to make.
    void SetInitiateTemplateSelectorCounter(int counter) { m_initiateTemplateSelectorCounter = counter; }
    void ClearTemplate();

    void OnCreated() override;
    void OnFrame(float dt) override;
    void OnDisabled() override;

private:
    enum class Stage { ChoosingTemplate, Preparing, InProgress, Completed };

    // What a price is asked for. Noted at that moment: the forge may be redrawn, and another pipeline chosen, before it
    // is paid.
    struct Purchase {
        CraftingPurchaseType m_craftingPurchase = CraftingPurchaseType::CraftWait;
        int m_purchasePipeline = -1;
        CraftingRecipe::Parameters parameters = {};  // of a new craft, as are the next
        ItemList ingredients = {};
        ItemPtr item = nullptr;  // that is hurried
        int price = 0;
    };

    void ShowStage(Stage stage);
    void ShowPreparation(ItemSubType subType);
    void ShowPreview(ItemSubType subType, int targetGearScore);
    void ShowTooFewIngredients(int targetGearScore);
    void ShowProgress(const InventoryItem& item);
    void ShowCompleted(const ItemPtr& item);
    void RefreshSlots(bool pipelineInProgress);
    void ShowPromise(const CraftingRecipe::Parameters* parameters);  // none: it is not known
    void UpdatePipelineTimer();
    void EndGuidanceBeforeCompletion() const;

    void BuildTemplateSelector();
    void RefreshTemplateSelector();
    CraftingTemplate* RefreshTemplatesAndFind(ItemSubType subType);
    void MarkLowestGearScore(CraftingTemplate* button);

    void Ask(const Purchase& purchase, std::string_view questionID);  // none: it is paid at once
    void PurchaseSuccessful(const Purchase& purchase);
    bool StartCraft(const Purchase& purchase);  // false, at no price, when it can no longer be done
    void FinishCraft(const Purchase& purchase);

    // Choosing what to make.
    Ref<SceneObject> m_templatesPanel;                 // with a scroll area, its focus and maybe its arrows
    Ref<SceneObject> m_templatesPanelLowestGearScore;  // marks the kind of the knight's weakest item
    Ref<SceneObject> m_templatesButtonTemplate;
    Ref<SceneObject> m_templatesList;
    std::vector<ItemSubType> m_templateSortOrder;  // kinds that are missing here come first
    int m_initiateTemplateSelectorCounter = 1;     // how often the row is still to be built anew

    Ref<SceneObject> m_slotsParent;
    Ref<TextLabel> m_pipelineHeadingText, m_pipelineSubHeadingText;
    Ref<SceneObject> m_commonElements, m_PreCraftingPanel, m_InProgressPanel, m_completedPanel;
    Ref<SceneObject> m_pipesRoot, m_castRoot;

    Ref<UINavButton> m_autoFillSlotButton;
    Ref<UINavButton> m_hardCurrencyButton, m_softCurrencyButton, m_skipCraftingCurrencyButton;
    Ref<TextLabel> m_hardCurrencyButtonText, m_softCurrencyButtonText, m_skipCraftingCurrencyButtonText;
    Ref<UINavButton> m_collectButton, m_collectAndEquipButton;

    // What the ingredients promise.
    Ref<SceneObject> m_qualityChance;
    std::array<Ref<Image>, 5> m_chanceBars;  // by quality, each in its frame
    Ref<SceneObject> m_mythicalBar;          // in place of the others: such an item is never a matter of luck
    Ref<SceneObject> m_pvpChanceRoot;
    Ref<Image> m_pvpItemChance;
    Ref<TextLabel> m_minGearScore;
    Ref<Crafting_Facilities> m_facilities;  // shown when the forge itself keeps the new item from a higher level
    float m_chanceBarWidth = 0;             // canvas units of a certainty; 0 takes the first bar's

    Ref<Image> m_targetItemIconBG, m_targetItemIcon;
    Ref<Crafting_CompletedItem> m_completedItemHolder;
    std::vector<Ref<Graphic>> m_completedGlows;  // in the new item's colour, which is seen before its name
    Ref<UIScreen_Crafting> m_parentScreen;
    Ref<Crafting_ForgeAnimator> m_animator;

    std::vector<Ref<CraftingSlot>> m_slots;
    std::optional<CraftingRecipe::Parameters> m_craftingParameters;  // of the last preview
    std::array<std::optional<CraftingRecipe::Parameters>, GameDataCrafting::NumPipelines> m_begunWith;  // by this panel
    bool m_craftingCostIsHighDialogDone = false;
    bool m_refresh = false;  // the whole screen, once the selected pipeline completes
    int m_shownSeconds = -1;
};
