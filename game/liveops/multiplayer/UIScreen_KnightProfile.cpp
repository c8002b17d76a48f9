#include "game/liveops/multiplayer/UIScreen_KnightProfile.h"

#include "engine/canvas/UIRect.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/tweeners/ZRTweener.h"
#include "game/foundation/text/GameText.h"
#include "game/foundation/text/ZRTextCycler.h"
#include "game/gamedata/hub/GameData.h"
#include "game/items/knight/KnightState.h"
#include "game/screens/knight/customisation/KnightProfile.h"
#include "game/screens/knight/customisation/KnightProfilePanels.h"
#include "game/screens/knight/wargear/WargearItemInfoPanel.h"
#include "game/shell/FrontEnd.h"
#include "game/shell/widgets/UICurrencyBar.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/screens/ZRUIScreenManager.h"

void UIScreen_KnightProfile::Describe(Fields<UIScreen_KnightProfile>& f) {
    f.Base<UIFrontEndScreen>();
    FIELD(m_friendInfo).Required();
    FIELD(m_strangerInfo).Required();
    FIELD(m_titleText).Required();
    FIELD(m_cyclingInfoString).Required();
    FIELD(m_statsPanel).Required();
    FIELD(m_loadoutRoot).Required();
    FIELD(m_loadoutTweener).Required();
    FIELD(m_itemSlots).Required();
    FIELD(m_selectedItemDetails).Required();
    FIELD(m_leftSideSlots).Required();
    FIELD(m_rightSideSlots).Required();
    FIELD(m_toggleLoadoutsButtonText).Required();
    OPERATION(ToggleLoadoutDisplay);
}

void UIScreen_KnightProfile::Enter() {
    s_instance = this;
    UIFrontEndScreen::Enter();
    const std::shared_ptr<KnightProfile>& profile = Kept().s_profile;
    if (!profile) return;  // the first frame leads back
    ShowWho(*profile);
    // The player's own is the knight itself, as only that one has the light of its lenses.
    const std::shared_ptr<KnightState> guest = profile->IsLocalPlayer() ? nullptr : profile->GetKnightState();
    if (FrontEnd* frontEnd = FrontEnd::GetInstance())
        frontEnd->SetupKnight(FEKnightLocation::OtherKnightProfile, guest, true);
    PopulateStatsPanel(*profile);
    m_selectedSlot = ItemSlot::None;
    RefreshSlots(m_selectedSlot);
    PlaceSlots();
    m_loadoutRoot->SetActive(Kept().s_viewingLoadouts);
    Kept().s_viewingLoadouts ? m_loadoutTweener->Skip() : m_loadoutTweener->Reset();
    UpdateToggleLoadoutsButton();
}

void UIScreen_KnightProfile::ShowWho(const KnightProfile& profile) {
    const bool isKnown = profile.IsLocalPlayer() || profile.GetFriend();
    m_friendInfo->Object().SetActive(isKnown);
    m_strangerInfo->Object().SetActive(!isKnown);
    (isKnown ? m_friendInfo : m_strangerInfo)->Show(profile);
    m_titleText->SetText(
        GameText::Get(profile.IsLocalPlayer() ? "STR_KNIGHT_PROFILE_YOUR_ASHREAVER" : "STR_KNIGHT_PROFILE"));
    m_cyclingInfoString->ClearStrings();
    for (const std::string& line : {profile.GetLastOnlineString(), profile.GetViewCountString()})
        if (!line.empty()) m_cyclingInfoString->AddString(line);
}

void UIScreen_KnightProfile::PopulateStatsPanel(const KnightProfile& profile) {
    m_statsPanel->PopulateStatsPanel(&profile.GetPlayerStats(), &profile.GetProfileStats());
}

void UIScreen_KnightProfile::PlaceSlots() {
    const float x = k_slotsXOfs169 + (k_slotsXOfs43 - k_slotsXOfs169) * FrontEnd::GetAspectModifier();
    m_leftSideSlots->SetAnchoredPosition({-x, m_leftSideSlots->AnchoredPosition().y});
    m_rightSideSlots->SetAnchoredPosition({x, m_rightSideSlots->AnchoredPosition().y});
}

void UIScreen_KnightProfile::RefreshSlots(ItemSlot selectedSlot) {
    if (!Kept().s_profile) return;
    const KnightState& knight = *Kept().s_profile->GetKnightState();
    for (const auto& slot : m_itemSlots) slot->Refresh(knight.GetEquippedItem(slot->GetSlotType()), selectedSlot);
    ShowItemDetails(selectedSlot != ItemSlot::None);
    if (selectedSlot != ItemSlot::None)
        m_selectedItemDetails->ShowItem(knight.GetEquippedItem(selectedSlot),
                                        WargearItemInfoPanel::TitleModes::SlotName);
}

// They take the place of the stats on the card.
void UIScreen_KnightProfile::ShowItemDetails(bool show) {
    m_selectedItemDetails->Object().SetActive(show);
    m_statsPanel->Object().SetActive(!show);
}

void UIScreen_KnightProfile::OnSlotTapped(ItemSlot slot) {
    m_selectedSlot = slot == m_selectedSlot ? ItemSlot::None : slot;
    RefreshSlots(m_selectedSlot);
}

void UIScreen_KnightProfile::ToggleLoadoutDisplay() {
    bool& viewing = Kept().s_viewingLoadouts;
    viewing = !viewing;
    if (viewing) {
        RefreshSlots(m_selectedSlot);
        m_loadoutRoot->SetActive(true);
    } else {
        ShowItemDetails(false);
    }
    m_loadoutTweener->Play(viewing);
    UpdateToggleLoadoutsButton();
}

void UIScreen_KnightProfile::UpdateToggleLoadoutsButton() {
    m_toggleLoadoutsButtonText->SetText(
        GameText::Get(Kept().s_viewingLoadouts ? "STR_VIEW_KNIGHT" : "STR_KNIGHT_PROFILE_VIEW_LOADOUT"));
}

// Back from the shop there is no profile left to show.
void UIScreen_KnightProfile::Process(float fTimeStep) {
    UIFrontEndScreen::Process(fTimeStep);
    // Once it has faded out, or its slots would still take taps.
    if (!Kept().s_viewingLoadouts && m_loadoutTweener->GetTweenValue() <= 0) m_loadoutRoot->SetActive(false);
    if (!Kept().s_profile && GetState() == ZRUIScreenState::Active) UIActions::GoToPreviousScreen();
}

void UIScreen_KnightProfile::Exit() {
    Kept().s_profile = nullptr;
    s_instance = nullptr;
    UIFrontEndScreen::Exit();
    const ZRUIScreen* next = ZRUIScreenManager::GetInstance().GetNextScreen();
    const std::string_view name = next ? std::string_view(next->GetName()) : "";
    FrontEnd* frontEnd = FrontEnd::GetInstance();
    if (frontEnd && name != "DailyChallenge") {
        frontEnd->ActivateKnight(GameData::GetInstance().GetActiveKnightState());
        frontEnd->SetupKnight(
            name == "Multiplayer_SelectOpponent" ? FEKnightLocation::Multiplayer : FEKnightLocation::Default, nullptr,
            true);
    }
    UICurrencyBar::EnableButtons(true);
}
