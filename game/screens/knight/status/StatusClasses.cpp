/*
 * Adds the components and dialogs of the knight's status displays to the class registry. A class
 * newly added to this group needs its own line in the function below.
 */
#include "engine/data/ClassRegistry.h"
#include "game/screens/knight/status/KnightRepairButton.h"
#include "game/screens/knight/status/OverviewPanel.h"
#include "game/screens/knight/status/PlayerInfoPanel.h"
#include "game/screens/knight/status/UIDialog_RepairKnight.h"
#include "game/screens/knight/status/UIKnightIntegrityMeter.h"

void RegisterStatusClasses() {
    ClassRegistry::Add<KnightRepairButton>();
    ClassRegistry::Add<OverviewPanel>();
    ClassRegistry::Add<PlayerInfoPanel>();
    ClassRegistry::Add<UIDialog_RepairKnight>();
    ClassRegistry::Add<UIKnightIntegrityMeter>();
}
