/*
 * Tells a story page by page. SetUp copies the script and pads it to whole pages, Open starts it,
 * and OnFrame moves it on: Delay spaces out the speakers of a page, Normal waits for a touch, and
 * WaitForClear waits for departing speakers before the next page or the end. m_popupIndex runs
 * through the whole script and m_focusIndex through the slots of one page; OpenNextPopup advances
 * both. At the end CloseAndClearIntervention starts whatever the popup asks for next and closes
 * the dialog.
 */
#include "game/shell/dialogs/UIDialog_StoryPopup.h"

#include "engine/assets/Assets.h"
#include "engine/canvas/Sprite.h"
#include "engine/canvas/UIRect.h"
#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/runtime/RealTime.h"
#include "game/hud/HUDMissionDialogPopup.h"
#include "game/hud/tutorials/TutorialCallOut.h"
#include "game/liveops/guidance/ZRInterventionSystem.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/shell/frontend/UIFrontEndScreen.h"
#include "game/shell/widgets/UICharacterPortraits.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/screens/ZRUIScreenManager.h"

namespace story_popup {
namespace {

constexpr float WaitTime = 0.2f;  // seconds between the speakers of one page

// A speaker is named by his id among the portraits, or by his picture.
std::shared_ptr<Sprite> FaceOf(const std::string& speaker) {
    // The portraits are tried first. An empty name that matches none of them gives no picture, as
    // for the entries added by padding.
    if (const UICharacterPortrait* known = UICharacterPortraits::GetInstance().FindById(speaker))
        return known->m_portrait;
    return speaker.empty() ? nullptr : Assets::Load<Sprite>("DialogueFaces/" + speaker);
}

}  // namespace
}  // namespace story_popup

void UIDialog_StoryPopup::Describe(Fields<UIDialog_StoryPopup>& f) {
    f.Base<ZRUIDialogBase>();
    FIELD(m_dialogPopup).Required();
    FIELD(m_dialogPopupAdjuster).Required();
    FIELD(m_continueHints).Required();
    FIELD(m_singlePopupPosition);
    OPERATION(TouchedScreen);
    OPERATION(CloseAndClearIntervention);
}

void UIDialog_StoryPopup::ThrowFakeStoryPopup(std::string_view messageStrID, std::string_view character) {
    auto* dialog = ZRUIDialogManager::GetListedDialog<UIDialog_StoryPopup>("UIDialog_StoryPopup");
    if (!dialog) return;
    InterventionPopup popup;
    ZRUICustomLayoutScene& scene = popup.CustomScene.emplace();
    scene.Name = "Temporary";
    scene.Layout = "OneCharacter";
    scene.Images = {std::string(character)};
    scene.Strings = {std::string(messageStrID)};
    // The listed dialog is filled before it is queued, so that Open finds the script in place.
    dialog->SetUp(popup);
    ZRUIDialogManager::QueueDialog(dialog, ZRUIDialogManager::BackgroundMode::Solid, 0);
}

void UIDialog_StoryPopup::OnCreated() {
    // Taken before OpenNextPopup first moves a popup, one entry per slot in the same order as
    // m_dialogPopup.
    for (const HUDMissionDialogPopup* popup : m_dialogPopup)
        m_slots.push_back({UIRect::Of(popup->Object()).AnchoredPosition()});
}

void UIDialog_StoryPopup::SetUp(const InterventionPopup& popup) {
    m_interventionPopup = popup;
    if (!popup.CustomScene) return;
    m_script = *popup.CustomScene;
    m_popupsPerPage = m_script.Layout == "TwoCharacter" ? 2 : 1;
    // Rounds up: 5 texts at two a page make (5 + 1) / 2 = 3 pages, so both lists are resized to 6
    // and the last text is empty. The code that reads a page relies on this and does not check the
    // length of either list.
    const size_t pages = (m_script.Strings.size() + m_popupsPerPage - 1) / m_popupsPerPage;
    m_script.Strings.resize(pages * m_popupsPerPage);
    m_script.Images.resize(pages * m_popupsPerPage);
    LoadVoices();
    if (IsOpen()) BeginTelling();  // its place in the old story means nothing in this one
}

void UIDialog_StoryPopup::LoadVoices() {
    const ZRAudio* audio = ZRAudio::GetInstance();
    if (m_script.AudioBank.empty() || !audio || audio->GetLoadedAudioBanks().contains(m_script.AudioBank)) return;
    if (const auto bank = Assets::Load<ZRAudioBank>("Audio/AudioBanks/VO/" + m_script.AudioBank + "_en_GB"))
        ZRAudio::LoadAudioBank(bank);
}

void UIDialog_StoryPopup::Open() {
    TutorialCallOut::CloseCurrent();
    ZRUIDialogBase::Open();
    BeginTelling();
}

void UIDialog_StoryPopup::BeginTelling() {
    for (HUDMissionDialogPopup* popup : m_dialogPopup) popup->Reset();
    m_popupIndex = m_focusIndex = 0;
    // An empty script goes straight to WaitForClear, from where OnFrame can end the dialog and
    // clear the intervention without a touch.
    if (HasMorePopups())
        OpenNextPopup();
    else
        m_state = State::WaitForClear;
}

void UIDialog_StoryPopup::Close() {
    for (HUDMissionDialogPopup* popup : m_dialogPopup) popup->Reset();  // it may be closed in the middle of a page
    ZRUIDialogBase::Close();
}

// Call it only while HasMorePopups holds and m_focusIndex is below m_popupsPerPage, as neither
// index is checked here.
void UIDialog_StoryPopup::OpenNextPopup() {
    const std::string& textID = m_script.Strings[m_popupIndex];
    HUDMissionDialogPopup& popup = *m_dialogPopup[m_focusIndex];
    m_dialogPopupAdjuster[m_focusIndex]->SetDialogueOn(!textID.empty());
    // The next text is read only if the page has another slot, and padding makes sure that it
    // exists. If it is empty, the first speaker gets the continue hint too.
    const bool speaksLast = m_focusIndex + 1 == m_popupsPerPage || m_script.Strings[m_popupIndex + 1].empty();
    m_continueHints[m_focusIndex]->SetActive(speaksLast);
    popup.Show({.portrait = story_popup::FaceOf(m_script.Images[m_popupIndex]),
                .textID = textID,
                .useRealTime = true,
                .audioBank = m_script.AudioBank,
                .voWaitsForAnimOut = true});

    // Starts from a stored position each time, so the offsets do not add up from page to page.
    Vec2 position = m_popupsPerPage == 1 ? m_singlePopupPosition : m_slots[m_focusIndex].originalPosition;
    if (m_focusIndex < m_interventionPopup.DialogOffset.size())
        position += m_interventionPopup.DialogOffset[m_focusIndex];
    UIRect::Of(popup.Object()).SetAnchoredPosition(position);

    ++m_popupIndex;
    // On a page of two, the first call raises the index to 1 and chooses Delay, the second raises
    // it to 2 and chooses Normal.
    m_state = ++m_focusIndex < m_popupsPerPage ? State::Delay : State::Normal;
    m_timer = story_popup::WaitTime;
}

void UIDialog_StoryPopup::TouchedScreen() {
    // The last slot of a page is opened last, so its text stands for the whole page.
    const bool canBeRead = m_dialogPopup[m_popupsPerPage - 1]->HasWrittenAll();
    if (IsOpen() && m_state == State::Normal && canBeRead) ClosePopups();
}

void UIDialog_StoryPopup::ClosePopups() {
    const bool isFinal = !HasMorePopups();
    for (size_t slot = 0; slot < m_popupsPerPage; ++slot) {
        // m_popupIndex already points at the next page, so taking off one page gives the same slot
        // on this one: after the first page of two, slot 1 compares images 3 and 1. On the final
        // page there is nothing at next, which is why isFinal is tested before each read.
        const size_t next = m_popupIndex + slot;
        m_slots[slot].continuing = !isFinal && m_script.Images[next] == m_script.Images[next - m_popupsPerPage];
        // A speaker who stays is not cleared, but his voice is still faded if he has no text on
        // the next page.
        if (!m_slots[slot].continuing) m_dialogPopup[slot]->Clear(isFinal);
        if (isFinal || m_script.Strings[next].empty()) m_dialogPopup[slot]->FadeVOAudio();
    }
    // The next page fills its slots from the first again; left as it is, the index would run past
    // them.
    m_focusIndex = 0;
    m_state = State::WaitForClear;
}

bool UIDialog_StoryPopup::HaveSpeakersLeft() const {
    // A speaker who stays is not cleared and need not become idle, so waiting for him could hold
    // up the page.
    for (size_t slot = 0; slot < m_popupsPerPage; ++slot)
        if (!m_slots[slot].continuing && !m_dialogPopup[slot]->IsIdle()) return false;
    return true;
}

void UIDialog_StoryPopup::OnFrame(float) {
    switch (m_state) {
    case State::Normal: break;
    case State::Delay:
        // Delay is entered with an index of at least 1, so this is the speaker just opened. The
        // pause starts counting once he is waiting.
        if (!m_dialogPopup[m_focusIndex - 1]->IsWaiting()) break;
        m_timer -= RealTime::deltaTime();
        if (m_timer < 0) OpenNextPopup();
        break;
    case State::WaitForClear:
        if (!HaveSpeakersLeft()) break;
        if (HasMorePopups()) return OpenNextPopup();
        // Set before closing, so that the next frame does not go through the ending again.
        m_state = State::Normal;
        CloseAndClearIntervention();
        break;
    }
}

void UIDialog_StoryPopup::CloseAndClearIntervention() {
    TutorialCallOut* callOut = TutorialCallOut::GetInstance();
    // The call-out needs a button name, and the tool tips need a front-end screen to be current;
    // the intervention is cleared whether or not either applies.
    if (callOut && !m_interventionPopup.ButtonName.empty()) callOut->Open(m_interventionPopup);
    auto* screen = dynamic_cast<UIFrontEndScreen*>(ZRUIScreenManager::GetInstance().GetCurrentScreen());
    if (screen && m_interventionPopup.TriggerToolTips) screen->TriggerInterventionToolTips();
    ZRInterventionSystem::ClearIntervention();
    if (IsOpen()) Close();
}
