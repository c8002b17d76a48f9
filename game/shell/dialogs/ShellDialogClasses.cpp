/*
 * Registers the shell's dialogs and notifications, and the components that serve them, with
 * ClassRegistry in a single call.
 */
#include "engine/data/ClassRegistry.h"
#include "game/shell/dialogs/SaveTroubleNotice.h"
#include "game/shell/dialogs/UIDialogBoxBackground.h"
#include "game/shell/dialogs/UIDialog_SaveConflict.h"
#include "game/shell/dialogs/UIDialog_SoftNotifications.h"
#include "game/shell/dialogs/UIDialog_StoryPopup.h"
#include "game/shell/dialogs/UIGeneralDialogs.h"
#include "game/shell/dialogs/UINotification.h"
#include "game/shell/dialogs/UIToasts.h"

// Each class has an entry of its own, whatever it derives from or belongs to: UIDialog_ReviewGame
// is listed beside its base UIDialog_Intervention, and CloudSaveActions and
// UISaveConflictLevelDisplay, which are plain components, beside the save conflict dialog.
void RegisterShellDialogClasses() {
    ClassRegistry::Add<CloudSaveActions>();
    ClassRegistry::Add<SaveTroubleNotice>();
    ClassRegistry::Add<UIDialogBoxBackground>();
    ClassRegistry::Add<UIAchievementNotification>();
    ClassRegistry::Add<UIDialog_Info>();
    ClassRegistry::Add<UIDialog_Intervention>();
    ClassRegistry::Add<UIDialog_ReviewGame>();
    ClassRegistry::Add<UIDialog_SoftNotifications>();
    ClassRegistry::Add<UIDialog_StoryPopup>();
    ClassRegistry::Add<UIDialog_TakenPhoto>();
    ClassRegistry::Add<UIScoreBeatNotification>();
    ClassRegistry::Add<UIServerSettingsNotification>();
    ClassRegistry::Add<UIDialog_SaveConflict>();
    ClassRegistry::Add<UINotification>();
    ClassRegistry::Add<UINotificationSimple>();
    ClassRegistry::Add<UISaveConflictLevelDisplay>();
}
