/*
 * Shows the price of the selected locked pipeline and runs its purchase. Refresh and
 * UnlockPipeline both ask PriceOf, so the price on the button and the one charged come from the
 * same table. Payment ends in a callback, and m_pipelineToUnlock carries the choice across to it,
 * because another pipeline may be selected by then.
 */
#include "game/screens/knight/forge/Crafting_LockedPipeline.h"

#include <fmt/format.h>

#include <optional>

#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/items/crafting/GameDataCrafting.h"
#include "game/screens/knight/forge/CraftingSlot.h"
#include "game/screens/knight/forge/ForgeAccess.h"
#include "game/screens/knight/forge/UIScreen_Crafting.h"
#include "game/services/analytics/Analytics.h"
#include "game/services/analytics/AnalyticsHelper.h"
#include "game/ui/actions/UIActions.h"

namespace crafting_locked_pipeline {

// What that pipeline costs in gold. None for one that is not for sale: its number is a VIP level.
std::optional<int> PriceOf(int pipeline) {
    const std::vector<CoreValues::PUC>& prices = CoreValues::Get().PUCSlots;
    // An index outside the table also gives none, so callers can pass the -1 of an empty
    // selection.
    if (pipeline < 0 || pipeline >= std::ssize(prices) || prices[pipeline].VIP) return std::nullopt;
    return prices[pipeline].H;
}

}  // namespace crafting_locked_pipeline

void Crafting_LockedPipeline::Describe(Fields<Crafting_LockedPipeline>& f) {
    f.Base<Component>();
    FIELD(m_lockedPipelineButtonText).Required();
    FIELD(m_slotsParent).Required();
    FIELD(m_parentScreen).Required();
    // UnlockPipeline is overloaded, and the cast picks the version without parameters.
    f.Operation<>("UnlockPipeline",
                  static_cast<void (Crafting_LockedPipeline::*)()>(&Crafting_LockedPipeline::UnlockPipeline));
}

void Crafting_LockedPipeline::OnCreated() {
    // Hidden slots are included, so slots that are switched off at creation are still refreshed
    // later.
    for (CraftingSlot* slot : m_slotsParent->GetAllBelow<CraftingSlot>(Hidden::Include)) m_slots.push_back(slot);
}

void Crafting_LockedPipeline::Refresh() {
    const std::optional<int> price =
        crafting_locked_pipeline::PriceOf(forge::Pipelines().GetCurrentlySelectedPipelineIndex());
    // A pipeline without a price shows the locked text in place of an amount.
    m_lockedPipelineButtonText->SetText(price ? GameText::GetCurrencyString(ECurrencyType::Hard, *price)
                                              : GameText::Get("STR_FORGE_LOCKED"));
    for (CraftingSlot* slot : m_slots) slot->Refresh(/*pipelineInProgress*/ false, /*forceLocked*/ true);
}

void Crafting_LockedPipeline::UnlockPipeline() {
    UnlockPipeline(forge::Pipelines().GetCurrentlySelectedPipelineIndex());
}

void Crafting_LockedPipeline::UnlockPipeline(int pipelineIndex) {
    const std::optional<int> price = crafting_locked_pipeline::PriceOf(pipelineIndex);
    // Without a price there is nothing to buy, so a press on such a pipeline ends here.
    if (!price) return;
    // Must be set before the spending starts, as PurchaseSuccessful reads it.
    m_pipelineToUnlock = pipelineIndex;
    UIActions::SpendCurrency(GameText::Get("STR_ADVISOR_UNLOCK_PIPELINE"), false, ECurrencyType::Hard, *price,
                             [self = Ref(this), price = *price] {
                                 // This component may be gone when the payment succeeds, hence the
                                 // test. The price is a copy, so the amount recorded is the amount
                                 // asked for.
                                 if (self) self->PurchaseSuccessful(price);
                             });
}

void Crafting_LockedPipeline::PurchaseSuccessful(int price) {
    // The unlock comes before the redraw, so that the screen shows the pipeline as open.
    forge::Pipelines().UnlockPipeline(m_pipelineToUnlock);
    m_parentScreen->RefreshAll();
    Analytics::GetCastedInstance().RecordEvent_Transaction(
        AnalyticsHelper::CreatePurchaseTransaction(
            "Crafting", fmt::format("Pipeline unlocked [{}]", m_pipelineToUnlock), ECurrencyType::Hard, price, {}),
        /*isStorePurchase*/ false);
}
