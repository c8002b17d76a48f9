#include "game/services/shop/DealView.h"

#include <fmt/format.h>

#include <algorithm>
#include <string>
#include <string_view>
#include <utility>

#include "engine/assets/Assets.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/RawImage.h"
#include "engine/data/Fields.h"
#include "engine/render/Texture.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/items/InventoryItem.h"
#include "game/items/generation/ItemGenerator.h"
#include "game/screens/knight/forge/ItemIcons.h"
#include "game/services/purchases/AS_IAPItem.h"
#include "game/services/purchases/ZRIAPs.h"

namespace deal_view {

struct Pack {
    std::string_view storeID;
    size_t picture;           // of the layout's
    std::string_view banner;  // may be none
};
constexpr Pack kPacks[] = {
    {"Vx9qAshreaver_Pack_Starter", 0, "Starter_pack_Banner"},
    {"Vx9qAshreaver_Pack_Starter_B", 0, "Starter_pack_Banner"},
    {"Vx9qAshreaver_Pack_VelmarchHero", 1, "Purple_quality_banner"},
    {"Vx9qAshreaver_Pack_HeroicKnight", 2, "Orange_quality_banner"},
    {"Vx9qAshreaver_Pack_LegendaryKnight", 3, "Orange_quality_banner"},
    {"Vx9qAshreaver_Pack_ReadyForWar", 4, "Purple_quality_banner"},
    {"Vx9qAshreaver_Pack_Voidbane", 5, "Purple_quality_banner"},
    {"Vx9qAshreaver_Pack_Voidspite", 6, "Purple_quality_banner"},
    {"Vx9qAshreaver_Pack_Thunderclap", 7, "Thunderclap_pack_Banner"},
    {"Vx9qAshreaver_Pack_Fiendslayers_Hoard", 8, "Fiendslayers_Hoard_pack_Banner"},
    {"Vx9qAshreaver_Pack_Heavenly_Lightning", 9, "Heavenly_Lightning_pack_Banner"},
    {"pack_weapon_graviton_base", 10, ""},  // only the dialog has its picture
};

struct ItemPictures {
    ItemSubType subType;
    std::string_view masterwork, artifact;  // either may be none
};
constexpr ItemPictures kItems[] = {
    {ItemSubType::Rendblade, "Epic_Chainsaw", "Legendary_Chainsaw"},
    {ItemSubType::PowerFist, "Epic_PowerFist", "Legendary_PowerFist"},
    {ItemSubType::Brennet, "", "Legendary_Brennet"},
    {ItemSubType::Scorva, "Epic_Scorva", ""},
    {ItemSubType::BattleCannon, "Epic_Battlecannon_Icon", "Legendary_Battlecannon"},
    {ItemSubType::ThermalCannon, "Epic_Thermalcannon", "Legendary_Thermal_Cannon"},
    {ItemSubType::GatlingCannon, "Epic_Minigun", "Legendary_Minigun"},
    {ItemSubType::RocketLauncher, "Epic_Rockets_Icon", ""},
    {ItemSubType::MissileLauncher, "Epic_Missile_icon", ""},
    {ItemSubType::Helm, "Epic_Faceplate_Icon", "LegndaryThermal_helmet"},
    {ItemSubType::Carapace, "Epic_Carapace_icon", ""},
    {ItemSubType::Pauldrons, "Epic_Pauldrons_icon", ""},
    {ItemSubType::Chest, "Epic_Chestplate_icon", ""},
    {ItemSubType::Legs, "Epic_Legplates_Icon", ""},
    {ItemSubType::LightningCannon, "", "Legendary_Lightningcannon"},
    {ItemSubType::Rovededu, "", "Legendary_Graviton"},
};

std::shared_ptr<Texture> LoadPicture(std::string_view name) {
    return name.empty() ? nullptr : Assets::Load<Texture>(fmt::format("Offer_Assets/{}", name));
}

const Pack* FindPack(const AS_IAPItem& item) {
    const auto pack = std::ranges::find(kPacks, std::string_view(item.StoreConnectID()), &Pack::storeID);
    return pack == std::end(kPacks) ? nullptr : pack;
}

void ShowTexture(RawImage* image, std::shared_ptr<Texture> texture) {
    if (!image) return;
    image->SetEnabled(texture != nullptr);
    image->SetTexture(std::move(texture));
}

ItemQuality DefaultQuality(std::string_view itemID) {
    const ItemDatabaseItem* item = GameData::GetInstance().GetItemGenerator().GetNamedItemTemplate(itemID);
    return item ? item->GetDefaultQuality() : ItemQuality::Artifact;
}

// Lesser wargear has no picture.
void ShowSign(const SceneObject& icon, ItemSubType subType, ItemQuality quality) {
    SceneObject* sign = icon.FindChild("Sign");
    if (!sign) return;
    sign->SetActive(true);
    ItemIcons::Show(*sign->Get<Image>(), *sign->FindChild("Icon")->Get<Image>(), subType,
                    InventoryItem::GetQualityColor(quality));
}

}  // namespace deal_view

void DealView::Describe(Fields<DealView>& f) {
    FIELD(m_bannerImage);
    FIELD(m_packImages);
    FIELD(m_pricePanel).Required();
    FIELD(m_percentageText).Required();
    FIELD(m_newPriceText).Required();
    FIELD(m_oldPriceText).Required();
    FIELD(m_itemTemplate).Required();
}

std::shared_ptr<Texture> DealView::GetBannerTexture(const AS_IAPItem& item) {
    const deal_view::Pack* pack = deal_view::FindPack(item);
    return pack ? deal_view::LoadPicture(pack->banner) : nullptr;
}

std::shared_ptr<Texture> DealView::GetInventoryItemTexture(ItemSubType subType, ItemQuality quality) {
    using namespace deal_view;
    const auto item = std::ranges::find(kItems, subType, &ItemPictures::subType);
    if (item == std::end(kItems)) return nullptr;
    if (quality == ItemQuality::Masterwork) return LoadPicture(item->masterwork);
    if (quality == ItemQuality::Artifact) return LoadPicture(item->artifact);
    return nullptr;
}

DealView::ItemIcons DealView::CreateItemIcons(const AS_IAPItem& item, SceneObject& itemTemplate) {
    ItemIcons icons;
    itemTemplate.SetActive(true);
    for (const AS_IAPItem::IAPInventoryItem& entry : item.Items) {
        SceneObject& icon = itemTemplate.Copy({.parent = itemTemplate.Parent()});
        icon.SetName(fmt::format("Item {}", icons.size()));
        RawImage* picture = nullptr;
        for (SceneObject* child : icon.Children())
            if (RawImage* image = child->Get<RawImage>()) picture = image;
        const ItemQuality quality = deal_view::DefaultQuality(entry.ID);
        auto texture = GetInventoryItemTexture(entry.ItemSubType, quality);
        if (!texture) deal_view::ShowSign(icon, entry.ItemSubType, quality);
        deal_view::ShowTexture(picture, std::move(texture));
        icons.emplace_back(&icon);
    }
    itemTemplate.SetActive(false);
    return icons;
}

void DealView::ShowDeal(const AS_IAPItem& item) {
    deal_view::ShowTexture(m_bannerImage, GetBannerTexture(item));
    ShowPackImage(item);
    ShowPrice(item);
    DestroyItemIcons();
    m_itemIcons = CreateItemIcons(item, *m_itemTemplate);
}

void DealView::ShowPackImage(const AS_IAPItem& item) {
    SceneUtil::SetActive(m_packImages, false);
    const deal_view::Pack* pack = deal_view::FindPack(item);
    if (pack && pack->picture < m_packImages.size()) SceneUtil::SetActive(m_packImages[pack->picture], true);
}

void DealView::ShowPrice(const AS_IAPItem& item) {
    const std::string price = item.GetProductFormattedPrice();
    m_pricePanel->SetActive(!price.empty());
    if (price.empty()) return;
    m_percentageText->SetText(GameText::Format("STR_SHOP_PERCENTAGE_SAVE", item.GetSavePercentage()));
    m_newPriceText->SetText(price);
    if (const ZRIAPItem* usual = ZRIAPs::GetInstance().GetItem(item.StoreConnectIDExpired))
        m_oldPriceText->SetText(usual->GetProductFormattedPrice());
}

void DealView::DestroyItemIcons() {
    for (SceneObject* icon : m_itemIcons)
        if (icon) icon->DestroyNow();
    m_itemIcons.clear();
}
