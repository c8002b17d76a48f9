#pragma once

#include <string>

#include "game/shell/frontend/UIFrontEndScreen.h"

class KnightNameInput;

// Where the knight is named: first by a new player, whom it leads on to the paint shop, and later whenever wanted.
class UIScreen_EnterName final : public UIFrontEndScreen {
public:
    static void Describe(Fields<UIScreen_EnterName>& f);
    static void SetIsRenaming();  // the next entry is a change of name

    void AcceptRename();
    void CancelRename();
    void SelectWayOn();  // for keys and pads, once a name is typed

    void Enter() override;
    void Exit() override;
    void OnFrame(float dt) override;

private:
    // New players first meet a dialog that welcomes them, if the game has one.
    enum class State { WaitFirstPopupsOpen, WaitFirstPopupsClose, Done };

    void AwaitFirstPopups();
    void ShowAwaited(bool shown);
    void LeaveRename();

    Ref<SceneObject> m_hiddenElements;  // while the first pop-ups are awaited
    Ref<KnightNameInput> m_knightNameInput;
    Ref<SceneObject> m_buttonsFirstTime, m_buttonsRename;
    Ref<SceneObject> m_backButton;  // of a first naming, and hidden as long as the others; a rename has a Cancel

    State m_state = State::WaitFirstPopupsOpen;
    std::string m_prevName;
};
