/*
 * Runs the page where the knight is named, in two modes told apart by one flag, which
 * SetIsRenaming raises before the page is entered. Enter picks the row of buttons for the mode
 * and, for a first naming, keeps the controls hidden until AwaitFirstPopups, polled from OnFrame,
 * finds that no opening dialog stands in the way. The rename buttons keep or restore the name and
 * go back a screen. Exit lowers the flag and, after a first naming, marks the naming as done and
 * saves.
 */
#include "game/screens/knight/customisation/UIScreen_EnterName.h"

#include <utility>

#include "engine/core/PerRun.h"
#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/liveops/guidance/ZRInterventionSystem.h"
#include "game/online/facade/BackEnd.h"
#include "game/screens/knight/customisation/KnightNameInput.h"
#include "game/services/analytics/Analytics.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/screens/UINavButton.h"

namespace enter_name {

struct NextEntry {
    bool s_isRenaming = false;
};
// Kept outside the screen object because it is set through a static function ahead of the entry.
// It has to stay up until Exit, since ShowAwaited reads it whenever it sets the back button.
bool& IsRenaming() { return PerRun<NextEntry>().s_isRenaming; }

GameDataPlayer& Profile() { return GameData::GetInstance().GetPlayerData(); }

}  // namespace enter_name

void UIScreen_EnterName::Describe(Fields<UIScreen_EnterName>& f) {
    f.Base<UIFrontEndScreen>();
    FIELD(m_hiddenElements);
    FIELD(m_knightNameInput).Required();
    FIELD(m_buttonsFirstTime);
    FIELD(m_buttonsRename);
    FIELD(m_backButton);
    OPERATION(AcceptRename);
    OPERATION(CancelRename);
    OPERATION(SelectWayOn);
}

void UIScreen_EnterName::SetIsRenaming() { enter_name::IsRenaming() = true; }

void UIScreen_EnterName::Enter() {
    const bool renaming = enter_name::IsRenaming();
    SceneUtil::SetActive(m_buttonsFirstTime, !renaming);
    SceneUtil::SetActive(m_buttonsRename, renaming);
    ShowAwaited(renaming);
    // A rename starts as Done, so the polling has no dialog to wait for and the controls shown
    // above stay up.
    m_state = renaming ? State::Done : State::WaitFirstPopupsOpen;
    if (renaming) m_prevName = enter_name::Profile().GetKnightName();
    AwaitFirstPopups();
    UIFrontEndScreen::Enter();
}

void UIScreen_EnterName::OnFrame(float) { AwaitFirstPopups(); }

void UIScreen_EnterName::AwaitFirstPopups() {
    // Only guidance would bring a dialog to wait for.
    if (GameData::GetInstance().InterventionsDisabled || !ZRInterventionSystem::GetInterventionData())
        return ShowAwaited(true);
    switch (m_state) {
    // Two ways lead on: a dialog is up, or the screen is active with none queued. In the second
    // case the next pass finds no dialog and shows the controls, so they come one frame later.
    case State::WaitFirstPopupsOpen:
        if (ZRUIDialogManager::IsDialogActive()) m_state = State::WaitFirstPopupsClose;
        // Whoever comes back from the paint shop has been welcomed.
        else if (GetState() == ZRUIScreenState::Active && !ZRUIDialogManager::IsDialogQueued())
            m_state = State::WaitFirstPopupsClose;
        break;
    case State::WaitFirstPopupsClose:
        if (ZRUIDialogManager::IsDialogActive()) break;
        ShowAwaited(true);
        m_state = State::Done;
        break;
    case State::Done: break;
    }
}

// Alone on the page, the way back would be what keys select, and a hasty Enter would skip the naming.
void UIScreen_EnterName::ShowAwaited(bool shown) {
    SceneUtil::SetActive(m_hiddenElements, shown);
    SceneUtil::SetActive(m_backButton, shown && !enter_name::IsRenaming());
}

void UIScreen_EnterName::AcceptRename() {
    LeaveRename();
    GameData::GetInstance().SaveGameIfRequired();
}

void UIScreen_EnterName::CancelRename() {
    // The old name goes back first, so that the user name check and the profile sent by
    // LeaveRename come after it.
    enter_name::Profile().SetKnightName(m_prevName);
    GameData::GetInstance().RequestSaveGame();
    LeaveRename();
}

void UIScreen_EnterName::SelectWayOn() {
    // Enter turns on one row and turns off the other, so the selection lands on the last button of
    // the row in use.
    for (const SceneObject* buttons : {m_buttonsFirstTime.Get(), m_buttonsRename.Get()}) {
        if (!buttons || !buttons->IsActive()) continue;
        const std::vector<UINavButton*> all = buttons->GetAllBelow<UINavButton>();
        if (!all.empty()) all.back()->Select();
    }
}

void UIScreen_EnterName::LeaveRename() {
    if (BackEnd* backEnd = BackEnd::GetInstance()) {
        backEnd->CheckForUserNameUpdate(false);
        backEnd->TriggerKnightProfileSend();
    }
    UIActions::GoToPreviousScreen();
}

void UIScreen_EnterName::Exit() {
    // Reads and clears the flag in one step, so the next entry is a first naming again unless
    // SetIsRenaming is called before it.
    if (!std::exchange(enter_name::IsRenaming(), false)) {
        enter_name::Profile().SetDoneNameEntry();
        UIActions::SetCustomiseScreenMode(CustomiseScreenMode::NoExit);
        Analytics::GetCastedInstance().RecordEvent_NameUpdated(enter_name::Profile().GetKnightName());
        GameData::GetInstance().RequestSaveGame();
        GameData::GetInstance().SaveGameIfRequired();
    }
    UIFrontEndScreen::Exit();
}
