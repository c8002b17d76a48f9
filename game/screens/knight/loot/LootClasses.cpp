#include "engine/data/ClassRegistry.h"
#include "game/screens/knight/loot/AnimatedCrate.h"
#include "game/screens/knight/loot/LootItemListEntry.h"
#include "game/screens/knight/loot/LootWidgets.h"
#include "game/screens/knight/loot/OpeningCratePanel.h"
#include "game/screens/knight/loot/SalvageTeamPanel.h"
#include "game/screens/knight/loot/SupplyDropPanel.h"
#include "game/screens/knight/loot/UIScreen_LootScreen.h"
#include "game/screens/knight/loot/UIScreen_OpenSalvage.h"
#include "game/screens/knight/loot/UIScreen_SupplyDrop.h"
#include "game/screens/knight/loot/UIScreen_SupplyRun.h"
#include "game/screens/knight/loot/UISupplyRunLocator.h"
#include "game/screens/knight/loot/UISupplyRunReward.h"

void RegisterLootSessionLines();

void RegisterLootClasses() {
    RegisterLootSessionLines();
    ClassRegistry::Add<AnimatedCrate>();
    ClassRegistry::Add<LootItemListEntry>();
    ClassRegistry::Add<OpeningCratePanel>();
    ClassRegistry::Add<SalvageTeamPanel>();
    ClassRegistry::Add<SupplyDropPanel>();
    ClassRegistry::Add<UIDialog_SalvageItemReceived>();
    ClassRegistry::Add<UILootCrate>();
    ClassRegistry::Add<UIScreen_LootScreen>();
    ClassRegistry::Add<UIScreen_OpenSalvage>();
    ClassRegistry::Add<UIScreen_SupplyDrop>();
    ClassRegistry::Add<UIScreen_SupplyDrops>();
    ClassRegistry::Add<UIScreen_SupplyRun>();
    ClassRegistry::Add<UISpinCrate>();
    ClassRegistry::Add<UISupplyRunLocator>();
    ClassRegistry::Add<UISupplyRunLocatorManager>();
    ClassRegistry::Add<UISupplyRunReward>();
}
