#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"
#include "game/services/purchases/PurchaseResponse.h"

class ZRIAPItem;
class ZRUIDialogDefinition;

// Leads the player through a purchase, or through a restore of earlier ones. It lives in the dialog scene.
class UIPurchaseHelper final : public Component {
public:
    using PurchaseFlowCompletedFunc = std::function<void()>;
    using PurchaseFlowAcknowledgedFunc = std::function<void()>;

    // What a screen wants done once a purchase has succeeded, and once the player has read so.
    struct PostPurchaseAction {
        void ExecuteCompletedAction() const;
        void ExecuteAcknowledgeAction() const;
        void Execute() const;

        PurchaseFlowCompletedFunc m_purchaseFlowCompletedAction;
        PurchaseFlowAcknowledgedFunc m_purchaseFlowAcknowlegedAction;
    };

    // How a purchase ended, in the words of its dialog.
    struct Outcome {
        std::string textID;
        std::string message;  // follows the text
        bool playSound = false;
        bool leadsHome = false;  // outside missions
    };

    static void Describe(Fields<UIPurchaseHelper>& f);
    static UIPurchaseHelper* GetInstance() { return m_Singleton.Get(); }  // none until its scene has loaded

    // For the next purchase; one that is pushed later comes first. Dropped while there is no helper.
    static void PushPostPurchaseAction(PurchaseFlowCompletedFunc completed, PurchaseFlowAcknowledgedFunc acknowledged);
    static void PushPostPurchaseAction(PostPurchaseAction action);
    static void PopPostPurchaseAction();
    static void ClearPostPurchaseActionStack();

    void StartPurchase(ZRIAPItem& item);
    void PurchaseEnded(const PurchaseResponse& response);
    void PurchaseInProg() {}
    void DoEndOfPurchaseFlow();  // the purchasing dialog's button
    ZRUIDialogDefinition* PurchasingDialog() const { return m_Purchasing.Get(); }
    ZRUIDialogDefinition* CouldntConnectDialog() const { return m_CouldntConnectToStore.Get(); }
    // In the purchasing dialog, as soon as that is open. It can be closed only once the outcome is final.
    void ShowOutcome(Outcome outcome, bool isFinal);

    void StartRestorePurchases();
    void StartAutomaticRestorePurchases();  // without dialogs
    bool IsRestorePurchasesInProgress() const { return m_bRestoreInProgress; }
    void CreateRestoreNotification(std::string_view productTitle);

    void OnCreated() override { m_Singleton = this; }
    void OnFrame(float dt) override;

private:
    void PurchaseUnsuccessful();
    void WriteOutcome();
    void AdvanceRestore();
    void OnRestoreFailed();
    void OnRestoreSucceeded();

    static inline Ref<UIPurchaseHelper> m_Singleton;

    Ref<ZRUIDialogDefinition> m_Purchasing;
    Ref<ZRUIDialogDefinition> m_CouldntStartPurchase, m_CouldntConnectToStore, m_NoInternet;
    Ref<ZRUIDialogDefinition> m_RestoreItemSuccess, m_RestoreItemFail, m_RestoreProcessFail;
    Ref<ZRUIDialogDefinition> m_Restoring;

    std::vector<PostPurchaseAction> m_postPurchaseActionStack;
    std::optional<PostPurchaseAction> m_currentPostPurchaseAction;
    std::optional<Outcome> m_outcome;  // yet to be written
    bool m_outcomeIsFinal = false;
    bool m_leadsHome = false;

    int m_restoredItems = 0;
    bool m_bRestoreInProgress = false;
    bool m_bRestoreIsAutomated = false;
    bool m_bWaitOneFrame = false;
};
