#include <fmt/format.h>

#include <array>
#include <utility>

#include "engine/core/PerRun.h"
#include "engine/data/Fields.h"
#include "game/foundation/text/Culture.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/services/purchases/ZRIAPs.h"
#include "game/services/shop/UIDialog_InsufficientCurrency.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/dialogs/ZRUIDefaultDialog.h"
#include "game/ui/dialogs/ZRUIDialogDefinition.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"

namespace {

struct CurrencyCost {
    ECurrencyType type;
    int amount;
};

struct PendingSpend {
    std::array<CurrencyCost, 3> costs;  // in the order in which they are checked and paid
    UIActions::CompletedFunc s_completedAction;
    bool s_dontDeductCurrency = false;
    std::function<bool()> isStillNeeded;
    bool awaitsConfirmation = false;  // otherwise a top-up
    // Where it began. The default dialog needs its definition back, since it shows the confirmation meanwhile.
    Ref<ZRUIDialogBase> s_dialog = nullptr;
    Ref<ZRUIDialogDefinition> dialogDefinition = nullptr;
};

struct SpendingState {
    std::optional<PendingSpend> pending;
    UIActions::AcknowledgedFunc s_acknowledgedAction;  // outlasts a spend that was paid after a top-up
};

enum class Payment { Direct, AfterTopUp };

SpendingState& Spending() { return PerRun<SpendingState>(); }

bool IsAwaitingConfirmation() { return Spending().pending && Spending().pending->awaitsConfirmation; }

int BalanceOf(ECurrencyType type) { return GameData::GetInstance().GetPlayerData().GetCurrency(type); }

ZRUIDialogDefinition* ConfirmationDefinition() {
    return ZRUIDialogManager::GetListedDialogDef("DialogDef_ConfirmSpendDialogDef");
}

void AskToConfirm(std::string_view message) {
    ZRUIDialogDefinition* definition = ConfirmationDefinition();
    if (definition) definition->SetExtendedMessage(message);
    UIActions::RequestDialog(definition);
}

void RememberActiveDialog(PendingSpend& spend) {
    ZRUIDialogBase* dialog = ZRUIDialogManager::GetActiveDialog();
    const auto* general = dynamic_cast<ZRUIDefaultDialog*>(dialog);
    ZRUIDialogDefinition* definition = general ? general->GetDefinition() : nullptr;
    // An earlier spend's question is nothing to return to: its "Confirm" would have nothing left to pay.
    if (definition && definition == ConfirmationDefinition()) return;
    spend.s_dialog = dialog;
    spend.dialogDefinition = definition;
}

void OfferTopUp(CurrencyCost cost, ZRUIDialogBase* previousDialog) {
    Log::Info(fmt::format("Insufficient {} currency to spend: {} ({} remaining)", EnumName(cost.type), cost.amount,
                          BalanceOf(cost.type)));
    if (cost.type == ECurrencyType::ValourMedal)  // they cannot be bought
        return UIActions::RequestDialog(ZRUIDialogManager::GetListedDialogDef("DialogDef_InsufficientValourMedal"));

    auto* dialog = ZRUIDialogManager::GetListedDialog<UIDialog_InsufficientCurrency>("UIDialog_InsufficientCurrency");
    if (!dialog) return;
    dialog->PopulatePanels(cost.type, cost.amount, UIActions::PurchaseCompleted, UIActions::PurchaseAcknowledged,
                           previousDialog);
    UIActions::RequestDialog(dialog);
}

void Deduct(CurrencyCost cost, Payment payment) {
    const std::string_view name = EnumName(cost.type);
    if (payment == Payment::AfterTopUp)
        Log::Info(fmt::format("Topped up {} currency to: {}", name, BalanceOf(cost.type)));
    GameData::GetInstance().GetPlayerData().SubtractCurrency(cost.amount, cost.type);
    const int left = BalanceOf(cost.type);
    Log::Info(payment == Payment::Direct
                  ? fmt::format("Spent {} currency directly: {}({} remaining)", name, cost.amount, left)
                  : fmt::format("Spent {} currency via top-up dialog: {} ({} remaining)", name, cost.amount, left));
}

void PayOrOfferTopUp(Payment payment) {
    SpendingState& state = Spending();
    if (!state.pending) return;
    if (const auto isStillNeeded = state.pending->isStillNeeded; isStillNeeded && !isStillNeeded())
        return UIActions::ForgetSpend();
    state.pending->awaitsConfirmation = false;
    for (const CurrencyCost& cost : state.pending->costs)
        if (BalanceOf(cost.type) < cost.amount) return OfferTopUp(cost, state.pending->s_dialog);

    // Both are taken out first: a callback may begin the next spend.
    const PendingSpend spend = *std::exchange(state.pending, std::nullopt);
    UIActions::AcknowledgedFunc acknowledged;
    if (payment == Payment::Direct) acknowledged.swap(state.s_acknowledgedAction);

    for (const CurrencyCost& cost : spend.costs)
        if (cost.amount > 0 && !spend.s_dontDeductCurrency) Deduct(cost, payment);
    if (spend.s_completedAction) spend.s_completedAction();
    if (acknowledged) acknowledged();
}

}  // namespace

void UIActions::DescribeSpending(Fields<UIActions>& f) {
    OPERATION(PurchaseConfirmed);
    OPERATION(PurchaseCancelled);
    OPERATION(SpendCurrencyAfterConfirmation);
    OPERATION(PurchaseCompleted);
    OPERATION(PurchaseAcknowledged);
    f.Operation<std::string_view>("ShopPurchase", &UIActions::ShopPurchase);
    OPERATION(RestorePurchases);
}

void UIActions::SpendCurrency(std::optional<std::string_view> confirmationMessage, bool confirmationMessageIsAFormat,
                              int hardValue, int softValue, int valourMedalValue, CompletedFunc purchaseCompletedFunc,
                              SpendCurrencyOptions data, bool isAlreadyLocalised) {
    // The question about the replaced spend goes with it, or its "Confirm" would pay a price that it does not show.
    if (IsAwaitingConfirmation()) ZRUIDialogManager::Withdraw(ConfirmationDefinition());

    using enum ECurrencyType;
    Spending().s_acknowledgedAction = std::move(data.purchaseAcknowledgedFunc);
    PendingSpend& spend = Spending().pending.emplace(
        PendingSpend{.costs = {{{Hard, hardValue}, {Soft, softValue}, {ValourMedal, valourMedalValue}}},
                     .s_completedAction = std::move(purchaseCompletedFunc),
                     .s_dontDeductCurrency = data.dontDeductCurrency,
                     .isStillNeeded = std::move(data.isStillNeeded),
                     .awaitsConfirmation = confirmationMessage && (hardValue > 0 || data.forceConfirmation)});
    if (data.calledFromDialog) RememberActiveDialog(spend);
    if (!spend.awaitsConfirmation) return SpendCurrencyAfterConfirmation();

    const std::string_view message = *confirmationMessage;
    const std::string price = softValue > 0 ? GameText::GetDualCurrencyString(hardValue, softValue)
                                            : GameText::GetCurrencyString(Hard, hardValue);
    if (confirmationMessageIsAFormat)
        return AskToConfirm(isAlreadyLocalised ? Culture::Format(message, price) : GameText::Format(message, price));
    if (data.dontAppendCost)
        AskToConfirm(message);
    else
        AskToConfirm(fmt::format("{}\n{}", message, price));
}

void UIActions::SpendCurrency(std::optional<std::string_view> confirmationMessage, bool confirmationMessageIsAFormat,
                              ECurrencyType type, int value, CompletedFunc purchaseCompletedFunc,
                              AcknowledgedFunc purchaseAcknowledgedFunc, bool calledFromDialog, bool forceConfirmation,
                              bool dontAppendCost, bool callerDeductsCurrency, bool isAlreadyLocalised) {
    using enum ECurrencyType;
    if (type != Hard && type != Soft && type != ValourMedal)
        return Log::Info(fmt::format("Unsupported Currency Type: {}", EnumName(type)));
    const auto costIn = [&](ECurrencyType currency) { return currency == type ? value : 0; };
    SpendCurrency(confirmationMessage, confirmationMessageIsAFormat, costIn(Hard), costIn(Soft), costIn(ValourMedal),
                  std::move(purchaseCompletedFunc),
                  {std::move(purchaseAcknowledgedFunc), calledFromDialog, forceConfirmation, dontAppendCost,
                   callerDeductsCurrency},
                  isAlreadyLocalised);
}

void UIActions::PurchaseConfirmed() {
    if (IsAwaitingConfirmation()) SpendCurrencyAfterConfirmation();
}

bool UIActions::PurchaseCancelled() {
    const std::optional<PendingSpend> spend = std::exchange(Spending(), {}).pending;
    if (!spend || !spend->s_dialog) return false;
    if (spend->dialogDefinition)
        RequestDialog(spend->dialogDefinition.Get());
    else
        RequestDialog(spend->s_dialog.Get());
    return true;
}

void UIActions::ForgetSpend() { Spending() = {}; }

void UIActions::SpendCurrencyAfterConfirmation() { PayOrOfferTopUp(Payment::Direct); }

void UIActions::PurchaseCompleted() {
    // A top-up that comes late, for a spend that was replaced, must not pay one that the player has yet to confirm.
    if (!IsAwaitingConfirmation()) PayOrOfferTopUp(Payment::AfterTopUp);
}

void UIActions::PurchaseAcknowledged() {
    // Every top-up is acknowledged, also one that fell short; the caller hears only of the one that paid.
    if (Spending().pending) return;
    // A copy, since it may begin the next spend.
    if (const AcknowledgedFunc acknowledged = Spending().s_acknowledgedAction) acknowledged();
}

void UIActions::ShopPurchase(std::string_view productID) {
    auto* product = dynamic_cast<AS_IAPItem*>(ZRIAPs::GetInstance().GetItem(productID));
    if (!product) return Log::Warning(fmt::format("the store has no product '{}'", productID));
    ShopPurchase(*product);
}

void UIActions::ShopPurchase(AS_IAPItem& product) {
    Log::Info("Doing shop purchase with pack: " + product.StoreConnectID());
    if (UIPurchaseHelper* helper = UIPurchaseHelper::GetInstance()) helper->StartPurchase(product);
}

void UIActions::RestorePurchases() {
    Log::Info("Starting Restore Purchases process... ");
    if (UIPurchaseHelper* helper = UIPurchaseHelper::GetInstance()) helper->StartRestorePurchases();
}

bool UIActions::IsRestorePurchasesInProgress() {
    const UIPurchaseHelper* helper = UIPurchaseHelper::GetInstance();
    return helper && helper->IsRestorePurchasesInProgress();
}
