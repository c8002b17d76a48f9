#include "engine/data/ClassRegistry.h"
#include "game/ui/dialogs/ZRUIDefaultDialog.h"
#include "game/ui/dialogs/ZRUIDialogBoxBackground.h"
#include "game/ui/dialogs/ZRUIDialogDefinition.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/dialogs/ZRUINotificationManager.h"
#include "game/ui/dialogs/ZRUIToolTip.h"
#include "game/ui/dialogs/ZRUIToolTipNew.h"

void RegisterDialogSessionLines();

void RegisterDialogClasses() {
    ClassRegistry::Add<ZRUIDefaultDialog>();
    ClassRegistry::Add<ZRUIDefaultDialogDefinitionsList>();
    ClassRegistry::Add<ZRUIDialogBase>();
    ClassRegistry::Add<ZRUIDialogBoxBackground>();
    ClassRegistry::Add<ZRUIDialogDefinition>();
    ClassRegistry::Add<ZRUIDialogManager>();
    ClassRegistry::Add<ZRUIDialogManagerAdditional>();
    ClassRegistry::Add<ZRUINotification>();
    ClassRegistry::Add<ZRUINotificationManager>();
    ClassRegistry::Add<ZRUIToolTip>();
    ClassRegistry::Add<ZRUIToolTipLayout>();
    ClassRegistry::Add<ZRUIToolTipNew_Reward>();
    ClassRegistry::Add<ZRUIToolTipNew_Simple>();

    RegisterDialogSessionLines();
}
