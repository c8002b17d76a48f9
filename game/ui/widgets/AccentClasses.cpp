#include "engine/data/ClassRegistry.h"
#include "game/ui/widgets/UIAccents.h"
#include "game/ui/widgets/UIIdleTextFader.h"
#include "game/ui/widgets/ZRObjectDisabler.h"
#include "game/ui/widgets/ZRRecommendedActivityHolder.h"

void RegisterAccentClasses() {
    ClassRegistry::Add<CanvasGroupAlphaController>();
    ClassRegistry::Add<NewIndicator>();
    ClassRegistry::Add<PageNavigationDots>();
    ClassRegistry::Add<UIButtonColorSwapper>();
    ClassRegistry::Add<UIIdleTextFader>();
    ClassRegistry::Add<UISparkle>();
    ClassRegistry::Add<ZRObjectDisabler>();
    ClassRegistry::Add<ZRRecommendedActivityHolder>();
    ClassRegistry::Add<ZRUICreditsScroll>();
    ClassRegistry::Add<ZRUIDistanceBasedFlash>();
}
