#include "engine/data/ClassRegistry.h"
#include "game/ui/widgets/DragAndDrop.h"
#include "game/ui/widgets/IndexBasedWidgets.h"
#include "game/ui/widgets/LayoutWidgets.h"
#include "game/ui/widgets/UIScrollRectFocus.h"
#include "game/ui/widgets/UITabButtons.h"
#include "game/ui/widgets/ZRAutocroppedImage.h"
#include "game/ui/widgets/ZRContextDependentObject.h"
#include "game/ui/widgets/ZRScrollPanelHintArrows.h"
#include "game/ui/widgets/ZRScrollPanelHintLayout.h"
#include "game/ui/widgets/ZRUIAutoScrollRect.h"
#include "game/ui/widgets/ZRUICustomLayout.h"
#include "game/ui/widgets/ZRUIDynamicLoad.h"
#include "game/ui/widgets/ZRUIHoldableScreenButton.h"

void RegisterUIWidgetClasses() {
    ClassRegistry::Add<SizeGridCellToFit>();
    ClassRegistry::Add<UIButtonBarLayout>();
    ClassRegistry::Add<UIScrollRectFocus>();
    ClassRegistry::Add<UITabButtons>();
    ClassRegistry::Add<ZRAutocroppedImage>();
    ClassRegistry::Add<ZRContentRectCenterer>();
    ClassRegistry::Add<ZRContextImageSwapper>();
    ClassRegistry::Add<ZRContextRectNudger>();
    ClassRegistry::Add<ZRScrollPanelHintArrows>();
    ClassRegistry::Add<ZRScrollPanelHintLayout>();
    ClassRegistry::Add<ZRUIAutoScrollRect>();
    ClassRegistry::Add<ZRUICustomLayout>();
    ClassRegistry::Add<ZRUICustomLayoutGroup>();
    ClassRegistry::Add<ZRUICustomLayoutWithButton>();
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
