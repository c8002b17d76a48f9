#include "engine/scene/SceneObject.h"
#include "engine/session/Session.h"
#include "engine/session/SessionTable.h"
#include "game/shell/dialogs/UINotification.h"
#include "game/ui/dialogs/ZRUIDefaultDialog.h"
#include "game/ui/dialogs/ZRUIDialogDefinition.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/dialogs/ZRUINotificationManager.h"

namespace {

void OpenDialogByName(Session& session, const SessionArguments& arguments) {
    const std::string& name = arguments.Text(0);
    constexpr auto kBlur = ZRUIDialogManager::BackgroundMode::Blur;
    if (ZRUIDialogDefinition* definition = ZRUIDialogManager::GetListedDialogDef(name)) {
        if (arguments.Has(1)) definition->SetMessageStringID(arguments.Text(1));
        return ZRUIDialogManager::QueueDialog(definition, kBlur, 0);
    }
    ZRUIDialogBase* dialog = ZRUIDialogManager::GetListedDialog(name);
    if (!dialog) session.Fail("no dialog of that name is listed");
    ZRUIDialogManager::QueueDialog(dialog, kBlur, 0);
}

void RaiseToastByName(Session& session, const SessionArguments& arguments) {
    ZRUINotification* toast = ZRUINotificationManager::GetListedNotification(arguments.Text(0));
    if (!toast) session.Fail("no toast of that name is listed");
    if (!arguments.Has(2)) return ZRUINotificationManager::QueueEntry(std::make_unique<ZRUINotificationData>(toast));
    ZRUINotificationManager::QueueEntry(
        std::make_unique<UISimpleNotificationData>(toast, arguments.Text(1), arguments.Text(2)));
}

// The default dialog goes by the name of the definition that it shows.
std::string NameOfOpenDialog() {
    const ZRUIDialogBase* dialog = ZRUIDialogManager::GetActiveDialog();
    if (!dialog || !dialog->IsOpen()) return "";
    const auto* general = dialog->As<ZRUIDefaultDialog>();
    return general && general->GetDefinition() ? general->GetDefinition()->Object().Name() : dialog->Object().Name();
}

Finding FindShown(const std::string& kind, const std::string& shown, const SessionArguments& arguments) {
    if (shown.empty()) return {false, "no " + kind + " is shown"};
    return {!arguments.Has(0) || shown == arguments.Text(0), "the " + kind + " is " + shown};
}

Finding CheckDialog(Session&, const SessionArguments& arguments) {
    return FindShown("dialog", NameOfOpenDialog(), arguments);
}

Finding CheckToast(Session&, const SessionArguments& arguments) {
    const ZRUINotification* toast = ZRUINotificationManager::GetActiveNotification();
    return FindShown("toast", toast ? toast->Object().Name() : "", arguments);
}

}  // namespace

void RegisterDialogSessionLines() {
    SessionTable::AddAction("open dialog NAME [MESSAGE]", OpenDialogByName);
    SessionTable::AddAction("raise toast NAME [TITLE] [MESSAGE]", RaiseToastByName);
    SessionTable::AddCheck("dialog [NAME]", CheckDialog);
    SessionTable::AddCheck("toast [NAME]", CheckToast);
}
