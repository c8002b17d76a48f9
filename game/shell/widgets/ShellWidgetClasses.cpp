#include "engine/data/ClassRegistry.h"
#include "game/shell/widgets/CommentEntry.h"
#include "game/shell/widgets/DeviceKeyboard.h"
#include "game/shell/widgets/UIButtonBars.h"
#include "game/shell/widgets/UIChapterArt.h"
#include "game/shell/widgets/UICharacterPortraits.h"
#include "game/shell/widgets/UICurrencyBar.h"
#include "game/shell/widgets/UICurrencySpew.h"
#include "game/shell/widgets/UIEventIcons.h"
#include "game/shell/widgets/UIFeatureLock.h"
#include "game/shell/widgets/UIFeatureToolTip.h"
#include "game/shell/widgets/UIIcons.h"
#include "game/shell/widgets/UILockedLook.h"
#include "game/shell/widgets/UIPlayerLevelDisplay.h"
#include "game/shell/widgets/UISignInLabels.h"

void RegisterShellWidgetClasses() {
    ClassRegistry::Add<CommentEntry>();
    ClassRegistry::Add<DeviceKeyboard>();
    ClassRegistry::Add<UIFacebookButtonText>();
    ClassRegistry::Add<UIGameServicesButton>();
    ClassRegistry::Add<UILockedLook>();
    ClassRegistry::Add<UIChapterArt>();
    ClassRegistry::Add<UICharacterPortraits>();
    ClassRegistry::Add<UICurrencyBar>();
    ClassRegistry::Add<UICurrencySpew>();
    ClassRegistry::Add<UICurrencySpewInstance>();
    ClassRegistry::Add<UIEventIcons>();
    ClassRegistry::Add<UIFeatureLock>();
    ClassRegistry::Add<UIFeatureToolTip>();
    ClassRegistry::Add<UIIcons>();
    ClassRegistry::Add<UIKnightMenusBar>();
    ClassRegistry::Add<UIMainButtonBar>();
    ClassRegistry::Add<UIMainButtonBarContents>();
    ClassRegistry::Add<UIPlayerLevelDisplay>();
    ClassRegistry::Add<UISharedButtonBar>();
    ClassRegistry::Add<UISharedButtonBarContents>();
    ClassRegistry::Add<UIVIPLevelIndicator>();
}
