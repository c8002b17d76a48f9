#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/LayoutGroups.h"
#include "engine/canvas/Mask.h"
#include "engine/canvas/RawImage.h"
#include "engine/canvas/SpriteSheet.h"
#include "engine/data/ClassRegistry.h"

void RegisterCanvasClasses() {
    ClassRegistry::Add<UIRect>();
    ClassRegistry::Add<Canvas>();
    ClassRegistry::Add<CanvasGroup>();
    ClassRegistry::Add<Mask>();
    ClassRegistry::Add<HitArea>();
    ClassRegistry::Add<Image>();
    ClassRegistry::Add<RawImage>();
    ClassRegistry::Add<LayoutElement>();
    ClassRegistry::Add<ContentFitter>();
    ClassRegistry::Add<AspectFitter>();
    ClassRegistry::Add<HorizontalLayout>();
    ClassRegistry::Add<VerticalLayout>();
    ClassRegistry::Add<GridLayout>();
    SpriteSheet::AddLoaders();
}
