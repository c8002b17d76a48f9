#include "engine/assets/Assets.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/LayoutGroups.h"
#include "engine/canvas/Mask.h"
#include "engine/canvas/RawImage.h"
#include "engine/canvas/Sprite.h"
#include "engine/canvas/SpriteSheet.h"
#include "engine/data/ClassRegistry.h"
#include "engine/render/Texture.h"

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
    Assets::AddLoader<Sprite>(".png", [](const AssetFile& file) -> std::shared_ptr<Sprite> {
        const std::shared_ptr<Texture> picture = Assets::Load<Texture>(file.path);
        return picture ? Sprite::FromTexture(picture) : nullptr;
    });
}
