#include "engine/data/ClassRegistry.h"
#include "game/shell/dialogs/SaveTroubleNotice.h"
#include "game/shell/dialogs/TutorialBackgroundWithHole.h"
#include "game/shell/dialogs/UIDialogBoxBackground.h"
#include "game/shell/dialogs/UIDialog_SaveConflict.h"
#include "game/shell/dialogs/UINotification.h"

void RegisterShellDialogClasses() {
    ClassRegistry::Add<CloudSaveActions>();
    ClassRegistry::Add<SaveTroubleNotice>();
    ClassRegistry::Add<TutorialBackgroundWithHole>();
    ClassRegistry::Add<UIDialogBoxBackground>();
    ClassRegistry::Add<UIDialog_SaveConflict>();
    ClassRegistry::Add<UINotification>();
    ClassRegistry::Add<UINotificationSimple>();
    ClassRegistry::Add<UISaveConflictLevelDisplay>();
}
