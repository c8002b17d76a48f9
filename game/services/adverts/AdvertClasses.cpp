/*
 * Adds the advert components, dialogs and data resource to ClassRegistry, as one step of
 * RegisterServiceClasses.
 */
#include "engine/data/ClassRegistry.h"
#include "game/services/adverts/AdvertisingData.h"
#include "game/services/adverts/OfferwallProvider.h"
#include "game/services/adverts/ThirdPartyGamePause.h"
#include "game/services/adverts/UIAdButton.h"
#include "game/services/adverts/UIDialog_AdConfirmation.h"
#include "game/services/adverts/UIDialog_AdReward.h"
#include "game/services/adverts/ZRAdvertising.h"

void RegisterAdvertClasses() {
    ClassRegistry::Add<AdvertisingData>();
    // The component from the adverts folder, as is ZRAdvertising below, and not the service
    // interface of the same name.
    ClassRegistry::Add<OfferwallProvider>();
    ClassRegistry::Add<ThirdPartyGamePause>();
    ClassRegistry::Add<UIAdButton>();
    ClassRegistry::Add<UIDialog_AdConfirmation>();
    ClassRegistry::Add<UIDialog_AdReward>();
    ClassRegistry::Add<ZRAdvertising>();
}
