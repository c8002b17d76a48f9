#pragma once

#include <array>
#include <span>

#include "game/items/knight/WargearData.h"

class Material;
class SceneObject;
class WargearSet;
class ZRRandom;

// The catalogue of all that gives wargear its look: sets, liveries, palettes, emblems and materials.
// Look-ups give null for what it lacks, and their results last for the run. The sub-type None stands for any.
class WargearDatabase final : public DataAsset {
public:
    using MaterialList = std::vector<std::shared_ptr<Material>>;

    static void Describe(Fields<WargearDatabase>& f);
    void OnLoaded() override;
    static WargearDatabase* GetInstance();  // null without the asset "Wargear/WargearDatabase"

    // The fixed tables. Item definitions stand in the order of the sub-types.
    static std::span<const WargearItemDef> GetItemDefs();
    static const WargearItemDef* GetItemDef(int index);
    static const WargearItemDef* GetItemDef(ItemSubType subType) { return GetItemDef(static_cast<int>(subType)); }
    static const WargearItemDef* FindItemDef(std::string_view id);
    static const WargearItemDef* FindItemDef(ItemSlot slot, ItemSubType subType = ItemSubType::None);
    static std::span<const WargearAttachmentDef> GetAttachmentDefs();
    static const WargearAttachmentDef* FindAttachmentDef(std::string_view id);
    // With `checkRendblade`, a selected mission decides whether a Rendblade can be crafted, as the tutorial needs.
    static void UpdateItemSubTypeUnlocking(bool checkRendblade);
    static std::vector<ItemSubType> GetUnlockedItemSubTypes();             // as of that update
    static std::vector<ItemSubType> GetUnlockedForCraftingItemSubTypes();  // as of now

    // Paths of assets
    static std::string GetWargearItemTemplateFilename(std::string_view setId, std::string_view itemId);
    static std::string GetWargearLiveryResourceFileName(std::string_view fileName);
    static std::string_view GetWargearLiveryBaseResourcePath() { return "Wargear/Liveries"; }
    static std::string_view GetWargearEmblemsBaseResourcePath() { return "Wargear/Emblems"; }
    static std::string_view GetWargearItemTextureBaseResourcePath() { return "Wargear/ItemTextures"; }
    static std::shared_ptr<Texture> LoadEmblemThumbnail(const WargearTextureListEntry* entry);
    static std::shared_ptr<Texture> LoadPatternThumbnail(const WargearTextureListEntry* entry);
    static std::shared_ptr<Texture> LoadLiveryThumbnail(const WargearLiveryData* livery);

    // For authors: see WargearSet.h. What has been looked up before is no longer valid.
    void AddSet(const WargearSet& set);
    void AddAuthoredBelow(const SceneObject& root);

    // Sets
    const std::vector<WargearSetData>& GetSets() const { return m_sets; }
    int GetNumSets() const { return static_cast<int>(m_sets.size()); }
    int GetNumItems() const;
    bool DoesItemExist(std::string_view itemId, std::string_view setId) const;
    bool IsSetValid(std::string_view setId, ItemSlot slot, ItemSubType subType) const;
    // Draws once, unless no set fits and the item's default one is given.
    std::string SelectValidSet(ItemSlot slot, ItemSubType subType, ItemQuality, int level, ZRRandom& seededRNG) const;

    // Liveries and emblems
    const std::vector<WargearLiveryData>& GetLiveries() const { return m_liveries; }
    int GetNumLiveries() const { return static_cast<int>(m_liveries.size()); }
    const WargearLiveryData* GetLivery(std::string_view id) const;
    bool DoesLiveryExist(std::string_view id) const { return GetLivery(id) != nullptr; }
    std::vector<const WargearLiveryData*> GetLiveriesForCustomisationScreen() const;
    const std::vector<WargearTextureListEntry>& GetEmblems() const { return m_emblemOverlays; }
    const WargearTextureListEntry* GetEmblem(std::string_view id) const;  // the first one for an unknown id
    const WargearTextureListEntry* GetRandomEmblem() const;               // an unlocked one

    // Colours
    const std::vector<WargearColor>& GetPalette(WargearColorUsage usage) const;
    const WargearColor* GetWargearColor(WargearColorUsage usage, std::string_view id) const;
    std::string GetDefaultColor(WargearColorUsage usage) const;
    const WargearColor* GetRandomColor(WargearColorUsage usage) const;                           // an unlocked one
    const WargearColor* GetRandomDropColor(WargearColorUsage usage, ZRRandom& seededRNG) const;  // always draws once
    // 256 x 1 pixels, from black through the colour to its highlight.
    std::shared_ptr<Texture> GetColorGradient(WargearColorUsage usage, std::string_view colorId);

    // What is unlocked, then what costs soft currency, hard currency, progress.
    std::vector<const WargearColor*> GetSortedPalette(WargearColorUsage usage) const;
    static std::vector<const WargearTextureListEntry*> GetSortedTextureList(
        const std::vector<WargearTextureListEntry>& list);
    static std::vector<const WargearLiveryData*> GetSortedLiveriesList(std::vector<const WargearLiveryData*> list);

    // One for each value of ItemSlot, of which any may be null.
    const MaterialList* GetItemSlotMaterials(KnightModel::MeshType meshType) const;

    std::vector<WargearSetData> m_sets;
    std::vector<WargearLiveryData> m_liveries;
    MaterialList m_itemSlotMaterials;
    MaterialList m_vezidiverodItemSlotMaterials;  // also of the Vardreth knight
    MaterialList m_ostrevanKnightItemSlotMaterials;
    std::vector<WargearColor> m_colorsPrimary;  // the first of each palette is its default
    std::vector<WargearColor> m_colorsTrim;
    std::vector<WargearColor> m_colorsSecondary;
    std::vector<WargearTextureListEntry> m_emblemOverlays;
    std::shared_ptr<Texture> m_checkerboardTexture;  // stands in for a missing diffuse texture
    std::shared_ptr<Texture> m_plainBlackTexture;    // an empty mask
    std::shared_ptr<Material> m_simpleBlitMtl, m_maskedColourizeMtl, m_emblemsAndPatternMtl;   // bake the livery
    std::shared_ptr<Material> m_orangeGlowMat, m_orangeEyesMat, m_blueGlowMat, m_blueEyesMat;  // helm lenses
    std::shared_ptr<Material> m_greenGlowMat, m_greenEyesMat, m_purpleGlowMat, m_purpleEyesMat;

private:
    struct GradientCacheEntry {
        std::string id;
        WargearColorUsage usage = WargearColorUsage::Primary;
        std::shared_ptr<Texture> gradient;
        double lastUsed = 0;  // seconds
    };

    std::array<GradientCacheEntry, 16> m_gradientCache;
    WargearLiveryData m_customisableLivery{.m_id = "custom001", .m_name = "[Customizable]"};
};
