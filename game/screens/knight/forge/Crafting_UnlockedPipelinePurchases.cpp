// How the pipeline panel fills a pipeline, pays for a craft, and hands over what was made.

#include <fmt/format.h>

#include <algorithm>
#include <limits>

#include "engine/core/Log.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/hud/tutorials/WargearTutorialsChecker.h"
#include "game/items/Inventory.h"
#include "game/items/InventoryItem.h"
#include "game/items/ItemOrderings.h"
#include "game/items/crafting/GameDataCrafting.h"
#include "game/items/crafting/WargearAdvisor.h"
#include "game/liveops/guidance/ZRInterventionSystem.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/input/Haptics.h"
#include "game/screens/knight/forge/Crafting_UnlockedPipeline.h"
#include "game/screens/knight/forge/ForgeAccess.h"
#include "game/screens/knight/forge/UIScreen_Crafting.h"
#include "game/screens/knight/loot/UIScreen_OpenSalvage.h"
#include "game/services/analytics/Analytics.h"
#include "game/services/analytics/AnalyticsHelper.h"
#include "game/shell/dialogs/UIDialog_StoryPopup.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/screens/ZRUIScreenManager.h"

namespace forge_purchases {

constexpr std::string_view kArmourer = "Friendly_HD_armourer_Corwen_Stahlmark";

void LetArmourerSay(std::string_view textID) { UIDialog_StoryPopup::ThrowFakeStoryPopup(textID, kArmourer); }

struct Spares {
    ItemList candidates;
    bool lastOfKind = false;  // one was kept because there is no other of its kind
};

// What the knight can do without: of each kind, all spare items but the best. In the lesson, what the list shows.
Spares FindSpares() {
    const GameDataCrafting& pipelines = forge::Pipelines();
    Inventory& inventory = GameData::GetInstance().GetInventory();
    Spares spares;
    if (!WargearTutorialsChecker::IsCraftingTutorialComplete()) {
        spares.candidates = pipelines.LeaveOutSlotItems(inventory.GetWorstItems(GameDataCrafting::kFewestIngredients));
        return spares;
    }
    for (int i = 0; i < InventoryItem::NumItemSubTypes; ++i) {
        const ItemList items = pipelines.LeaveOutSlotItems(
            inventory.GetItemListBySubType(static_cast<ItemSubType>(i), /*includeEquipped*/ true, /*sort*/ false));
        if (items.size() == 1) spares.lastOfKind |= !items.front()->IsEquipped();
        if (items.size() < 2) continue;
        // Of equal ones the later is kept.
        const ItemPtr best = *std::ranges::max_element(items.rbegin(), items.rend(), {},
                                                       [](const ItemPtr& item) { return item->CalcGearScore(); });
        for (const ItemPtr& item : items)
            if (item != best && !item->IsEquipped()) spares.candidates.push_back(item);
    }
    return spares;
}

void RecordTransaction(std::string_view identifier, std::string_view transactorID, const ItemPtr& item,
                       ECurrencyType currency, int amount, const ItemList& spentItems = {}) {
    if (!item) return;
    ZRDeltaDNAProducts spent = AnalyticsHelper::CreateProducts(spentItems);
    spent.AddVirtualCurrency(AnalyticsHelper::CreateVirtualCurrency(currency, amount));
    Analytics::GetCastedInstance().RecordEvent_Transaction(
        AnalyticsHelper::CreatePurchaseTransaction(
            fmt::format("Forging [{}] [{}]", EnumName(item->GetSubType()), identifier), EnumName(item->GetQuality()),
            transactorID, spent, AnalyticsHelper::CreateProducts(ItemList{item})),
        /*isStorePurchase*/ false);
}

// Then the gold is asked for, and no pack of ore is offered.
bool OnlyGoldSuffices(const CraftingRecipe::Parameters& price) {
    const GameDataPlayer& player = GameData::GetInstance().GetPlayerData();
    return player.GetCurrency(ECurrencyType::Soft) < price.m_softCost &&
           player.GetCurrency(ECurrencyType::Hard) >= price.m_hardCost;
}

// It may have ended by itself while the player was asked for the price, and another may have begun.
bool IsStillForged(int pipeline, const ItemPtr& item) {
    return forge::Pipelines().GetPipelineIsInProgress(pipeline) && forge::Pipelines().GetPipelineItem(pipeline) == item;
}

void GiveSuccessHaptic() {
    if (Haptics* haptics = Haptics::Instance()) haptics->TriggerNotification(Haptics::NotificationTypes::Success);
}

}  // namespace forge_purchases

void Crafting_UnlockedPipeline::AutoFillSlots() {
    GameDataCrafting& pipelines = forge::Pipelines();
    const int pipeline = pipelines.GetCurrentlySelectedPipelineIndex();
    if (pipeline < 0) return;

    auto [candidates, lastOfKind] = forge_purchases::FindSpares();
    const int filled = pipelines.GetNumFilledCraftingSlots(pipeline);
    if (candidates.empty() || (candidates.size() == 1 && filled == 0)) {
        const bool needsMore = filled < GameDataCrafting::kFewestIngredients;
        return forge_purchases::LetArmourerSay(lastOfKind  ? "STRDLG_USING_LAST_OF_SUBTYPE_FOR_CRAFTING"
                                               : needsMore ? "STRDLG_NOT_ENOUGH_ITEMS_AVAILABLE_FOR_CRAFTING"
                                                           : "STRDLG_NO_MORE_ITEMS_AVAILABLE_FOR_CRAFTING");
    }

    const WargearAdvisor& advisor = forge::Advisor();
    const int target = advisor.GetNumRequirementsRemaining() > 0
                           ? advisor.GetTargetGearScore(pipelines.GetTargetSubType(pipeline))
                           : std::numeric_limits<int>::max();
    SortItems(candidates, TargetGearScoreOrderComparer{target});
    for (const ItemPtr& item : candidates)
        if (!PutItemInNextAvailableCraftingSlot(item)) break;
    m_parentScreen->RefreshAll();
    CheckCraftingCostIsHigh();
}

void Crafting_UnlockedPipeline::CheckCraftingCostIsHigh() {
    const GameDataCrafting& pipelines = forge::Pipelines();
    const int pipeline = pipelines.GetCurrentlySelectedPipelineIndex();
    if (pipeline < 0 || m_craftingCostIsHighDialogDone || !m_craftingParameters) return;
    if (pipelines.GetNumFilledCraftingSlots(pipeline) < GameDataCrafting::kFewestIngredients) return;

    const int band = m_craftingParameters->m_costRampBand;
    if (band > CoreValues::Get().CrBase.CBT) {
        Log::Info(fmt::format("Cost ramp band: {}", band));
        forge_purchases::LetArmourerSay("STRDLG_HIGH_COST_CRAFTING");
    }
    m_craftingCostIsHighDialogDone = true;
    forge::Advisor().SetCraftingCostHighAdvised();
}

void Crafting_UnlockedPipeline::BeginCrafting(bool immediate) {
    GameDataCrafting& pipelines = forge::Pipelines();
    const GameDataCraftingPipeline* pipeline = pipelines.GetCurrentlySelectedPipeline();
    if (!pipeline || !pipeline->IsIdle()) return;
    if (pipelines.GiveUpLostIngredients()) return m_parentScreen->RefreshAll();  // at another price, or none

    std::string_view question = immediate ? "STR_CRAFT_IMMEDIATELY" : "";
    // The first lesson ends with an item in the fire, and would ask for another if this one were done at once.
    if (!immediate && WargearTutorialsChecker::IsCraftingTutorialComplete() && m_craftingParameters &&
        forge_purchases::OnlyGoldSuffices(*m_craftingParameters)) {
        immediate = true;
        question = "STR_CRAFT_WITHOUT_ORE";
    }
    Purchase purchase{
        .m_craftingPurchase = immediate ? CraftingPurchaseType::CraftImmediately : CraftingPurchaseType::CraftWait,
        .m_purchasePipeline = pipelines.GetCurrentlySelectedPipelineIndex(),
        .ingredients = GetItemsInCraftingSlots()};
    if (std::ssize(purchase.ingredients) < GameDataCrafting::kFewestIngredients || !m_craftingParameters) return;
    purchase.parameters = *m_craftingParameters;
    purchase.price = immediate ? purchase.parameters.m_hardCost : purchase.parameters.m_softCost;
    Ask(purchase, question);
    if (WargearTutorialsChecker::IsCraftingTutorialActive()) ZRInterventionSystem::Refresh();
}

void Crafting_UnlockedPipeline::SkipSelectedCrafting() {
    SkipCrafting(forge::Pipelines().GetCurrentlySelectedPipelineIndex());
}

void Crafting_UnlockedPipeline::SkipCrafting(int pipelineIndex) {
    const GameDataCrafting& pipelines = forge::Pipelines();
    if (pipelineIndex < 0 || !pipelines.GetPipelineIsInProgress(pipelineIndex)) return;
    const Purchase purchase{.m_craftingPurchase = CraftingPurchaseType::CraftSkip,
                            .m_purchasePipeline = pipelineIndex,
                            .item = pipelines.GetPipelineItem(pipelineIndex),
                            .price = pipelines.GetHurryCost(pipelineIndex)};
    if (purchase.price <= 0)
        PurchaseSuccessful(purchase);
    else
        Ask(purchase, "STR_ADVISOR_HURRY_PIPELINE");
}

// The price is taken only with what it buys, in PurchaseSuccessful: the forge may fail to make anything.
void Crafting_UnlockedPipeline::Ask(const Purchase& purchase, std::string_view questionID) {
    const bool inOre = purchase.m_craftingPurchase == CraftingPurchaseType::CraftWait;
    const std::string question = questionID.empty() ? "" : GameText::Get(questionID);
    UIActions::SpendCurrency(questionID.empty() ? std::nullopt : std::optional<std::string_view>(question), false,
                             inOre ? 0 : purchase.price, inOre ? purchase.price : 0, 0,
                             [self = Ref(this), purchase] {
                                 if (self) self->PurchaseSuccessful(purchase);
                             },
                             {.dontDeductCurrency = true, .isStillNeeded = [purchase] {
                                  return purchase.m_craftingPurchase != CraftingPurchaseType::CraftSkip ||
                                         forge_purchases::IsStillForged(purchase.m_purchasePipeline, purchase.item);
                              }});
}

void Crafting_UnlockedPipeline::PurchaseSuccessful(const Purchase& purchase) {
    const bool hurries = purchase.m_craftingPurchase == CraftingPurchaseType::CraftSkip;
    if (hurries) FinishCraft(purchase);
    const bool done = hurries || StartCraft(purchase);
    if (done) forge::Advisor().ChangeCurrentRequirement(ItemSlot::None, /*evaluateActions*/ false);
    // What was bought outright completes in the next frame, which redraws the screen.
    m_refresh = done && purchase.m_craftingPurchase == CraftingPurchaseType::CraftImmediately;
    if (!m_refresh) m_parentScreen->RefreshAll();
}

void Crafting_UnlockedPipeline::FinishCraft(const Purchase& purchase) {
    GameDataCrafting& pipelines = forge::Pipelines();
    const int pipeline = purchase.m_purchasePipeline;
    GameData::GetInstance().GetPlayerData().SubtractCurrency(purchase.price, ECurrencyType::Hard);
    pipelines.EndPipelineNow(pipeline);
    pipelines.SetCurrentlySelectedPipeline(pipeline);
    forge_purchases::RecordTransaction("Hurry", pipelines.GetPipeline(pipeline).GetAnalyticsInstanceID(), purchase.item,
                                       ECurrencyType::Hard, purchase.price);
    forge_purchases::GiveSuccessHaptic();
}

bool Crafting_UnlockedPipeline::StartCraft(const Purchase& purchase) {
    GameData& data = GameData::GetInstance();
    GameDataCrafting& pipelines = forge::Pipelines();
    pipelines.SetCurrentlySelectedPipeline(purchase.m_purchasePipeline);  // on which a lucky craft is noted
    pipelines.GiveUpLostIngredients();
    if (!pipelines.GetPipeline(purchase.m_purchasePipeline).IsIdle() ||
        GetItemsInCraftingSlots() != purchase.ingredients)
        return false;
    const ItemPtr item = CraftingRecipe::CreateItem(purchase.parameters);
    if (!item) return false;

    const bool waits = purchase.m_craftingPurchase == CraftingPurchaseType::CraftWait;
    const ECurrencyType currency = waits ? ECurrencyType::Soft : ECurrencyType::Hard;
    data.GetPlayerData().SubtractCurrency(purchase.price, currency);
    for (const ItemPtr& ingredient : purchase.ingredients) data.GetInventory().RemoveItem(ingredient);
    pipelines.StartPipeline(purchase.m_purchasePipeline, item, purchase.parameters.m_hardCost,
                            waits ? purchase.parameters.m_timeInSeconds : 0);

    m_begunWith[purchase.m_purchasePipeline] = purchase.parameters;

    ZRAudio::Play2D("FrontEnd_Crafting");
    const std::string analyticsID =
        waits ? pipelines.GetPipeline(purchase.m_purchasePipeline).GetAnalyticsInstanceID() : "";
    forge_purchases::RecordTransaction(waits ? "Wait" : "Immediate", analyticsID, item, currency, purchase.price,
                                       purchase.ingredients);
    if (!waits) forge_purchases::GiveSuccessHaptic();
    return true;
}

void Crafting_UnlockedPipeline::CollectItem(bool equip) {
    GameDataCrafting& pipelines = forge::Pipelines();
    const GameDataCraftingPipeline* pipeline = pipelines.GetCurrentlySelectedPipeline();
    if (!pipeline) return;
    const std::string analyticsID = pipeline->GetAnalyticsInstanceID();
    const ItemPtr item = forge::Collect(pipelines.GetCurrentlySelectedPipelineIndex());
    if (!item) return;
    forge_purchases::RecordTransaction("Collect", analyticsID, item, ECurrencyType::Soft, 0);

    const bool toWargear = equip && UIActions::GetWargearScreenMode() != WargearScreenMode::Multiplayer &&
                           m_parentScreen->ItemHotlinkedAndMeetsRequirement(item);
    if (!toWargear) UIScreen_Crafting::RestartFlowOnReentry();
    const bool opens = UIScreen_OpenSalvage::EnterSalvageScreen(
        toWargear ? ZRUIScreenManager::WARGEAR_SCREEN_ID : ZRUIScreenManager::CRAFTING_SCREEN_ID,
        equip ? item : nullptr, ZRUIScreenManager::CRAFTING_SCREEN_ID);
    if (!opens) m_parentScreen->RefreshAll();
}
