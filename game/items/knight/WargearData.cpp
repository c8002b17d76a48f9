/*
 * Names the fields of the catalogue's entries to the Fields system, and looks up the patterns and
 * layouts of a livery. The look-ups pass the livery's own lists to WargearLookUps and hand back
 * pointers to entries, not copies, so a result must not be kept beyond a change to those lists or
 * the end of the livery.
 */
#include "game/items/knight/WargearData.h"

#include "engine/data/Fields.h"
#include "engine/render/Texture.h"
#include "game/items/InventoryItem.h"
#include "game/items/knight/WargearLookUps.h"

// Weapons are named by sub-type because several share a slot, as Rendblade and PowerFist share
// Weapon_Melee. Armour has one sub-type to a slot, so the slot's name will do.
std::string WargearItemDef::GetStringID() const {
    return weapon ? InventoryItem::GetNameForWeaponSubtypeStringID(subType) : InventoryItem::GetSlotNameStringID(slot);
}

void WargearSetData::Describe(Fields<WargearSetData>& f) {
    FIELD(m_setId);
    FIELD(m_items);
    FIELD(m_minLevel);
    FIELD(m_maxLevel);
    FIELD(m_namedItemsOnly);
}

void WargearColor::Describe(Fields<WargearColor>& f) {
    FIELD(m_id);
    FIELD(m_idx);
    FIELD(m_name);
    FIELD(m_gradientTex);
    FIELD(m_uiColor);
    FIELD(m_unlockId);
    FIELD(m_validForLoot);
}

void WargearTextureListEntry::Describe(Fields<WargearTextureListEntry>& f) {
    FIELD(m_id);
    FIELD(m_name);
    FIELD(m_textureFileName);
    FIELD(m_maskFileName);
    FIELD(m_thumbnailFileName);
    FIELD(m_unlockId);
    FIELD(m_bonusStatType);
    FIELD(m_bonusStatPercentage);
    FIELD(m_bonusStatTime);
}

void WargearLiveryData::Describe(Fields<WargearLiveryData>& f) {
    FIELD(m_type);
    FIELD(m_id);
    FIELD(m_name);
    FIELD(m_thumbnailFileName);
    FIELD(m_knightModelMeshType);
    FIELD(m_primaryCol);
    FIELD(m_secondaryCol);
    FIELD(m_trimCol);
    FIELD(m_hidden);
    FIELD(m_unlockId);
    FIELD(m_bonusStatType);
    FIELD(m_bonusStatPercentage);
    FIELD(m_bonusStatTime);
    FIELD(m_diffuseMapFileName);
    FIELD(m_specularMapFileName);
    FIELD(m_baseColMaskFileName);
    FIELD(m_trimMaskFileName);
    FIELD(m_patternMaps);
    FIELD(m_patternLayouts);
}

const WargearTextureListEntry* WargearLiveryData::GetPattern(std::string_view id) const {
    return WargearLookUps::FindOrFirst(m_patternMaps, id);
}

const WargearTextureListEntry* WargearLiveryData::GetPatternLayout(std::string_view id) const {
    return WargearLookUps::FindOrFirst(m_patternLayouts, id);
}

// Compares with m_unlockId in place of the id. An unlock id that no pattern has still yields the
// first pattern, so a result is no proof of a match.
const WargearTextureListEntry* WargearLiveryData::GetPatternFromUnlockID(std::string_view unlockId) const {
    return WargearLookUps::FindOrFirst(m_patternMaps, unlockId, &WargearTextureListEntry::m_unlockId);
}

// Unlike the look-ups by id, this has no fallback to the first entry, so callers must expect null
// even when the list has patterns.
const WargearTextureListEntry* WargearLiveryData::GetRandomPattern() const {
    return WargearLookUps::RandomUnlocked(m_patternMaps);
}

const WargearTextureListEntry* WargearLiveryData::GetRandomLayout() const {
    return WargearLookUps::RandomUnlocked(m_patternLayouts);
}
