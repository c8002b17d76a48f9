/*
 * Lets the player repaint a knight on a working copy, which stands in as the active knight state
 * while the page is open; WearLookOf carries its look over to the main knight. A tap in a list
 * goes into the copy at once. If the item is locked or costs a fee to apply, it becomes the
 * pending selection, which is either paid for or undone with the snapshot taken when the tab
 * began. BeginEnter makes the copy the other methods work on, and Exit or Deinit takes it out of
 * service again. What must outlive the screen, such as a preview left open for a trip to another
 * page, is held in BetweenVisits.
 */
#include "game/screens/knight/customisation/UIScreen_Customisation.h"

#include <fmt/format.h>

#include <utility>

#include "engine/core/PerRun.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/scene/Routine.h"
#include "engine/text/TextLabel.h"
#include "engine/widgets/ScrollArea.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataWargear.h"
#include "game/items/InventoryItem.h"
#include "game/items/ItemEffects.h"
#include "game/items/knight/KnightState.h"
#include "game/items/knight/WargearDatabase.h"
#include "game/items/look/WargearManager.h"
#include "game/liveops/quests/QuestSystem.h"
#include "game/online/facade/BackEnd.h"
#include "game/online/facade/NakamaSalesManager.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/screens/knight/customisation/CustomisationWidgets.h"
#include "game/screens/knight/customisation/UICustomisationScrollList.h"
#include "game/services/analytics/Analytics.h"
#include "game/services/analytics/AnalyticsHelper.h"
#include "game/services/purchases/ZRStoreManager.h"
#include "game/shell/FrontEnd.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/dialogs/ZRUIDialogDefinition.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/screens/UINavButton.h"
#include "game/ui/screens/ZRUIScreenManager.h"
#include "game/ui/widgets/UITabButtons.h"

using Tab = CustomisationTab;

namespace customisation {

// What outlasts the screen, which is unloaded whenever the player leaves it.
struct BetweenVisits {
    std::shared_ptr<KnightState> ownScheme;  // as it was when last put on for good; a livery may cover it
    // Filled by Exit when the player leaves for a moment, with tab, slot, pending choice and
    // revert snapshot in its m_CustomisationPreviewState. Null when there is nothing to resume.
    std::shared_ptr<KnightState> s_savedCustomisationKnightState;
    int savedGame = 0;  // the GameData::GetLoadCount that it belongs to
    bool s_simpleMode = false;
    // Raised when the livery tab is filled in the unlocked-livery flow, and lowered by the first
    // ScrollToUnlockedLivery that sees it.
    bool m_needToScrollToUnlockedLivery = false;
};
BetweenVisits& Kept() { return PerRun<BetweenVisits>(); }

GameData& Data() { return GameData::GetInstance(); }
GameDataWargear& Wargear() { return Data().GetWargearData(); }
// The main knight, not the active one: while the page is open the active state is the working
// copy, and comparing the two tells whether anything has changed.
KnightState& OwnKnight() { return *Data().GetMainKnightState(); }

// The livery that holds the patterns and layouts.
const WargearLiveryData& Scheme() {
    // Stands in when the catalogue or the livery is missing, so callers can use the reference
    // without a check. It is static because the reference has to outlive the call.
    static const WargearLiveryData s_empty;
    const WargearDatabase* catalogue = WargearDatabase::GetInstance();
    const WargearLiveryData* scheme = catalogue ? catalogue->GetLivery("LC1") : nullptr;
    return scheme ? *scheme : s_empty;
}

void ShowModelOf(const std::shared_ptr<KnightState>& knight) {
    if (FrontEnd* frontEnd = FrontEnd::GetInstance()) frontEnd->ActivateKnight(knight);
}

// Makes a separate copy, so later changes to the stored livery leave it alone. GoToCorrectScreen
// writes it back when the player cancels.
void KeepOwnScheme() { Kept().ownScheme = std::make_shared<KnightState>(Wargear().GetStoredCustomisableLivery()); }

// The last step moves the point that a cancel returns to: whatever is in the stored livery at this
// moment becomes the scheme to restore. Anything that belongs in it has to be stored before this
// is called.
void WearLookOf(const KnightState& knight) {
    OwnKnight().CopyCustomisationFrom(knight);
    OwnKnight().ApplyCustomisationToItems();
    KeepOwnScheme();
}

// A preview belongs to the loaded game it was made in. One kept at load count 3 gives null once
// the count reads 4, so it cannot put its look on a knight from another save.
std::shared_ptr<KnightState> KnightLeftOpen() {
    const BetweenVisits& kept = Kept();
    return kept.savedGame == Data().GetLoadCount() ? kept.s_savedCustomisationKnightState : nullptr;
}

bool IsPending(const std::optional<CustomisationLockedSelection>& choice, std::string_view id) {
    return choice && choice->m_id == id;
}

void ReportPainted() { Data().GetQuestSystem().HandleQuestEvent(EQuestEvent::Complete, EQuestAct::PaintKnight); }

// A null pick becomes an empty id instead of being dereferenced.
std::string IdOf(const auto* item) { return item ? item->m_id : ""; }

}  // namespace customisation

// The fields marked Required are dereferenced further down without a check. The rest go to
// SceneUtil::SetActive or RequestDialog, or are tested one by one, as the entries of m_slots are.
// A new field that is used directly belongs with the first kind.
void UIScreen_Customisation::Describe(Fields<UIScreen_Customisation>& f) {
    f.Base<UIFrontEndScreen>();
    FIELD(m_tabs).Required();
    FIELD(m_slotBar);
    FIELD(m_slots);
    FIELD(m_selectedSlotLabel).Required();
    FIELD(m_liveriesRoot);
    FIELD(m_customisationRoot);
    FIELD(m_customisationRootSimple);
    FIELD(m_randomizeButton);
    FIELD(m_toggleLiveriesButton).Required();
    FIELD(m_toggleLiveriesButtonText).Required();
    FIELD(m_toggleModeButtonText).Required();
    FIELD(m_photoCompetitionBranding);
    FIELD(m_cancelButton).Required();
    FIELD(m_finishedButton).Required();
    FIELD(m_unlockButton).Required();
    FIELD(m_unlockButtonText).Required();
    FIELD(m_bonusStatPanel);
    FIELD(m_bonusStatInfo).Required();
    FIELD(m_liveryList).Required();
    FIELD(m_primaryColorList).Required();
    FIELD(m_simpleColorList).Required();
    FIELD(m_trimColorList).Required();
    FIELD(m_emblemList).Required();
    FIELD(m_detailColorList).Required();
    FIELD(m_detailPatternList).Required();
    FIELD(m_detailLayoutList).Required();
    FIELD(m_buttonThumbnailMainColor).Required();
    FIELD(m_buttonThumbnailDetailColor).Required();
    FIELD(m_buttonThumbnailTrimColor).Required();
    FIELD(m_buttonThumbnailEmblemImage).Required();
    FIELD(m_buttonThumbnailPatternImage).Required();
    FIELD(m_buttonThumbnailLayoutImage).Required();
    FIELD(m_debugTexture);
    FIELD(m_cantUnlockDialogDefinition).Required();
    FIELD(m_fullKnightWarningDialogDefinition);
    FIELD(m_randomiseConfirmDialogDefinition);
    FIELD(m_youMustChangeSomethingDialogDefinition);
    FIELD(m_cancelConfirmDialog);
    OPERATION(OnTabSelected);
    OPERATION(CancelButtonPressed);
    OPERATION(FinishButtonPressed);
    OPERATION(RefreshButtonPresses);
    OPERATION(RandomizeKnight);
    OPERATION(ConfirmRandomizeKnight);
    OPERATION(ConfirmCancelAndLooseChanges);
    OPERATION(ToggleModeButtonPressed);
    OPERATION(ToggleLiveriesButtonPressed);
    OPERATION(OnCancelUnlock);
}

// Coming

void UIScreen_Customisation::BeginEnter() {
    UIFrontEndScreen::BeginEnter();
    // Has to come before TakeWorkingCopy, which replaces this snapshot with the saved one when a
    // preview is resumed. On a fresh visit BeginCurrentTab(false) takes another.
    m_tabRevertKnightState = customisation::Wargear().CreateCustomizationSnapshot();
    const std::shared_ptr<CustomisationPreviewStateInfo> before = TakeWorkingCopy();
    // The copy must be filled before it takes the active place, since TakeWorkingCopy reads the
    // active state and would otherwise copy the new knight from itself.
    customisation::Data().SetActiveKnightState(m_customisationKnightState, true);
    // Only now: a preview may be of another family than the player's own knight.
    if (FrontEnd* frontEnd = FrontEnd::GetInstance()) frontEnd->SetupKnight(FEKnightLocation::Default, nullptr, true);

    m_selectedSlot = m_lastSlotSelected = ItemSlot::None;
    // While this is set, OnTabSelected skips CheckForUnlocks, so setting up the tabs neither plays
    // a button sound nor reverts a choice that has just been restored.
    m_firstTimeInit = true;
    m_isDone = false;
    ShowFlow();
    if (before) {
        Resume(*before);
    } else {
        // Store first, then keep: KeepOwnScheme copies what this call has stored. A resumed
        // preview skips both, so a cancel after the detour still goes back to the scheme from
        // before it.
        customisation::Wargear().UpdateStoredCustomisableLivery();
        customisation::KeepOwnScheme();
        ChooseFirstTab();
        m_tabs->SelectTab(static_cast<int>(m_selectedTab), false);
        BeginCurrentTab(false);
    }
    // ShowSlot moves the camera only when the slot changes, and m_selectedSlot is already None
    // here, so the view of the whole knight has to be asked for by hand.
    if (FrontEnd* frontEnd = FrontEnd::GetInstance(); frontEnd && m_lastSlotSelected == ItemSlot::None)
        frontEnd->ChangeCamera("ItemSlot_None", false);
    // The tab has already shown this slot, so this normally just refreshes the slot buttons. That
    // matters on a resume: beginning the tab again would drop the restored snapshot.
    OnSlotSelected(m_lastSlotSelected, false);
    // Treats the list's present selection as a fresh tap, which works out the pending choice anew
    // from the item's current unlock state. A lock lifted while the player was away therefore no
    // longer counts.
    OnSelectionTapped(true);
    UpdateBonusStatInfo();
    // Copied after OnSelectionTapped, which marks the slot as painted, so that mark is part of the
    // entry look. A resumed preview gets none, because it may already hold changes that a cancel
    // should ask about.
    m_lookOnEntry = before ? nullptr : std::make_shared<KnightState>(*m_customisationKnightState);
    m_firstTimeInit = false;
    m_warnBeforeRandomising = true;
    SceneUtil::SetActive(m_debugTexture, false);
}

std::shared_ptr<CustomisationPreviewStateInfo> UIScreen_Customisation::TakeWorkingCopy() {
    m_customisationKnightState = std::make_shared<KnightState>();
    m_customisationKnightState->CopyFrom(*customisation::Data().GetActiveKnightState());

    const std::shared_ptr<KnightState> saved = customisation::KnightLeftOpen();
    // Cleared before the checks below, so a kept preview is considered for one entry at most,
    // whether it is taken up or turned down. The local pointer keeps it alive until the function
    // ends.
    customisation::Kept().s_savedCustomisationKnightState = nullptr;
    // A livery to present, and a contest without liveries, begin anew.
    if (!saved || InLiveryUnlockedFirstTimeFlow() || (InPhotoCompetitionFlow() && saved->HasSpecialLiveryEquipped()))
        return nullptr;
    // Only the look: the player may have come by way of other wargear.
    m_customisationKnightState->CopyCustomisationFrom(*saved);
    // This snapshot dates from before the pending choice. One taken now would contain that choice,
    // and a revert would no longer undo it.
    m_tabRevertKnightState = saved->m_CustomisationPreviewState->m_tabRevertKnightState;
    return saved->m_CustomisationPreviewState;
}

void UIScreen_Customisation::Resume(const CustomisationPreviewStateInfo& before) {
    m_selectedTab = before.m_selectedTab;
    m_LockedSelection = before.m_lockedSelection;
    m_lastSlotSelected = before.m_selectedSlot;
    m_tabs->SelectTab(static_cast<int>(m_selectedTab), false);
    // True, because the pending choice and the snapshot have just been restored and a plain start
    // of the tab would wipe both.
    BeginCurrentTab(true);
}

void UIScreen_Customisation::ShowFlow() {
    // ChooseFirstTab reads this flag, so ShowFlow has to run before it.
    m_firstVisitToScreen = UIActions::GetCustomiseScreenMode() == CustomiseScreenMode::NoExit;
    m_cancelButton->SetInteractable(!m_firstVisitToScreen);
    // The first visit is over with a look at another page, and must not lead back to the naming then.
    if (m_firstVisitToScreen) ZRUIScreenManager::GetInstance().SetBackScreen(*this, "Home");
    if (m_cancelButton->m_textLabel)
        m_cancelButton->m_textLabel->SetText(
            GameText::Get(InPhotoCompetitionFlow() ? "STR_BACK" : "STR_REVERTANDEXIT"));
    SceneUtil::SetActive(m_photoCompetitionBranding, NakamaSalesManager::IsServerTimedEventActive(
                                                         NakamaSalesManager::TimedEventTypes::XJPhotoComp));
}

// The cases are tried in order: a worn or newly unlocked livery opens the livery tab, and just
// after that do the first visit and the remembered mode count. A first visit with a livery on thus
// returns before it can switch simple mode on. In the photo contest the livery is taken off first,
// as UpdateButtonBar disables the livery button there.
void UIScreen_Customisation::ChooseFirstTab() {
    if (m_customisationKnightState->HasSpecialLiveryEquipped() && InPhotoCompetitionFlow()) PutOwnSchemeBackOn();
    const bool inLivery = m_customisationKnightState->HasSpecialLiveryEquipped() && !InPhotoCompetitionFlow();
    if (inLivery || InLiveryUnlockedFirstTimeFlow()) {
        m_selectedTab = Tab::Liveries;
        return;
    }
    // A reference into the kept state, so the simple mode set by a first visit still holds on the
    // next one, until the player toggles it.
    bool& simpleMode = customisation::Kept().s_simpleMode;
    if (m_firstVisitToScreen) {
        customisation::Data().GetUnlockDefs().RefreshUnlocksSeen();
        simpleMode = true;
    }
    m_selectedTab = simpleMode ? Tab::SimpleMode : Tab::PrimaryPaint;
}

// The counterpart of UpdateStoredCustomisableLivery, which saved the scheme before a livery
// covered it. The model is activated again because the livery may have used another mesh.
void UIScreen_Customisation::PutOwnSchemeBackOn() {
    customisation::Wargear().ApplyStoredCustomisableLivery();
    customisation::ShowModelOf(customisation::Data().GetActiveKnightState());
}

// Tabs

void UIScreen_Customisation::OnTabSelected(int tab) {
    // Runs while m_selectedTab is still the old tab. A pending choice is undone with that tab's
    // snapshot before BeginCurrentTab takes a new one for the next tab.
    if (!m_firstTimeInit) CheckForUnlocks(false);
    // An index below zero or above DetailLayout is ignored, and the tab that was open simply
    // begins again.
    if (tab >= 0 && tab <= static_cast<int>(Tab::DetailLayout)) m_selectedTab = static_cast<Tab>(tab);
    BeginCurrentTab(false);
}

// With false, the present look becomes the one to revert to and the pending choice is forgotten.
// Callers must therefore have reverted or applied an unpaid choice beforehand, or it would slip
// into the snapshot as if it were settled.
void UIScreen_Customisation::BeginCurrentTab(bool preserveLockedSelectionAndRevertState) {
    SceneUtil::SetActive(m_liveriesRoot, m_selectedTab == Tab::Liveries);
    SceneUtil::SetActive(m_customisationRootSimple, m_selectedTab == Tab::SimpleMode);
    SceneUtil::SetActive(m_customisationRoot, m_selectedTab != Tab::Liveries && m_selectedTab != Tab::SimpleMode);
    if (!preserveLockedSelectionAndRevertState) {
        m_tabRevertKnightState = customisation::Wargear().CreateCustomizationSnapshot();
        m_LockedSelection.reset();
    }
    UpdateBonusStatInfo();
    // The slot comes before the lists, since PopulateTab looks up the current colour by
    // m_selectedSlot. The button bar comes last and reads the pending choice as it now stands.
    SelectSlotOfTab();
    PopulateTab();
    UpdateButtonBar();
}

// Tabs without a slot bar work on the whole knight, so they show None but leave m_lastSlotSelected
// alone. A slot picked on PrimaryPaint is thus still picked on DetailPaint, even after a look at
// the trim in between.
void UIScreen_Customisation::SelectSlotOfTab() {
    m_hasSlotBar = m_selectedTab == Tab::PrimaryPaint || m_selectedTab == Tab::DetailPaint;
    SceneUtil::SetActive(m_slotBar, m_hasSlotBar);
    m_selectedSlotLabel->Object().SetActive(m_hasSlotBar);
    ShowSlot(m_hasSlotBar ? m_lastSlotSelected : ItemSlot::None);
}

void UIScreen_Customisation::PopulateTab() {
    const WargearDatabase* catalogue = WargearDatabase::GetInstance();
    if (!catalogue) return;
    const KnightState& knight = *m_customisationKnightState;
    const WargearLiveryData& scheme = customisation::Scheme();
    const auto palette = [&](WargearColorUsage usage) { return catalogue->GetSortedPalette(usage); };
    switch (m_selectedTab) {
    case Tab::PrimaryPaint:
        return m_primaryColorList->PopulateList(palette(WargearColorUsage::Primary),
                                                knight.GetCurrentPrimaryColor(m_selectedSlot));
    // Simple mode has no slot bar, so m_selectedSlot is None here and the colour looked up is that
    // of the whole knight.
    case Tab::SimpleMode:
        return m_simpleColorList->PopulateList(palette(WargearColorUsage::Primary),
                                               knight.GetCurrentPrimaryColor(m_selectedSlot));
    case Tab::TrimPaint:
        return m_trimColorList->PopulateList(palette(WargearColorUsage::Trim), knight.GetCurrentTrimColor());
    case Tab::DetailPaint:
        return m_detailColorList->PopulateList(palette(WargearColorUsage::Secondary),
                                               knight.GetCurrentSecondaryColor(m_selectedSlot));
    case Tab::Emblems:
        return m_emblemList->PopulateList(WargearDatabase::GetSortedTextureList(catalogue->GetEmblems()),
                                          catalogue->GetEmblem(knight.m_currentEmblem));
    case Tab::DetailPattern:
        return m_detailPatternList->PopulateList(WargearDatabase::GetSortedTextureList(scheme.m_patternMaps),
                                                 scheme.GetPattern(knight.m_currentPattern));
    case Tab::DetailLayout:
        return m_detailLayoutList->PopulateList(WargearDatabase::GetSortedTextureList(scheme.m_patternLayouts),
                                                scheme.GetPatternLayout(knight.m_currentPatternLayout));
    case Tab::Liveries:
        customisation::ShowModelOf(customisation::Data().GetActiveKnightState());
        // Only noted here, because the list is filled by the next statement. The choosing is left
        // to ScrollToUnlockedLivery, which runs from Process.
        if (InLiveryUnlockedFirstTimeFlow()) customisation::Kept().m_needToScrollToUnlockedLivery = true;
        return m_liveryList->PopulateList(catalogue->GetLiveriesForCustomisationScreen(),
                                          knight.GetEquippedSpecialLivery());
    }
}

// The order matters. An unpaid choice is undone first, then a livery gives way to the player's own
// scheme, and the slot is reset before BeginCurrentTab reads it. Pressed on the livery tab while
// simple mode is off, it turns the mode on and lands on SimpleMode, not back on PrimaryPaint.
void UIScreen_Customisation::ToggleModeButtonPressed() {
    CheckForUnlocks(false);
    if (m_selectedTab == Tab::Liveries) PutOwnSchemeBackOn();
    bool& simpleMode = customisation::Kept().s_simpleMode;
    simpleMode = !simpleMode;
    m_selectedTab = simpleMode ? Tab::SimpleMode : Tab::PrimaryPaint;
    m_tabs->SelectTab(static_cast<int>(m_selectedTab), false);
    m_lastSlotSelected = ItemSlot::None;
    BeginCurrentTab(false);
}

void UIScreen_Customisation::ToggleLiveriesButtonPressed() {
    CheckForUnlocks(false);
    if (m_selectedTab == Tab::Liveries) {
        PutOwnSchemeBackOn();
        m_selectedTab = customisation::Kept().s_simpleMode ? Tab::SimpleMode : Tab::PrimaryPaint;
        m_tabs->SelectTab(static_cast<int>(m_selectedTab), false);
        m_lastSlotSelected = ItemSlot::None;
    } else {
        Log::Info(fmt::format("CurrentTab = {}", EnumName(m_selectedTab)));
        // Saves the painted scheme before a livery can cover it, so PutOwnSchemeBackOn has
        // something to return to. CheckForUnlocks has already run, so an unpaid colour is not
        // saved along with it.
        customisation::Wargear().UpdateStoredCustomisableLivery();
        m_selectedTab = Tab::Liveries;
    }
    BeginCurrentTab(false);
}

// Slots

void UIScreen_Customisation::OnSlotButtonClicked(ItemSlot slot) {
    const bool inSeveralColors =
        m_buttonThumbnailMainColor->GetColorCount() > 1 || m_buttonThumbnailDetailColor->GetColorCount() > 1;
    // Picking the whole knight warns that it wears more than one colour. The counts come from the
    // thumbnails: one main and two detail colours bring up the dialog, one of each does not. The
    // slot is selected in either case, without waiting for an answer.
    if (slot == ItemSlot::None && inSeveralColors) UIActions::RequestDialog(m_fullKnightWarningDialogDefinition);
    OnSlotSelected(slot, false);
}

void UIScreen_Customisation::OnSlotSelected(ItemSlot slot, bool skipUnlockCheck) {
    // CheckForUnlocks(false) returns false, so it does not hold up the change. It is called to
    // undo a pending choice before the tab begins for the new slot.
    if (slot != m_selectedSlot && (skipUnlockCheck || !CheckForUnlocks(false))) {
        if (m_hasSlotBar) m_lastSlotSelected = slot;
        BeginCurrentTab(false);
    }
    // Uses m_selectedSlot and not the argument, because a tab without a slot bar has just set it
    // to None whatever was asked for.
    ShowSlot(m_selectedSlot);
}

void UIScreen_Customisation::ShowSlot(ItemSlot slot) {
    // The exchange stores the new slot and compares the old one in a single step, so
    // m_selectedSlot is set even when the camera stays put. It stays for an unchanged slot and for
    // weapons.
    if (std::exchange(m_selectedSlot, slot) != slot && !InventoryItem::SlotIsWeapon(slot))
        if (FrontEnd* frontEnd = FrontEnd::GetInstance())
            frontEnd->ChangeCamera(fmt::format("ItemSlot_{}", EnumName(slot)), false);
    ShowRandomizeButton();
    for (UICustomisationSlot* button : m_slots) {
        if (!button) continue;
        const bool selected = button->GetItemSlot() == m_selectedSlot;
        button->SetSelected(selected);
        if (selected) m_selectedSlotLabel->SetText(GameText::Get(button->GetSlotName()));
    }
}

// Randomising paints through ItemSlot::None, that is the whole knight, so the button is hidden
// while a single slot is selected.
void UIScreen_Customisation::ShowRandomizeButton() const {
    SceneUtil::SetActive(m_randomizeButton, m_selectedSlot == ItemSlot::None && m_selectedTab != Tab::Liveries &&
                                                !InPhotoCompetitionFlow());
}

// Choices

void UIScreen_Customisation::OnSelectionTapped(bool changed) {
    if (changed) {
        // Cleared first, because UnlockCheck sets a pending choice but does not remove one.
        // Without this, going from a locked colour to a free one would still ask for money.
        m_LockedSelection.reset();
        TakeSelection();
    } else if (m_LockedSelection) {
        // A second tap on the item that is already pending counts as a press of the button and
        // leads on to the purchase dialog.
        RefreshButtonPresses();
    }
    UpdateButtonBar();
    UpdateBonusStatInfo();
}

void UIScreen_Customisation::TakeSelection() {
    KnightState& knight = *m_customisationKnightState;
    // Applies the choice before checking its lock, so a locked item is seen on the knight while it
    // is pending. With nothing selected the slot is still marked as painted, but there is no lock
    // to check.
    const auto paint = [&](const auto* choice, auto apply) {
        if (choice) apply();
        knight.MarkAsPainted(m_selectedSlot);
        if (choice) UnlockCheck(choice->m_unlockId, GameText::Get(choice->m_name));
    };
    switch (m_selectedTab) {
    case Tab::PrimaryPaint:
    case Tab::SimpleMode: {
        const auto& list = m_selectedTab == Tab::SimpleMode ? *m_simpleColorList : *m_primaryColorList;
        const WargearColor* color = list.GetSelection();
        paint(color, [&] { knight.SetPrimaryColor(m_selectedSlot, color); });
        // UnlockCheck has run inside paint by now, so this tells a settled colour from a mere
        // preview. A colour that is still pending does not count for the quest.
        if (!m_LockedSelection) customisation::ReportPainted();
        break;
    }
    case Tab::TrimPaint: {
        const WargearColor* color = m_trimColorList->GetSelection();
        paint(color, [&] { knight.m_currentTrimColor = color->m_id; });
        break;
    }
    case Tab::Emblems: {
        const WargearTextureListEntry* emblem = m_emblemList->GetSelection();
        paint(emblem, [&] { knight.m_currentEmblem = emblem->m_id; });
        break;
    }
    case Tab::DetailPaint: {
        const WargearColor* color = m_detailColorList->GetSelection();
        paint(color, [&] { knight.SetSecondaryColor(m_selectedSlot, color); });
        break;
    }
    case Tab::DetailPattern:
        // Unlike colours and emblems, a missing pattern or layout skips the whole step, so the
        // slot is not marked as painted either.
        if (const WargearTextureListEntry* pattern = m_detailPatternList->GetSelection())
            paint(pattern, [&] { knight.m_currentPattern = pattern->m_id; });
        break;
    case Tab::DetailLayout:
        if (const WargearTextureListEntry* layout = m_detailLayoutList->GetSelection())
            paint(layout, [&] { knight.m_currentPatternLayout = layout->m_id; });
        break;
    case Tab::Liveries: OnLiverySelected(); break;
    }
}

void UIScreen_Customisation::OnLiverySelected() {
    const WargearLiveryData* livery = m_liveryList->GetSelection();
    if (!livery) return;
    KnightState& knight = *m_customisationKnightState;
    // Read before the livery goes on, as applying it may change the mesh. The model is activated
    // again just when the livery's mesh differs from this one.
    const KnightModel::MeshType before = knight.m_knightMesh;
    if (livery->m_type == WargearLiveryType::Customizable) {
        customisation::Wargear().ApplyStoredCustomisableLivery();
        knight.ApplyCustomisableLivery(true);
    } else {
        knight.ApplySpecialLivery(livery->m_id);
        knight.ApplyAutomatedColoring();
    }
    if (before != livery->m_knightModelMeshType) customisation::ShowModelOf(m_customisationKnightState);
    UnlockCheck(livery->m_unlockId, GameText::Get(livery->m_name));
}

// A pending choice can be in state Unlocked, which then means that a fee for putting it on is due.
// With m_applyCost 50, an item already unlocked becomes pending without a valid subscription and
// is free with one. The subscription waives that fee alone; an item still locked is pending either
// way.
void UIScreen_Customisation::UnlockCheck(const std::string& id, std::string dispName) {
    UnlockDef& def = customisation::Data().GetUnlockDefs().GetUnlockDef(id);
    const UnlockState state = def.GetUnlockState();
    const bool feeDue = def.m_applyCost > 0 && !ZRStoreManager::IsSubscriptionValid();
    if (state != UnlockState::Unlocked || feeDue)
        m_LockedSelection = CustomisationLockedSelection{state, id, std::move(dispName)};
    def.MarkAsSeen();
}

// The pending choice

bool UIScreen_Customisation::CheckForUnlocks(bool showDialog) {
    // The flag picks between two jobs. True asks the player to pay and returns whether a dialog
    // has taken over; false plays the sound, undoes a pending choice and returns false.
    if (showDialog) return m_LockedSelection && AskForPurchase();
    // Chosen before the revert, which clears the pending choice and with it the reason for the
    // denied sound.
    ZRAudio::PlayUIButtonSound(m_LockedSelection ? EUIButtonAudio::Denied : EUIButtonAudio::Nav);
    if (m_LockedSelection) RevertKnightChanges();
    return false;
}

// The old look goes back on first, so that BeginCurrentTab takes its new snapshot from it and
// fills the list with the restored item selected.
void UIScreen_Customisation::RevertKnightChanges() {
    customisation::Wargear().ApplyCustomisationState(*m_tabRevertKnightState, false);
    BeginCurrentTab(false);
}

// Needs a pending choice, which CheckForUnlocks tests for. Returns true when a dialog is up and
// the caller must stop, and false when the look may be applied without paying.
bool UIScreen_Customisation::AskForPurchase() {
    const CustomisationLockedSelection pending = *m_LockedSelection;
    UnlockDef& def = customisation::Data().GetUnlockDefs().GetUnlockDef(pending.m_id);
    Purchase purchase{pending.m_id, def.m_hardCurrency, def.m_softCurrency, 0};
    std::string question;
    int hard = def.m_hardCurrency;
    int soft = def.m_softCurrency;
    switch (pending.m_state) {
    case UnlockState::ProgressLocked:
        m_cantUnlockDialogDefinition->SetExtendedMessage(def.GetLongProgressLockedText(pending.m_dispName));
        UIActions::RequestDialog(m_cantUnlockDialogDefinition);
        return true;
    case UnlockState::CurrencyLocked:
        question = GameText::Format("STR_UNLOCKITEMFORCURRENCY", pending.m_dispName,
                                    GameText::GetDualCurrencyString(hard, soft));
        break;
    case UnlockState::Unlocked: {
        // The knight already wears exactly this look, so no fee is asked for putting it on again.
        if (m_knightUnchangedPrompt) return false;
        purchase.m_applyCost = def.m_applyCost;
        // The fee is paid in the currency the item was priced in, which is settled before the two
        // amounts are overwritten. An item at 20 hard with a fee of 5 costs 5 hard and 0 soft; one
        // at 300 soft with a fee of 50 costs 0 hard and 50 soft.
        const ECurrencyType currency = hard > 0 ? ECurrencyType::Hard : ECurrencyType::Soft;
        question = GameText::Format("STR_APPLYITEMFORCURRENCY", pending.m_dispName,
                                    GameText::GetCurrencyString(currency, def.m_applyCost));
        hard = currency == ECurrencyType::Hard ? def.m_applyCost : 0;
        soft = currency == ECurrencyType::Soft ? def.m_applyCost : 0;
        break;
    }
    }
    // The callback carries the purchase by value and no pointer to the screen, which may be
    // unloaded by the time the money arrives. The question already names the price, hence
    // dontAppendCost.
    UIActions::SpendCurrency(question, false, hard, soft, 0, [purchase] { PurchaseSuccessful(purchase); },
                             {.forceConfirmation = true, .dontAppendCost = true});
    return true;
}

// Reaches the screen through s_instance, as it may run without one. If the player is on the page
// but looking at another choice, the item is unlocked and nothing is put on.
void UIScreen_Customisation::PurchaseSuccessful(const Purchase& purchase) {
    UnlockDef& def = customisation::Data().GetUnlockDefs().GetUnlockDef(purchase.m_id);
    def.MarkAsUnlocked();
    def.MarkAsSeen();
    customisation::Data().RequestSaveGame();
    // The money may have come so late that the player is elsewhere, or looks at another choice.
    if (!s_instance || customisation::Data().GetActiveKnightState() != s_instance->m_customisationKnightState)
        PutOnFromAfar(purchase.m_id);
    else if (customisation::IsPending(s_instance->m_LockedSelection, purchase.m_id))
        s_instance->ApplyKnightChanges();

    // Follows the same rule as AskForPurchase, so the report names the currency that was asked
    // for. A fee, when there is one, is the price: a fee of 5 on an item at 20 hard is reported as
    // 5 hard.
    const ECurrencyType currency = purchase.m_hardCurrencyCost > 0 ? ECurrencyType::Hard : ECurrencyType::Soft;
    const int price = purchase.m_applyCost > 0          ? purchase.m_applyCost
                      : currency == ECurrencyType::Hard ? purchase.m_hardCurrencyCost
                                                        : purchase.m_softCurrencyCost;
    ZRDeltaDNAProducts received;
    received.AddItem(AnalyticsHelper::CreateCustomisationItem(def));
    Analytics::GetCastedInstance().RecordEvent_Transaction(
        AnalyticsHelper::CreatePurchaseTransaction("Customisation", purchase.m_id, currency, price, received), false);
}

// For a player without the money, who has gone to the shop for it.
void UIScreen_Customisation::PutOnFromAfar(std::string_view id) {
    const std::shared_ptr<KnightState> preview = customisation::KnightLeftOpen();
    // Exit gives every knight it keeps a preview state, so that pointer needs no test of its own.
    // The id must match, since the payment may be for something other than what the kept knight
    // has pending.
    if (!preview || !customisation::IsPending(preview->m_CustomisationPreviewState->m_lockedSelection, id)) return;
    customisation::WearLookOf(*preview);
    customisation::ShowModelOf(customisation::Data().GetActiveKnightState());
    // The look is worn now. If it were kept, the next visit would resume it instead of starting
    // from the knight as it is.
    customisation::Kept().s_savedCustomisationKnightState = nullptr;
    if (BackEnd* backEnd = BackEnd::GetInstance()) backEnd->TriggerKnightProfileSend();
}

void UIScreen_Customisation::RefreshButtonPresses() {
    if (m_finishedButton->IsSemiInteractible() && m_knightUnchangedPrompt)
        return UIActions::RequestDialog(m_youMustChangeSomethingDialogDefinition);
    if (!CheckForUnlocks(true)) {
        // Comes before ApplyKnightChanges, whose WearLookOf copies the stored scheme as the one to
        // return to. On the livery tab it is skipped, or the livery would overwrite the player's
        // own scheme.
        if (m_selectedTab != Tab::Liveries) customisation::Wargear().UpdateStoredCustomisableLivery();
        Analytics::GetCastedInstance().RecordEvent_Customisation(*m_customisationKnightState);
        ApplyKnightChanges();
        customisation::Data().RequestSaveGame();
        HearOfHeresy();
        if (m_selectedTab == Tab::Liveries) GoToCorrectScreen(true);
    }
    // Reached on both paths, so a save requested earlier is dealt with even when a dialog has held
    // up the choice.
    customisation::Data().SaveGameIfRequired();
}

// The crew has its say when the knight takes on the shape of an enemy.
void UIScreen_Customisation::HearOfHeresy() const {
    const KnightModel::MeshType mesh = m_customisationKnightState->m_knightMesh;
    if (mesh == KnightModel::MeshType::VezidIverod || mesh == KnightModel::MeshType::VardrethKnight)
        UIActions::RequestDialog(ZRUIDialogManager::GetListedDialog("UIDialog_VezidIverodHeresy"));
}

void UIScreen_Customisation::ApplyKnightChanges() {
    customisation::WearLookOf(*m_customisationKnightState);
    // Once a look has been put on, the one from entry no longer says whether there is something to
    // lose. CancelButtonPressed then compares with the main knight alone.
    m_lookOnEntry = nullptr;
    BeginCurrentTab(false);
}

// The buttons below, and what else tells of the look

void UIScreen_Customisation::UpdateButtonBar() {
    // Cleared on each update because ShowUnlockButton sets it in just one of its cases, and a
    // stale true would let AskForPurchase skip a fee that is due.
    m_knightUnchangedPrompt = false;
    m_finishedButton->Object().SetActive(!m_LockedSelection);
    m_unlockButton->Object().SetActive(m_LockedSelection.has_value());
    if (m_LockedSelection) ShowUnlockButton();

    const bool simple = customisation::Kept().s_simpleMode;
    m_toggleLiveriesButtonText->SetText(
        GameText::Get(m_selectedTab == Tab::Liveries ? "STR_CUSTOMISE" : "STR_LIVERIES"));
    m_toggleModeButtonText->SetText(GameText::Get(simple ? "STR_ADVANCED" : "STR_SIMPLE"));
    m_toggleLiveriesButton->SetInteractable(!InPhotoCompetitionFlow());
    // Patterns and layouts are drawn in the second colour, so their tabs stay out of reach until
    // one is assigned.
    const bool hasDetails = customisation::Data().GetActiveKnightState()->IsSecondaryColorAssigned();
    for (const Tab tab : {Tab::DetailPattern, Tab::DetailLayout})
        m_tabs->SetButtonInteractable(static_cast<int>(tab), hasDetails);
    UpdateThumbnails();
}

void UIScreen_Customisation::ShowUnlockButton() {
    const UnlockDef& def = customisation::Data().GetUnlockDefs().GetUnlockDef(m_LockedSelection->m_id);
    m_unlockButton->SetInteractable(true);
    // A choice locked by progress cannot be bought, but its button stays interactable because
    // pressing it brings up the requirements.
    m_unlockButton->SetSemiInteractible(m_LockedSelection->m_state == UnlockState::ProgressLocked);
    switch (m_LockedSelection->m_state) {
    case UnlockState::ProgressLocked: m_unlockButtonText->SetText(GameText::Get("STR_SEE_REQUIREMENTS")); break;
    case UnlockState::CurrencyLocked:
        m_unlockButtonText->SetText(GameText::Format(
            "STR_UNLOCK_SELECTION_WITH_COST", GameText::GetDualCurrencyString(def.m_hardCurrency, def.m_softCurrency)));
        break;
    case UnlockState::Unlocked: {
        // For an unlocked item with a fee, the look may be the one already worn. The finish button
        // then takes the place of the unlock button, as there is nothing to pay for.
        m_knightUnchangedPrompt = m_customisationKnightState->IsCustomisationEqualTo(customisation::OwnKnight());
        if (m_knightUnchangedPrompt) {
            m_finishedButton->SetInteractable(true);
            m_finishedButton->SetSemiInteractible(false);
            m_finishedButton->Object().SetActive(true);
            m_unlockButton->Object().SetActive(false);
            break;
        }
        const ECurrencyType currency = def.m_hardCurrency > 0 ? ECurrencyType::Hard : ECurrencyType::Soft;
        m_unlockButtonText->SetText(
            GameText::Format("STR_SELECTION_APPLY_SELECTION", GameText::GetCurrencyString(currency, def.m_applyCost)));
        break;
    }
    }
}

void UIScreen_Customisation::UpdateThumbnails() const {
    // Runs before the thumbnails are refreshed, so that they read the colours it has filled in.
    customisation::Wargear().ApplyAutomatedColoring();
    for (UICustomisationPaintButtonThumbnail* thumbnail :
         {m_buttonThumbnailMainColor.Get(), m_buttonThumbnailDetailColor.Get(), m_buttonThumbnailTrimColor.Get()})
        thumbnail->Refresh(*m_customisationKnightState);
    const KnightState& active = *customisation::Data().GetActiveKnightState();
    const WargearLiveryData& scheme = customisation::Scheme();
    if (const WargearDatabase* catalogue = WargearDatabase::GetInstance())
        m_buttonThumbnailEmblemImage->Refresh(catalogue->GetEmblem(active.m_currentEmblem));
    m_buttonThumbnailPatternImage->Refresh(scheme.GetPattern(active.m_currentPattern));
    m_buttonThumbnailLayoutImage->Refresh(scheme.GetPatternLayout(active.m_currentPatternLayout));
}

void UIScreen_Customisation::UpdateBonusStatInfo() const {
    EItemEffectType effect = EItemEffectType::None;
    float percent = 0;
    float duration = 0;
    std::string labelID;
    const bool hasBonus = customisation::Wargear().GetCustomisationBonus(effect, percent, labelID, duration);
    SceneUtil::SetActive(m_bonusStatPanel, hasBonus);
    if (!hasBonus) return;
    // The bonus is a fraction and is cut to a whole percent, not rounded: 0.125 gives 12.5 and is
    // shown as 12.
    const auto value = static_cast<float>(Math::TruncateToInt(percent * 100));
    m_bonusStatInfo->SetText(GameText::Get(labelID) + "\n<#ffff00>" +
                             ItemEffects::GetInstance().GetFormattedEffectString(effect, value, duration));
}

void UIScreen_Customisation::ProcessEndToolTips() { m_finishedButton->SetHighlighted(true); }

void UIScreen_Customisation::RandomizeKnight() {
    // Asked until the player agrees once, since the flag falls in ConfirmRandomizeKnight.
    // BeginEnter raises it again for the next visit.
    if (m_warnBeforeRandomising) return UIActions::RequestDialog(m_randomiseConfirmDialogDefinition);
    ConfirmRandomizeKnight();
}

void UIScreen_Customisation::ConfirmRandomizeKnight() {
    m_warnBeforeRandomising = false;
    const WargearDatabase* catalogue = WargearDatabase::GetInstance();
    if (!catalogue) return;
    KnightState& knight = *customisation::Data().GetActiveKnightState();
    const WargearLiveryData& scheme = customisation::Scheme();
    knight.SetPrimaryColor(ItemSlot::None, catalogue->GetRandomColor(WargearColorUsage::Primary));
    knight.SetSecondaryColor(ItemSlot::None, catalogue->GetRandomColor(WargearColorUsage::Secondary));
    knight.m_currentTrimColor = customisation::IdOf(catalogue->GetRandomColor(WargearColorUsage::Trim));
    knight.m_currentEmblem = customisation::IdOf(catalogue->GetRandomEmblem());
    knight.m_currentPattern = customisation::IdOf(scheme.GetRandomPattern());
    knight.m_currentPatternLayout = customisation::IdOf(scheme.GetRandomLayout());
    // Must happen before the tab begins again. OnTabSelected calls CheckForUnlocks, which would
    // take a choice left pending as a reason to undo the whole random look.
    m_LockedSelection.reset();
    const bool needsSecondColor = m_selectedTab == Tab::DetailPattern || m_selectedTab == Tab::DetailLayout;
    if (needsSecondColor && !knight.IsSecondaryColorAssigned()) {  // what is chosen there would not be seen
        m_lastSlotSelected = ItemSlot::None;
        // The other calls pass false and begin the tab themselves. This one leaves the argument
        // out and relies on the tab bar to report back to OnTabSelected.
        m_tabs->SelectTab(static_cast<int>(Tab::DetailPaint));
    } else {
        OnTabSelected(static_cast<int>(m_selectedTab));
    }
    customisation::ReportPainted();
    UpdateButtonBar();
}

// The livery that a dialog has just presented

bool UIScreen_Customisation::InPhotoCompetitionFlow() {
    const FrontEnd* frontEnd = FrontEnd::GetInstance();
    return frontEnd && frontEnd->IsInPhotoCompetitionFlow;
}

bool UIScreen_Customisation::InLiveryUnlockedFirstTimeFlow() {
    const FrontEnd* frontEnd = FrontEnd::GetInstance();
    return frontEnd && frontEnd->LiveryUnlockedFlow;
}

void UIScreen_Customisation::SetInLiveryUnlockedFirstTimeFlow(bool in) {
    if (FrontEnd* frontEnd = FrontEnd::GetInstance()) frontEnd->LiveryUnlockedFlow = in;
}

// Turns the unlock id held in LiveryUnlockedName into the id of the first livery that uses it. The
// result is empty without a front end, a catalogue or a match.
std::string UIScreen_Customisation::UnlockedLiveryName() {
    const FrontEnd* frontEnd = FrontEnd::GetInstance();
    const WargearDatabase* catalogue = WargearDatabase::GetInstance();
    if (!frontEnd || !catalogue) return {};
    for (const WargearLiveryData& livery : catalogue->GetLiveries())
        if (livery.m_unlockId == frontEnd->LiveryUnlockedName) return livery.m_id;
    return {};
}

void UIScreen_Customisation::ScrollToUnlockedLivery() {
    // Process calls this on every step, and the exchange lowers the flag as it reads it, so the
    // livery is selected once and the player can then choose freely.
    if (!std::exchange(customisation::Kept().m_needToScrollToUnlockedLivery, false)) return;
    SetInLiveryUnlockedFirstTimeFlow(false);
    const int index = FindIndexOfLivInLiveryList(UnlockedLiveryName());
    if (index >= 0) m_liveryList->OnItemSelected(index);
}

int UIScreen_Customisation::FindIndexOfLivInLiveryList(std::string_view liveryID) const {
    return m_liveryList->GeLivEntryIndexByID(liveryID);
}

Routine UIScreen_Customisation::ScrollLiveryListToWithDelay(float scrollPos, float delay) {
    co_await Wait::Seconds(delay);
    if (ScrollArea* area = m_liveryList->Object().GetBelow<ScrollArea>(Hidden::Include))
        area->SetVerticalPosition(scrollPos);
}

void UIScreen_Customisation::Process(float fTimeStep) {
    UIFrontEndScreen::Process(fTimeStep);
    ScrollToUnlockedLivery();
    // Comes last, so a livery chosen by ScrollToUnlockedLivery in this step is already on the
    // knight when it is refreshed.
    WargearManagers::Get(KnightInstance::Player).RefreshKnight();
}

// Going

void UIScreen_Customisation::CancelButtonPressed() {
    const KnightState& knight = *m_customisationKnightState;
    // Coming in has marked bare armour as painted, which is nothing to ask about.
    const bool untouched = m_lookOnEntry && knight.IsCustomisationEqualTo(*m_lookOnEntry);
    // Either match lets the player leave without a question. After a resume or an applied change
    // there is no entry look, and just the comparison with the main knight counts.
    if (untouched || knight.IsCustomisationEqualTo(customisation::OwnKnight())) return GoToCorrectScreen(false);
    UIActions::RequestDialog(m_cancelConfirmDialog);
}

void UIScreen_Customisation::ConfirmCancelAndLooseChanges() {
    customisation::ShowModelOf(customisation::Data().GetMainKnightState());
    // The working copy remains the active state until Exit, so it has to take the worn look back
    // as well.
    m_customisationKnightState->CopyCustomisationFrom(customisation::OwnKnight());
    GoToCorrectScreen(false);
}

void UIScreen_Customisation::FinishButtonPressed() {
    // This comparison and the next need the main knight as it was, so both come before
    // ApplyKnightChanges copies the new look onto it.
    if (customisation::OwnKnight().m_knightMesh != m_customisationKnightState->m_knightMesh) HearOfHeresy();
    if (!m_customisationKnightState->IsCustomisationEqualTo(customisation::OwnKnight()))
        Analytics::GetCastedInstance().RecordEvent_Customisation(*m_customisationKnightState);
    ApplyKnightChanges();
    GoToCorrectScreen(true);
}

void UIScreen_Customisation::GoToCorrectScreen(bool goingForwards) {
    customisation::Data().GetUnlockDefs().RefreshUnlocksSeen();
    customisation::Data().RequestSaveGame();
    // Tells Exit that the visit is over and no preview should be kept, so it has to be set before
    // any change of screen below.
    m_isDone = true;
    // The stored livery may have been overwritten during the visit, for instance on opening the
    // livery tab. Going back restores it from the copy made on entry or when a look was last put
    // on.
    if (!goingForwards)
        customisation::Wargear().GetStoredCustomisableLivery().CopyCustomisationFrom(*customisation::Kept().ownScheme);
    if (InPhotoCompetitionFlow()) return UIActions::GoToScreen(goingForwards ? "KnightPhoto" : "Home");
    switch (UIActions::GetCustomiseScreenMode()) {
    case CustomiseScreenMode::Normal: return UIActions::GoToPreviousScreen();
    case CustomiseScreenMode::NoExit: return UIActions::GoToScreen("Home");
    }
}

void UIScreen_Customisation::Exit() {
    GameData& data = customisation::Data();
    customisation::BetweenVisits& kept = customisation::Kept();
    kept.s_savedCustomisationKnightState = nullptr;
    // A preview is kept only for a detour. After a finish or a cancel m_isDone is set, and the
    // next visit starts from the worn look.
    if (!m_isDone && UIActions::IsExitingCustomisationTemporarily()) {
        // A separate knight with the look of this moment, as the working copy goes out of use with
        // the screen. The load count stored with it lets KnightLeftOpen turn it down after another
        // game is loaded.
        const auto saved = std::make_shared<KnightState>(*m_customisationKnightState);
        saved->m_CustomisationPreviewState = std::make_shared<CustomisationPreviewStateInfo>(
            CustomisationPreviewStateInfo{m_selectedTab, m_LockedSelection, m_tabRevertKnightState, m_selectedSlot});
        kept.s_savedCustomisationKnightState = saved;
        kept.savedGame = data.GetLoadCount();
    }

    data.SetActiveKnightState(nullptr, true);
    if (customisation::OwnKnight().m_knightMesh != m_customisationKnightState->m_knightMesh)
        customisation::ShowModelOf(data.GetMainKnightState());
    // The mode without an exit holds for one visit. GoToCorrectScreen has to read it earlier,
    // before this puts it back to normal.
    UIActions::SetCustomiseScreenMode(CustomiseScreenMode::Normal);
    if (BackEnd* backEnd = BackEnd::GetInstance()) backEnd->TriggerKnightProfileSend();
    UIFrontEndScreen::Exit();
}

// Another page may have come up in place of this one, which was then never entered, nor left. The copy would stay the
// player's knight, and wear nothing new.
void UIScreen_Customisation::Deinit() {
    GameData& data = customisation::Data();
    // After a proper Exit the copy is no longer active and nothing happens here. The comparison
    // also leaves alone a state that another page has since made active.
    if (data.GetActiveKnightState() == m_customisationKnightState) data.SetActiveKnightState(nullptr, true);
}
