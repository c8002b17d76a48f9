/*
 * Rewards that are crates of wargear. ReadKind decides from the XML whether the item is a named
 * one, a weapon from a template, armour for a slot, or random. Filling an instance copies level,
 * quality, name and gear score for display, but makes no item. Award then generates the item from
 * that data and the instance's seed, marks it as a crate and adds it to the inventory at once, so
 * there is no Open here.
 */
#include "game/gamedata/rewards/RewardDefItem.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/core/Log.h"
#include "game/foundation/data/XmlUtil.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/rewards/LootDrops.h"
#include "game/gamedata/rewards/RewardInstance.h"
#include "game/items/Inventory.h"
#include "game/items/InventoryItem.h"
#include "game/items/generation/ItemGenerator.h"
#include "game/items/knight/WargearDatabase.h"
#include "game/shell/widgets/UIIcons.h"

namespace {

// A number outside the enum becomes Common. Both -1 and the value of Count, for example, are
// turned away before the cast.
ItemQuality ReadRewardQuality(pugi::xml_node element) {
    const int number = XmlUtil::GetInt(element, "Quality");
    return number >= 0 && number < static_cast<int>(ItemQuality::Count) ? static_cast<ItemQuality>(number)
                                                                        : ItemQuality::Common;
}

}  // namespace

RewardDefItem::RewardDefItem(pugi::xml_node element)
    : RewardDef(element),
      m_level(XmlUtil::GetInt(element, "Level")),
      m_quality(ReadRewardQuality(element)),
      m_subtype(XmlUtil::GetEnum(element, "SubType", ItemSubType::None)),
      m_isPVPCrate(XmlUtil::GetBool(element, "PVPCrate")) {
    // Has to come after the initialisers, because the slot branch looks up its definition with
    // m_subtype as read from the XML.
    ReadKind(element);
}

// The first attribute found decides: NamedItem, then Template, then Slot. With none of them the
// type stays GeneratedRandom and the slot None.
void RewardDefItem::ReadKind(pugi::xml_node element) {
    const ItemGenerator& generator = GameData::GetInstance().GetItemGenerator();
    if (std::string id = XmlUtil::GetString(element, "NamedItem"); !id.empty()) {
        const auto* named = generator.GetNamedItemTemplate(id);
        // Leaves type and slot at their defaults, so a reward with an unknown name is treated as a
        // random item.
        if (!named) return Log::Error(fmt::format("RewardSystem: there is no named item '{}'", id));
        m_type = EType::NamedItem;
        m_id = std::move(id);
        m_slot = named->m_slot;
    } else if (m_id = XmlUtil::GetString(element, "Template"); !m_id.empty()) {
        m_type = EType::GeneratedWeaponByTemplate;
        if (const auto* weapon = generator.GetWeaponTemplate(m_id)) {
            m_subtype = weapon->subType;
            m_slot = weapon->eSlot;
        }
    } else if (m_slot = XmlUtil::GetEnum(element, "Slot", ItemSlot::None); m_slot != ItemSlot::None) {
        m_type = EType::GeneratedArmorBySlot;
        // The definition's own subtype replaces the one that was read, and where there is no
        // definition it becomes None.
        const WargearItemDef* def = WargearDatabase::FindItemDef(m_slot, m_subtype);
        m_subtype = def ? def->subType : ItemSubType::None;
    }
}

void RewardDefItem::Award(RewardInstance& inst, ItemCrateType crateType) {
    auto* data = inst.GetInstanceData<RewardInstanceDataItem>();
    if (!data) return;
    // A new generator from the instance's seed, so the numbers handed to the item do not depend on
    // any draws made before.
    ZRRandom rng(static_cast<uint32_t>(inst.RandomSeed()));
    const ItemPtr item = GenerateItemFromRewardInst(*data, rng);
    // With no item the data keeps the subtype it had and the inventory is left alone.
    if (!item) return;
    item->SetAsCrate(crateType, data->m_isPVPCrate);
    // A random item gets its subtype only now, and the weapon sprites are chosen by it.
    data->m_subType = item->GetSubType();
    GameData::GetInstance().GetInventory().AddItem(item);
}

std::unique_ptr<RewardInstanceData> RewardDefItem::CreateInstanceData() const {
    return std::make_unique<RewardInstanceDataItem>();
}

void RewardDefItem::PopulateInstanceData(RewardInstanceDataItem& data, int scalingLevel) const {
    // An authored level above 0 wins. Level 20 stays 20 whatever the scaling, while level 0 with a
    // scaling level of 12 gives 12.
    data.m_level = m_level > 0 ? m_level : scalingLevel;
    data.m_quality = m_quality;
    data.m_nameStringID = GetNameStringID();
    data.m_itemTypeKnown = m_type != EType::GeneratedRandom;
    data.m_subType = m_subtype;
    data.m_isPVPCrate = m_isPVPCrate;
    // Uses the level settled above, not m_level, which may be 0.
    data.m_gearScore = InventoryItem::CalcGearScore(data.m_level, m_quality);
}

std::string RewardDefItem::GetNameStringID() const {
    switch (m_type) {
    case EType::NamedItem:
        if (const auto* named = GameData::GetInstance().GetItemGenerator().GetNamedItemTemplate(m_id))
            return named->m_name;
        break;
    case EType::GeneratedWeaponByTemplate:
        // Shields are named by their slot, so this test has to come before the one for the
        // subtype.
        if (m_slot == ItemSlot::Shield) return InventoryItem::GetSlotNameStringID(m_slot);
        if (m_subtype != ItemSubType::None) return InventoryItem::GetNameForWeaponSubtypeStringID(m_subtype);
        break;
    case EType::GeneratedArmorBySlot: return InventoryItem::GetSlotNameStringID(m_slot);
    case EType::GeneratedRandom: break;
    }
    return "STR_WARGEAR_ITEM_GENERIC";
}

ItemPtr RewardDefItem::GenerateItemFromRewardInst(const RewardInstanceDataItem& rewardInst, ZRRandom& seededRNG) const {
    // No slot means that the kind is still open. The weights are worked out for this quality just
    // before the draw, since the LootDrops instance is shared. The draw does not use seededRNG,
    // and it can come up with nothing.
    if (m_slot == ItemSlot::None) {
        LootDrops& loot = LootDrops::GetInstance();
        loot.RecalcWeights(true, m_quality);
        const LootDroppable* kind = loot.PickWeightedRandomDroppable();
        return kind ? LootDrops::GenerateItemCrate(*kind, rewardInst.m_level, m_quality, rewardInst.m_isPVPCrate)
                    : nullptr;
    }
    if (m_type == EType::NamedItem) {
        const ItemPtr item = GameData::GetInstance().GetItemGenerator().GenerateNamedItem(m_id, rewardInst.m_level,
                                                                                          m_quality, true, &seededRNG);
        // A named item is complete as it leaves the generator and is flagged so, unlike the plain
        // item below.
        if (item) item->SetAlreadyGenerated(true);
        return item;
    }
    // Only slot, quality, level and subtype are set here; seededRNG is not used for such an item.
    const auto item = std::make_shared<InventoryItem>(m_slot, m_quality, rewardInst.m_level);
    item->SetSubType(m_subtype);
    return item;
}

void RewardInstanceDataItem::Fill(const RewardInstance& inst, int scalingLevel) {
    // With a definition of another kind the data is left as it was.
    if (const auto* def = dynamic_cast<const RewardDefItem*>(inst.GetRewardDef()))
        def->PopulateInstanceData(*this, scalingLevel);
}

Color RewardInstanceDataItem::GetKeyColor() const { return InventoryItem::GetQualityColor(m_quality); }

std::shared_ptr<Sprite> RewardInstanceDataItem::GetBackingArt() const {
    return UIIcons::GetInstance().GetRewardBacking(ERewardBackings::Crate_Uncoloured);
}

std::string_view RewardInstanceDataItem::GetTooltipStringID() const {
    switch (m_quality) {
    case ItemQuality::Reinforced: return "STR_TOOLTIP_REWARD_GREEN_LOOT_CRATE";
    case ItemQuality::Superior: return "STR_TOOLTIP_REWARD_BLUE_LOOT_CRATE";
    case ItemQuality::Masterwork: return "STR_TOOLTIP_REWARD_PURPLE_LOOT_CRATE";
    case ItemQuality::Artifact: return "STR_TOOLTIP_REWARD_ORANGE_LOOT_CRATE";
    // These qualities have no tooltip of their own and give an empty id.
    case ItemQuality::Common:
    case ItemQuality::Mythical:
    case ItemQuality::Count: break;
    }
    return {};
}

std::shared_ptr<Sprite> RewardInstanceDataItem::GetCrateSprite() const {
    // Relies on EUICrateIcon listing its icons in the order of ItemQuality. A change to either
    // enum has to be made in both.
    return UIIcons::GetInstance().GetCrateIcon(static_cast<EUICrateIcon>(m_quality));
}

std::shared_ptr<Sprite> RewardInstanceDataItem::GetWeaponSprite_Main() const {
    // For a random item the subtype is None until it has been awarded.
    return UIIcons::GetInstance().GetWargearIconSmall(m_subType, false);
}

std::shared_ptr<Sprite> RewardInstanceDataItem::GetWeaponSprite_Glow() const {
    return UIIcons::GetInstance().GetWargearIconSmall(m_subType, true);
}
