#pragma once

#include <string_view>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/canvas/SpriteDesign.h"

// A ".sprites" file: sprites drawn from shapes. See docs/sprites.md.
class SpriteSheet final : public Asset {
public:
    using AssetKind = SpriteSheet;

    static void AddLoaders();  // of sheets, and of their sprites as Sprite and as Texture

    const SpriteDesign* Find(std::string_view name) const;  // the first for no name

    std::vector<SpriteDesign> designs;
};
