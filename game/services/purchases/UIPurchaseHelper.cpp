/*
 * Shows the player how purchases and restores go, and runs what should follow a purchase. Actions
 * are pushed on a stack beforehand; StartPurchase takes the top one and queues the waiting dialog,
 * PurchaseEnded supplies the outcome, and DoEndOfPurchaseFlow runs the acknowledgement. An outcome
 * can arrive before its dialog is on the screen, so it is kept and tried again in OnFrame. A
 * restore is started once and then advanced from OnFrame, with at most one event a frame. An
 * automatic restore opens no dialogs and shows only toasts for the items it brings back.
 */
#include "game/services/purchases/UIPurchaseHelper.h"

#include <fmt/format.h>

#include <utility>

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "game/foundation/runtime/ZRInternet.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/services/purchases/ZRIAPItem.h"
#include "game/services/purchases/ZRIAPs.h"
#include "game/shell/FrontEnd.h"
#include "game/shell/dialogs/UINotification.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/dialogs/ZRUIDefaultDialog.h"
#include "game/ui/dialogs/ZRUIDialogDefinition.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/dialogs/ZRUINotificationManager.h"

namespace purchase_helper {

ZRIAPs& Purchases() { return ZRIAPs::GetInstance(); }

void Queue(const Ref<ZRUIDialogDefinition>& dialog) {
    ZRUIDialogManager::QueueDialog(dialog.Get(), ZRUIDialogManager::BackgroundMode::Blur, 0);
}

// The default dialog, while it shows this definition.
ZRUIDefaultDialog* FindOpen(const Ref<ZRUIDialogDefinition>& definition) {
    // The default dialog is shared by many definitions, so being open is not enough: without the
    // comparison an answer could overwrite another message.
    ZRUIDefaultDialog* dialog = ZRUIDialogManager::GetDefaultDialog();
    return dialog && dialog->IsOpen() && dialog->GetDefinition() == definition.Get() ? dialog : nullptr;
}

// The dialog that has waited for the store tells what came of it, and can be closed.
void Answer(const Ref<ZRUIDialogDefinition>& waiting, std::string_view textID) {
    // The definition is changed first, so a dialog that is still queued comes up with the answer.
    // One that is already open has to be refreshed below.
    waiting->SetMessageStringID(textID);
    waiting->DisableButtonB(false);
    ZRUIDefaultDialog* dialog = FindOpen(waiting);
    if (!dialog) return;
    dialog->UpdateMessage();
    dialog->UpdateButtons();
}

}  // namespace purchase_helper

void UIPurchaseHelper::Describe(Fields<UIPurchaseHelper>& f) {
    f.Base<Component>();
    FIELD(m_Purchasing).Required();
    FIELD(m_CouldntStartPurchase).Required();
    FIELD(m_CouldntConnectToStore).Required();
    FIELD(m_NoInternet).Required();
    FIELD(m_RestoreItemSuccess).Required();
    FIELD(m_RestoreItemFail).Required();
    FIELD(m_RestoreProcessFail).Required();
    FIELD(m_Restoring).Required();
    OPERATION(DoEndOfPurchaseFlow);
}

// What follows a purchase

void UIPurchaseHelper::PostPurchaseAction::ExecuteCompletedAction() const {
    if (m_purchaseFlowCompletedAction) m_purchaseFlowCompletedAction();
}

void UIPurchaseHelper::PostPurchaseAction::ExecuteAcknowledgeAction() const {
    if (m_purchaseFlowAcknowlegedAction) m_purchaseFlowAcknowlegedAction();
}

// Keeps the order of a purchase with a dialog: completed first, then acknowledged.
void UIPurchaseHelper::PostPurchaseAction::Execute() const {
    ExecuteCompletedAction();
    ExecuteAcknowledgeAction();
}

void UIPurchaseHelper::PushPostPurchaseAction(PurchaseFlowCompletedFunc completed,
                                              PurchaseFlowAcknowledgedFunc acknowledged) {
    PushPostPurchaseAction(PostPurchaseAction{std::move(completed), std::move(acknowledged)});
}

// The action pushed last goes to the next purchase that starts. Without a helper it is dropped.
void UIPurchaseHelper::PushPostPurchaseAction(PostPurchaseAction action) {
    if (!m_Singleton) return;
    auto& stack = m_Singleton->m_postPurchaseActionStack;
    stack.push_back(std::move(action));
    Log::Info(fmt::format("PPA Stack at: {}", stack.size()));
}

// Takes back an action whose purchase was never started. StartPurchase pops for itself, so a call
// after it would remove the action of another flow. The logged size is the one before the pop.
void UIPurchaseHelper::PopPostPurchaseAction() {
    if (!m_Singleton) return;
    auto& stack = m_Singleton->m_postPurchaseActionStack;
    Log::Info(fmt::format("PPA Stack at: {}", stack.size()));
    if (!stack.empty()) stack.pop_back();
}

void UIPurchaseHelper::ClearPostPurchaseActionStack() {
    if (m_Singleton) m_Singleton->m_postPurchaseActionStack.clear();
}

// Buying

void UIPurchaseHelper::StartPurchase(ZRIAPItem& item) {
    using namespace purchase_helper;
    Log::Info(fmt::format("Start purchase: pop current - {}", m_postPurchaseActionStack.size()));
    // Cleared first, so that a purchase with an empty stack does not inherit the action of an
    // earlier one. If A and then B were pushed, this purchase takes B and A stays for the next.
    m_currentPostPurchaseAction.reset();
    if (m_postPurchaseActionStack.empty()) {
        Log::Info("Start purchase: Set to NULL");
    } else {
        m_currentPostPurchaseAction = std::move(m_postPurchaseActionStack.back());
        m_postPurchaseActionStack.pop_back();
    }

    const auto giveUp = [&](const Ref<ZRUIDialogDefinition>& why) {
        m_currentPostPurchaseAction.reset();  // or it would follow a later purchase
        Queue(why);
    };
    // An InGamePurchase item skips this test, so it does not depend on the store being ready.
    if (!item.InGamePurchase && !Purchases().CanPurchase()) return giveUp(m_CouldntConnectToStore);
    // The helper may be gone when the answer comes, so the callback holds a Ref and tests it.
    const auto ended = [helper = Ref(this)](const PurchaseResponse& response) {
        if (helper) helper->PurchaseEnded(response);
    };
    if (!Purchases().PurchaseProduct(item, ended, [] {})) {
        // A sale's page also shows what the player has.
        m_CouldntStartPurchase->SetMessageStringID(item.CouldBePurchased() ? "STRIAP_COULDNT_START"
                                                                           : "STRIAP_ERROR_DUPLICATETRANSACTION");
        return giveUp(m_CouldntStartPurchase);
    }
    // An outcome left over from before would be written into the new dialog as if it were this
    // purchase's.
    m_outcome.reset();
    // One of an earlier purchase, still behind another dialog, would wait for an answer for ever.
    ZRUIDialogManager::Withdraw(m_Purchasing.Get());
    Queue(m_Purchasing);
}

void UIPurchaseHelper::PurchaseEnded(const PurchaseResponse& response) {
    switch (response.Result) {
    case EPurchaseResult::Succeeded: {
        // The catalogue may not know the product; the message then goes without a title.
        const ZRIAPItem* item = purchase_helper::Purchases().GetItem(response.ProductID);
        ShowOutcome({"STRIAP_PURCHASE_SUCCEEDED", item ? item->GetProductTitle() : "", true}, true);
        // A copy, since it may begin the next purchase. It stays for the acknowledgement.
        if (const auto action = m_currentPostPurchaseAction) action->ExecuteCompletedAction();
        // Asked for after the completed action, so that what the action changed is saved too.
        GameData::GetInstance().RequestSaveGame();
        break;
    }
    case EPurchaseResult::Failed:
        ShowOutcome({"STRIAP_PURCHASE_FAILED", response.Message, false, true}, true);
        PurchaseUnsuccessful();
        break;
    case EPurchaseResult::Cancelled:
        ShowOutcome({"STRIAP_PURCHASE_CANCELLED", "", false, true}, true);
        PurchaseUnsuccessful();
        break;
    }
    purchase_helper::Purchases().ResetPurchaseListeners();
}

// Nothing was bought, so the action is dropped and neither of its halves runs.
void UIPurchaseHelper::PurchaseUnsuccessful() {
    purchase_helper::Purchases().RequestStoreData();
    m_currentPostPurchaseAction.reset();
}

void UIPurchaseHelper::DoEndOfPurchaseFlow() {
    // Both members are emptied before anything runs, because the acknowledgement may start another
    // purchase, whose action must survive. Going home comes first, so that the acknowledgement can
    // still lead elsewhere. After a failure there is no action left and only the way home remains.
    const auto action = std::exchange(m_currentPostPurchaseAction, {});
    if (std::exchange(m_leadsHome, false) && FrontEnd::GetInstance()) UIActions::GoBackToScreen("Home");
    if (action) action->ExecuteAcknowledgeAction();
}

void UIPurchaseHelper::ShowOutcome(Outcome outcome, bool isFinal) {
    m_outcome = std::move(outcome);
    m_outcomeIsFinal = isFinal;
    WriteOutcome();
}

// Writes the outcome only into the open purchase dialog. While another dialog is open or queued
// the outcome is kept, and OnFrame tries again; with none at all it is dropped.
void UIPurchaseHelper::WriteOutcome() {
    ZRUIDefaultDialog* dialog = purchase_helper::FindOpen(m_Purchasing);
    if (!dialog) {
        if (!ZRUIDialogManager::IsDialogActiveOrQueued()) m_outcome.reset();  // nobody has asked
        return;
    }
    // Emptying m_outcome here makes sure that it is written, and its sound played, only once.
    const Outcome outcome = *std::exchange(m_outcome, {});
    dialog->SetMessage(outcome.textID, outcome.message);
    if (outcome.playSound) ZRAudio::PlayUIButtonSound(EUIButtonAudio::HardCurrencySpent);
    m_leadsHome = outcome.leadsHome;
    // The player gets a button only with a final outcome, and so cannot close the dialog before
    // the purchase has ended.
    if (m_outcomeIsFinal) dialog->EnableButtonB("STR_OK");
}

void UIPurchaseHelper::OnFrame(float) {
    if (m_outcome) WriteOutcome();
    if (m_bRestoreInProgress) AdvanceRestore();
}

// Restoring

void UIPurchaseHelper::StartAutomaticRestorePurchases() {
    // Set before the start, which reads it to keep its dialogs away. If nothing was started it is
    // taken back, or the next restore by hand would be silent.
    m_bRestoreIsAutomated = true;
    StartRestorePurchases();
    if (!m_bRestoreInProgress) m_bRestoreIsAutomated = false;
}

void UIPurchaseHelper::StartRestorePurchases() {
    using namespace purchase_helper;
    if (!ZRInternet::IsConnected()) {
        if (!m_bRestoreIsAutomated) Queue(m_NoInternet);
        return;
    }
    // The second call begins the restore, so it is made only when the store is ready.
    if (!Purchases().CanPurchase() || !Purchases().RestoreCompletedTransactions()) {
        if (!m_bRestoreIsAutomated) Queue(m_CouldntConnectToStore);
        return;
    }
    if (!m_bRestoreIsAutomated) {
        // The definition still holds the closing text and the enabled button that Answer gave it
        // last time, so both are set back.
        m_Restoring->SetMessageStringID("STRIAP_CONTACTINGSTORE");
        m_Restoring->DisableButtonB(true);
        Queue(m_Restoring);
    }
    m_restoredItems = 0;
    // Set only once the restore has begun. StartAutomaticRestorePurchases reads it to learn
    // whether it did.
    m_bRestoreInProgress = m_bWaitOneFrame = true;
}

// Handles at most one event a call. Two restored items and the final success thus take at least
// four frames: one skipped, two with a toast, one with the answer.
void UIPurchaseHelper::AdvanceRestore() {
    if (std::exchange(m_bWaitOneFrame, false)) return;
    ZRIAPs& purchases = purchase_helper::Purchases();
    if (!purchases.IsRestoring()) {  // its toasts are still to be read
        if (ZRUINotificationManager::IsNotificationActive() || ZRUINotificationManager::GetQueuedNotificationCount())
            return;
        // A successful restore ends here and not in OnRestoreSucceeded, so it counts as in
        // progress until its toasts are gone.
        m_bRestoreInProgress = m_bRestoreIsAutomated = false;
        return;
    }
    ZRIAPs::ERestoreEvent event;
    ZRIAPItem* item = nullptr;
    purchases.GetNextRestoreEvent(event, item);
    switch (event) {
    case ZRIAPs::ERestoreEvent::None: break;
    case ZRIAPs::ERestoreEvent::ProcessFailure: OnRestoreFailed(); break;
    case ZRIAPs::ERestoreEvent::ProcessSuccess: OnRestoreSucceeded(); break;
    // One item that fails does not end the restore; the next frame goes on with the next event.
    case ZRIAPs::ERestoreEvent::ItemFailure:
        if (!m_bRestoreIsAutomated) purchase_helper::Queue(m_RestoreItemFail);
        break;
    case ZRIAPs::ERestoreEvent::ItemSuccess:
        // The only event that reads the item, so GetNextRestoreEvent must have set it. The count
        // lets OnRestoreSucceeded tell when nothing came back.
        CreateRestoreNotification(item->GetProductTitle());
        ++m_restoredItems;
        break;
    }
}

void UIPurchaseHelper::OnRestoreFailed() {
    if (!m_bRestoreIsAutomated) {
        // The waiting dialog's button is disabled until Answer enables it, so without this the
        // player could not close it.
        purchase_helper::Answer(m_Restoring, "STRDLG_STORE_ERROR_MSG");
        purchase_helper::Queue(m_RestoreProcessFail);
    }
    // A failure ends the restore at once, without waiting for toasts.
    m_bRestoreInProgress = m_bRestoreIsAutomated = false;
}

void UIPurchaseHelper::OnRestoreSucceeded() {
    if (m_bRestoreIsAutomated) return;
    // With no item there has been no toast, so the player is told that there was nothing to
    // restore.
    if (m_restoredItems == 0)
        UISimpleNotificationData::Queue(GameText::Get("STRDLG_RESTORE_PURCHASES_TITLE"),
                                        GameText::Get("STRIAP_NOTHINGTORESTORE"));
    purchase_helper::Answer(m_Restoring, "STRIAP_CONTACTINGSTORECOMPLETED");
}

void UIPurchaseHelper::CreateRestoreNotification(std::string_view productTitle) {
    UISimpleNotificationData::Queue(GameText::Get("STRIAP_RESTORESUCCEEDEDMESSAGE"), std::string(productTitle));
}
