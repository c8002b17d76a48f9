#pragma once

#include "game/gamedata/rewards/RewardDef.h"
#include "game/gamedata/rewards/RewardInstanceData.h"
#include "game/items/Forward.h"

class RewardInstanceDataItem final : public RewardInstanceData {
public:
    Color GetKeyColor() const override;
    std::shared_ptr<Sprite> GetBackingArt() const override;
    std::string_view GetTooltipStringID() const override;
    std::shared_ptr<Sprite> GetCrateSprite() const;
    std::shared_ptr<Sprite> GetWeaponSprite_Main() const;
    std::shared_ptr<Sprite> GetWeaponSprite_Glow() const;

    int m_level = 0;
    std::string m_nameStringID;
    int m_gearScore = 0;
    ItemQuality m_quality = ItemQuality::Common;
    bool m_itemTypeKnown = false;
    ItemSubType m_subType = ItemSubType::None;  // a random item learns it when it is awarded
    bool m_isPVPCrate = false;

private:
    void Fill(const RewardInstance& inst, int scalingLevel) override;
};

// A crate of wargear. It goes into the inventory as it is awarded, and never onto the pending list.
class RewardDefItem final : public RewardDef {
public:
    enum class EType { GeneratedRandom, GeneratedArmorBySlot, GeneratedWeaponByTemplate, NamedItem };

    explicit RewardDefItem(pugi::xml_node element);

    void Award(RewardInstance& inst, ItemCrateType crateType) override;
    std::string_view GetID() const override { return m_id; }
    std::unique_ptr<RewardInstanceData> CreateInstanceData() const override;
    void PopulateInstanceData(RewardInstanceDataItem& data, int scalingLevel) const;
    // Also for previews. The kind of a random item does not follow from the seed.
    ItemPtr GenerateItemFromRewardInst(const RewardInstanceDataItem& rewardInst, ZRRandom& seededRNG) const;

    ItemSubType GetItemSubType() const { return m_subtype; }
    ItemQuality GetQuality() const { return m_quality; }
    void SetQuality(ItemQuality quality) { m_quality = quality; }

private:
    void ReadKind(pugi::xml_node element);
    std::string GetNameStringID() const;

    EType m_type = EType::GeneratedRandom;
    int m_level;  // 0: the level that the reward is scaled to
    ItemQuality m_quality;
    ItemSlot m_slot = ItemSlot::None;
    std::string m_id;  // of the named item or the weapon template
    ItemSubType m_subtype;
    bool m_isPVPCrate;
};
