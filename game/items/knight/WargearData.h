#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/math/Color.h"
#include "game/items/ItemEnums.h"
#include "game/items/knight/KnightModel.h"

class Texture;

// The entries of the wargear catalogue. An `m_name` is a text id; an `m_unlockId` is of "UnlockDefs", empty for free.

enum class WargearColorUsage { Primary, Trim, Secondary };
ENUM_NAMES(WargearColorUsage, Primary, Trim, Secondary);

enum class WargearLiveryType { Customizable, Premium, ItemSet };
ENUM_NAMES(WargearLiveryType, Customizable, Premium, ItemSet);

// A sub-type of item: where it is worn, and what its models are called.
struct WargearItemDef {
    struct AtlasRect {
        int x = 0, y = 0, width = 1, height = 1;  // pixels
    };
    static constexpr int kAtlasSide = 1024;

    std::string GetStringID() const;

    std::string_view id;
    ItemSlot slot;
    ItemSubType subType;
    bool weapon = false;
    bool liveryItem = false;  // painted into `uvRect` of the shared livery texture
    bool unlocked = false;    // these two as of the last UpdateItemSubTypeUnlocking
    bool availableForCrafting = false;
    std::string_view defaultSetId;
    AtlasRect uvRect;
};

struct WargearAttachmentDef {
    std::string_view id;           // as item models name it
    std::string_view attachPoint;  // the object in the knight's model
};

// One look in which some items have models.
struct WargearSetData {
    static void Describe(Fields<WargearSetData>& f);

    std::string m_setId;
    std::vector<std::string> m_items;  // ids of item definitions
    int m_minLevel = 0;                // of random drops, both included
    int m_maxLevel = 100;
    bool m_namedItemsOnly = false;
};

struct WargearColor {
    static constexpr std::string_view kNone = "none";  // the secondary colour of what has only one
    static void Describe(Fields<WargearColor>& f);

    std::string m_id;
    int m_idx = 0;
    std::string m_name;
    std::shared_ptr<Texture> m_gradientTex;  // in place of the ramp made from `m_uiColor`
    Color m_uiColor = Color::White();
    std::string m_unlockId;
    bool m_validForLoot = false;
};

// A pattern, a pattern layout or an emblem.
struct WargearTextureListEntry {
    static void Describe(Fields<WargearTextureListEntry>& f);

    std::string m_id;
    std::string m_name;
    std::string m_textureFileName;
    std::string m_maskFileName;  // cuts an emblem into the livery
    std::string m_thumbnailFileName;
    std::string m_unlockId;
    EItemEffectType m_bonusStatType = EItemEffectType::None;
    float m_bonusStatPercentage = 0;
    float m_bonusStatTime = 3;  // seconds
};

struct WargearLiveryData {
    static void Describe(Fields<WargearLiveryData>& f);

    // These three fall back on the first of the list. Null when it is empty.
    const WargearTextureListEntry* GetPattern(std::string_view id) const;
    const WargearTextureListEntry* GetPatternLayout(std::string_view id) const;
    const WargearTextureListEntry* GetPatternFromUnlockID(std::string_view unlockId) const;
    // Among the unlocked ones; null when there is none.
    const WargearTextureListEntry* GetRandomPattern() const;
    const WargearTextureListEntry* GetRandomLayout() const;

    WargearLiveryType m_type = WargearLiveryType::Customizable;
    std::string m_id;
    std::string m_name;
    std::string m_thumbnailFileName;
    KnightModel::MeshType m_knightModelMeshType = KnightModel::MeshType::ZerazoduRadove;
    std::string m_primaryCol;  // colour ids that the knight takes on with it
    std::string m_secondaryCol;
    std::string m_trimCol;
    bool m_hidden = false;  // from the customisation screen
    std::string m_unlockId;
    EItemEffectType m_bonusStatType = EItemEffectType::None;
    float m_bonusStatPercentage = 0;
    float m_bonusStatTime = 3;          // seconds
    std::string m_diffuseMapFileName;   // under "Wargear/Liveries"
    std::string m_specularMapFileName;  // under "Wargear/Liveries"
    std::string m_baseColMaskFileName;  // under "Wargear/Liveries"
    std::string m_trimMaskFileName;     // under "Wargear/Liveries"
    std::vector<WargearTextureListEntry> m_patternMaps;
    std::vector<WargearTextureListEntry> m_patternLayouts;
};
