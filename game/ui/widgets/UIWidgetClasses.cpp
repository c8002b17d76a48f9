#include "engine/data/ClassRegistry.h"
#include "game/ui/widgets/CanvasGroupAlphaController.h"
#include "game/ui/widgets/DragAndDrop.h"
#include "game/ui/widgets/IndexBasedWidgets.h"
#include "game/ui/widgets/NewIndicator.h"
#include "game/ui/widgets/PageNavigationDots.h"
#include "game/ui/widgets/SizeGridCellToFit.h"
#include "game/ui/widgets/UIButtonBarLayout.h"
#include "game/ui/widgets/UIButtonColorSwapper.h"
#include "game/ui/widgets/UIIdleTextFader.h"
#include "game/ui/widgets/UIScrollRectFocus.h"
#include "game/ui/widgets/UISparkle.h"
#include "game/ui/widgets/UITabButtons.h"
#include "game/ui/widgets/ZRAutocroppedImage.h"
#include "game/ui/widgets/ZRContentRectCenterer.h"
#include "game/ui/widgets/ZRContextDependentObject.h"
#include "game/ui/widgets/ZRObjectDisabler.h"
#include "game/ui/widgets/ZRRecommendedActivityHolder.h"
#include "game/ui/widgets/ZRScrollPanelHintArrows.h"
#include "game/ui/widgets/ZRScrollPanelHintLayout.h"
#include "game/ui/widgets/ZRUIAutoScrollRect.h"
#include "game/ui/widgets/ZRUICreditsScroll.h"
#include "game/ui/widgets/ZRUICustomLayout.h"
#include "game/ui/widgets/ZRUIDistanceBasedFlash.h"
#include "game/ui/widgets/ZRUIDynamicLoad.h"
#include "game/ui/widgets/ZRUIHoldableScreenButton.h"
#include "game/ui/widgets/ZRUIKeepOnScreen.h"

void RegisterUIWidgetClasses() {
    ClassRegistry::Add<CanvasGroupAlphaController>();
    ClassRegistry::Add<NewIndicator>();
    ClassRegistry::Add<PageNavigationDots>();
    ClassRegistry::Add<SizeGridCellToFit>();
    ClassRegistry::Add<UIButtonBarLayout>();
    ClassRegistry::Add<UIButtonColorSwapper>();
    ClassRegistry::Add<UIIdleTextFader>();
    ClassRegistry::Add<UIScrollRectFocus>();
    ClassRegistry::Add<UISparkle>();
    ClassRegistry::Add<UITabButtons>();
    ClassRegistry::Add<ZRAutocroppedImage>();
    ClassRegistry::Add<ZRContentRectCenterer>();
    ClassRegistry::Add<ZRContextImageSwapper>();
    ClassRegistry::Add<ZRContextRectNudger>();
    ClassRegistry::Add<ZRObjectDisabler>();
    ClassRegistry::Add<ZRRecommendedActivityHolder>();
    ClassRegistry::Add<ZRScrollPanelHintArrows>();
    ClassRegistry::Add<ZRScrollPanelHintLayout>();
    ClassRegistry::Add<ZRUIAutoScrollRect>();
    ClassRegistry::Add<ZRUICreditsScroll>();
    ClassRegistry::Add<ZRUICustomLayout>();
    ClassRegistry::Add<ZRUICustomLayoutGroup>();
    ClassRegistry::Add<ZRUICustomLayoutWithButton>();
    ClassRegistry::Add<ZRUIDistanceBasedFlash>();
    ClassRegistry::Add<ZRUIDragReceiver>();
    ClassRegistry::Add<ZRUIDraggable>();
    ClassRegistry::Add<ZRUIDynamicLoad>();
    ClassRegistry::Add<ZRUIDynamicLoadManual>();
    ClassRegistry::Add<ZRUIHoldableScreenButton>();
    ClassRegistry::Add<ZRUIIndexBasedSpriteToggler>();
    ClassRegistry::Add<ZRUIIndexBasedText>();
    ClassRegistry::Add<ZRUIIndexBasedTextBase>();
    ClassRegistry::Add<ZRUIIndexBasedTextFromList>();
    ClassRegistry::Add<ZRUIKeepOnScreen>();
    ClassRegistry::Add<ZRUIScrollBasedUpdater>();
    ClassRegistry::Add<ZRUIScrollRectSnapper>();
}
