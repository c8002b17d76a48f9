#pragma once

#include "engine/math/Color.h"
#include "game/items/Forward.h"
#include "game/items/ItemEnums.h"

class Image;

// Shows a kind of wargear in a pair of images: its plate in the given colour, over its bare shape.
namespace ItemIcons {

void Show(Image& background, Image& icon, ItemSubType subType, Color color = Color::White());
void Show(Image& background, Image& icon, const InventoryItem& item);  // in the colour of its quality
void Hide(Image& background, Image& icon);

}  // namespace ItemIcons
