/*
 * Adds the component classes of the paint shop, the name entry and the knight profile to the
 * ClassRegistry, with one Add for each class. The work is done in a single pass that keeps no
 * state of its own and reads nothing back. A class is named here by its type, so its header has to
 * be included above, and a class that is renamed or removed must be changed here too.
 */
#include "engine/data/ClassRegistry.h"
#include "game/screens/knight/customisation/CustomisationWidgets.h"
#include "game/screens/knight/customisation/KnightName.h"
#include "game/screens/knight/customisation/KnightNameInput.h"
#include "game/screens/knight/customisation/KnightProfilePanels.h"
#include "game/screens/knight/customisation/UICustomisationScrollList.h"
#include "game/screens/knight/customisation/UIHelmetSettingsSwitcher.h"
#include "game/screens/knight/customisation/UIScreen_Customisation.h"
#include "game/screens/knight/customisation/UIScreen_EnterName.h"

void RegisterCustomisationClasses() {
    ClassRegistry::Add<Customise_NewItemsUnlocked>();
    ClassRegistry::Add<KnightColorSelection>();
    ClassRegistry::Add<KnightName>();
    ClassRegistry::Add<KnightNameInput>();
    ClassRegistry::Add<KnightProfileBasicInfo>();
    ClassRegistry::Add<KnightProfileItemSlotButton>();
    ClassRegistry::Add<KnightProfileStatsPanel>();
    ClassRegistry::Add<KnightProfileStatsRow>();
    ClassRegistry::Add<UICustomisationImageButtonThumbnail>();
    ClassRegistry::Add<UICustomisationLivery>();
    ClassRegistry::Add<UICustomisationLiveryList>();
    ClassRegistry::Add<UICustomisationPaintButtonThumbnail>();
    ClassRegistry::Add<UICustomisationSlot>();
    ClassRegistry::Add<UICustomisationTexture>();
    ClassRegistry::Add<UICustomisationTextureList>();
    // Spelt with a z, this is a separate type from UICustomisationTextureList above, so neither of
    // the two lines repeats the other.
    ClassRegistry::Add<UICustomizationTextureList>();
    ClassRegistry::Add<UIHelmetSettingsSwitcher>();
    ClassRegistry::Add<UIPaintColor>();
    ClassRegistry::Add<UIPaintColorList>();
    ClassRegistry::Add<UIScreen_Customisation>();
    ClassRegistry::Add<UIScreen_EnterName>();
}
