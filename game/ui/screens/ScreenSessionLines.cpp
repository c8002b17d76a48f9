#include "engine/session/SessionTable.h"
#include "game/shell/Global.h"
#include "game/ui/screens/ZRUIScreen.h"
#include "game/ui/screens/ZRUIScreenManager.h"

namespace {

// Holds once the screen takes taps, so that a session can go on right after waiting for it.
Finding CheckScreen(Session&, const SessionArguments& arguments) {
    const ZRUIScreenManager& manager = ZRUIScreenManager::GetInstance();
    const ZRUIScreen* screen = manager.GetCurrentScreen();
    if (!screen) return {false, "no screen is shown"};
    const bool settled = screen->CanProcessInput() && !manager.IsLoadingNextScreen() && !Global::IsScreenFadeActive();
    return {settled && screen->GetName() == arguments.Text(0),
            "the screen is " + screen->GetName() + (settled ? "" : ", in the middle of a switch")};
}

}  // namespace

void RegisterScreenSessionLines() {
    SessionTable::AddCheck("screen NAME", CheckScreen);
    SessionTable::AddAction("go to screen NAME", [](Session&, const SessionArguments& arguments) {
        ZRUIScreenManager::ActivateScreen(arguments.Text(0));
    });
}
