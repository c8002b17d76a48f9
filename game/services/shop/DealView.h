#pragma once

#include <memory>
#include <vector>

#include "engine/core/Ref.h"
#include "game/items/ItemEnums.h"

class AS_IAPItem;
class RawImage;
class SceneObject;
class TextLabel;
class Texture;
template <class T>
class Fields;

// What the page of a deal and its last-chance dialog show alike: the pack's picture and banner, its price, and a
// picture of each piece of wargear in it.
class DealView {
public:
    using ItemIcons = std::vector<Ref<SceneObject>>;

    static void Describe(Fields<DealView>& f);

    static std::shared_ptr<Texture> GetBannerTexture(const AS_IAPItem& item);  // none for most packs
    static std::shared_ptr<Texture> GetInventoryItemTexture(ItemSubType subType, ItemQuality quality);  // may be none
    static ItemIcons CreateItemIcons(const AS_IAPItem& item, SceneObject& itemTemplate);  // beside the template

protected:
    ~DealView() = default;

    void ShowDeal(const AS_IAPItem& item);
    void DestroyItemIcons();

private:
    void ShowPackImage(const AS_IAPItem& item);
    void ShowPrice(const AS_IAPItem& item);

    Ref<RawImage> m_bannerImage;
    std::vector<Ref<SceneObject>> m_packImages;  // in the order of the table of packs
    Ref<SceneObject> m_pricePanel;
    Ref<TextLabel> m_percentageText, m_newPriceText, m_oldPriceText;
    Ref<SceneObject> m_itemTemplate;  // has a child with a RawImage

    ItemIcons m_itemIcons;
};
