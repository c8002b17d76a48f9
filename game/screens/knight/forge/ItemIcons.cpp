/*
 * Dresses a pair of images as one wargear icon, or switches both off. Both sprites come from the
 * same sub type, and the flag picks which of the two is fetched.
 */
#include "game/screens/knight/forge/ItemIcons.h"

#include "engine/canvas/Image.h"
#include "engine/scene/SceneObject.h"
#include "game/items/InventoryItem.h"
#include "game/shell/widgets/UIIcons.h"

void ItemIcons::Show(Image& background, Image& icon, ItemSubType subType, Color color) {
    const UIIcons& icons = UIIcons::GetInstance();
    background.Object().SetActive(true);
    background.SetSprite(icons.GetWargearIconSmall(subType, true));
    icon.Object().SetActive(true);
    icon.SetSprite(icons.GetWargearIconSmall(subType, false));
    // Only the icon is tinted. The background keeps whatever colour it already has.
    icon.SetColor(color);
}

void ItemIcons::Show(Image& background, Image& icon, const InventoryItem& item) {
    Show(background, icon, item.GetSubType(), item.GetQualityColor());
}

void ItemIcons::Hide(Image& background, Image& icon) {
    background.Object().SetActive(false);
    icon.Object().SetActive(false);
}
