#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/screens/knight/customisation/CustomisationPreviewState.h"
#include "game/shell/frontend/UIFrontEndScreen.h"

class KnightState;
class TextLabel;
class UICustomisationImageButtonThumbnail;
class UICustomisationLiveryList;
class UICustomisationPaintButtonThumbnail;
class UICustomisationSlot;
class UICustomisationTextureList;
class UINavButton;
class UIPaintColorList;
class UITabButtons;
class ZRUIDialogDefinition;
class ZRUIScreenButton;

// The paint shop: colours, emblem, pattern and livery of the player's knight.
//
// The player paints a working copy, which the hangar shows at once. It is the active knight while the screen is open;
// only the finish button, and paying for a choice, write it into the player's own. A choice that is not owned yet is
// pending: the unlock button offers it, and every other move takes it back to the revert snapshot.
class UIScreen_Customisation final : public UIFrontEndScreen {
public:
    static void Describe(Fields<UIScreen_Customisation>& f);
    static UIScreen_Customisation* GetInstance() { return s_instance; }

    // Bound to the controls.
    void OnTabSelected(int tab);
    void CancelButtonPressed();
    void FinishButtonPressed();
    void RefreshButtonPresses();  // the unlock button
    void RandomizeKnight();
    void ConfirmRandomizeKnight();
    void ConfirmCancelAndLooseChanges();
    void ToggleModeButtonPressed();
    void ToggleLiveriesButtonPressed();
    void OnCancelUnlock() {}

    // For the widgets.
    void OnSlotButtonClicked(ItemSlot slot);
    void OnSelectionTapped(bool changed);  // in the list of the tab; the same choice again asks for its price

    int FindIndexOfLivInLiveryList(std::string_view liveryID) const;    // -1 for none
    Routine ScrollLiveryListToWithDelay(float scrollPos, float delay);  // 1 is the top; seconds
    static bool InPhotoCompetitionFlow();
    static bool InLiveryUnlockedFirstTimeFlow();
    static void SetInLiveryUnlockedFirstTimeFlow(bool in);
    static std::string UnlockedLiveryName();  // the id of the livery that was just unlocked

    void OnLoaded() override { s_instance = this; }
    void BeginEnter() override;
    void Exit() override;
    void Deinit() override;
    void Process(float fTimeStep) override;

protected:
    void ProcessEndToolTips() override;

private:
    using LockedSelection = std::optional<CustomisationLockedSelection>;
    // Noted when a spend starts: applying a look drops the pending choice.
    struct Purchase {
        std::string m_id;
        int m_hardCurrencyCost, m_softCurrencyCost;
        int m_applyCost;  // above 0 when only that was due
    };

    std::shared_ptr<CustomisationPreviewStateInfo> TakeWorkingCopy();
    void Resume(const CustomisationPreviewStateInfo& before);
    void ChooseFirstTab();
    void ShowFlow();

    void BeginCurrentTab(bool preserveLockedSelectionAndRevertState);
    void SelectSlotOfTab();
    void PopulateTab();
    void OnSlotSelected(ItemSlot slot, bool skipUnlockCheck);
    void ShowSlot(ItemSlot slot);
    void ShowRandomizeButton() const;

    void TakeSelection();
    void OnLiverySelected();

    void UnlockCheck(const std::string& id, std::string dispName);
    bool CheckForUnlocks(bool showDialog);
    bool AskForPurchase();
    void RevertKnightChanges();
    static void PurchaseSuccessful(const Purchase& purchase);
    static void PutOnFromAfar(std::string_view id);
    void HearOfHeresy() const;
    void ApplyKnightChanges();

    void UpdateButtonBar();
    void ShowUnlockButton();
    void UpdateThumbnails() const;
    void UpdateBonusStatInfo() const;
    void ScrollToUnlockedLivery();
    void PutOwnSchemeBackOn();
    void GoToCorrectScreen(bool goingForwards);

    static inline Ref<UIScreen_Customisation> s_instance;

    Ref<UITabButtons> m_tabs;
    Ref<SceneObject> m_slotBar;
    std::vector<Ref<UICustomisationSlot>> m_slots;
    Ref<TextLabel> m_selectedSlotLabel;
    Ref<SceneObject> m_liveriesRoot, m_customisationRoot, m_customisationRootSimple;
    Ref<SceneObject> m_randomizeButton;
    Ref<ZRUIScreenButton> m_toggleLiveriesButton;
    Ref<TextLabel> m_toggleLiveriesButtonText, m_toggleModeButtonText;
    Ref<SceneObject> m_photoCompetitionBranding;
    Ref<UINavButton> m_cancelButton, m_finishedButton, m_unlockButton;
    Ref<TextLabel> m_unlockButtonText;
    Ref<SceneObject> m_bonusStatPanel;
    Ref<TextLabel> m_bonusStatInfo;
    Ref<UICustomisationLiveryList> m_liveryList;
    Ref<UIPaintColorList> m_primaryColorList, m_simpleColorList, m_trimColorList, m_detailColorList;
    Ref<UICustomisationTextureList> m_emblemList, m_detailPatternList, m_detailLayoutList;
    Ref<UICustomisationPaintButtonThumbnail> m_buttonThumbnailMainColor, m_buttonThumbnailDetailColor,
        m_buttonThumbnailTrimColor;
    Ref<UICustomisationImageButtonThumbnail> m_buttonThumbnailEmblemImage, m_buttonThumbnailPatternImage,
        m_buttonThumbnailLayoutImage;
    Ref<SceneObject> m_debugTexture;
    Ref<ZRUIDialogDefinition> m_cantUnlockDialogDefinition, m_fullKnightWarningDialogDefinition,
        m_randomiseConfirmDialogDefinition, m_youMustChangeSomethingDialogDefinition, m_cancelConfirmDialog;

    std::shared_ptr<KnightState> m_customisationKnightState;  // the working copy
    std::shared_ptr<KnightState> m_tabRevertKnightState;
    std::shared_ptr<KnightState> m_lookOnEntry;  // none once the own knight has changed, or after a resumed preview
    LockedSelection m_LockedSelection;
    CustomisationTab m_selectedTab = CustomisationTab::PrimaryPaint;
    ItemSlot m_selectedSlot = ItemSlot::None;  // the whole knight
    ItemSlot m_lastSlotSelected = ItemSlot::None;
    bool m_hasSlotBar = false;
    bool m_firstTimeInit = true;           // until it has been entered
    bool m_firstVisitToScreen = false;     // by a new player, who cannot turn back
    bool m_knightUnchangedPrompt = false;  // a fee would be due, but the knight already looks like that
    bool m_warnBeforeRandomising = true;
    bool m_isDone = false;  // so that nothing is gone on with, wherever the way leads
};
