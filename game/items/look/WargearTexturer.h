#pragma once

#include <array>
#include <memory>
#include <string_view>

#include "game/items/Forward.h"
#include "game/items/knight/WargearData.h"
#include "game/items/look/WargearTexturerCache.h"

class Material;
class RenderTexture;
class WargearDatabase;
class WargearItem;
struct WargearSlotState;

enum class WargearTexture { Livery, Cannon, CarapaceWeapon, MeleeWeapon, Helm, Count };

// Paints the textures of one knight: an atlas for its armour, and one each for the helm and the three large weapons.
// They are drawn on the graphics processor and stay there. Their alpha is the gloss. See docs/knight.md.
class WargearTexturer {
public:
    using TexturePtr = std::shared_ptr<Texture>;

    explicit WargearTexturer(WargearDatabase& database);

    static WargearTexture GetTextureEnumForSlot(ItemSlot slot);
    TexturePtr GetTextureForSlot(ItemSlot slot) const;  // null until it is baked
    // To be painted all over: it is the last one of its kind where that has the size, since making one costs as much as
    // a bake. The sides are halved on devices that ask for it.
    std::shared_ptr<RenderTexture> AllocTexture(WargearTexture kind);
    std::shared_ptr<RenderTexture> AllocTexture(WargearTexture kind, int width, int height);

    // The sources, which must be cached before they are baked from
    const WargearCachedTexture* LoadTextureViaCache(TexCacheKnightInstance knight, std::string_view fileName,
                                                    std::string_view basePath, bool usedInBake, bool usedDirectly);
    TexturePtr GetTextureFromCache(std::string_view relativeFileName, bool setStateForBaking,
                                   TexturePtr fallback = nullptr) const;
    struct File {
        std::string_view folder, name;
    };
    static std::vector<File> FilesOfLivery(const WargearDatabase& database, const KnightState& state,
                                           const WargearLiveryData& livery);
    void CacheTexturesForItem(TexCacheKnightInstance knight, const WargearItem& item);
    void CacheTexturesForLivery(TexCacheKnightInstance knight, const KnightState& state,
                                const WargearLiveryData& livery);
    void MarkCachedTexturesAsUnused(TexCacheKnightInstance knight) { m_textureCache.MarkAsUnused(knight); }
    void FlushUnusedTextures(bool bIncludingBakeTextures) { m_textureCache.Flush(bIncludingBakeTextures); }

    // Baking
    void UpdateItemTexture(const KnightState& state, const WargearSlotState& slot);
    void BeginLiveryTextureUpdate();
    void UpdateLiveryTextureRegion(const KnightState& state, const WargearSlotState& slot);
    void EndLiveryTextureUpdate() { m_LiveryRT = nullptr; }
    static void BlitRect(RenderTexture& target, const Material* material, const TexturePtr& mainTexture,
                         const WargearItemDef::AtlasRect& rect);

    // The armour of a Vezid Iverod smoulders in its cracks.
    static void SetMagmaKeywords(const KnightState& state, const WargearSlotState& slot);

private:
    // All that goes into the two colouring passes. Shaders read a missing texture as white.
    struct Coats {
        TexturePtr diffuse, specular, baseMask, trimMask, pattern, patternMask, emblem, emblemMask;
        std::string_view primaryColor, secondaryColor, trimColor;
    };

    Coats PlainCoats(const KnightState& state, const WargearSlotState& slot, std::string_view diffuse,
                     std::string_view specular, std::string_view trimMask) const;
    TexturePtr MaskOrBlack(std::string_view fileName) const;
    void Paint(RenderTexture& target, const Coats& coats, const WargearItemDef::AtlasRect& rect);

    WargearDatabase& m_database;
    WargearTexturerCache& m_textureCache;
    std::array<std::shared_ptr<RenderTexture>, static_cast<size_t>(WargearTexture::Count)> m_wargearTextures;
    std::shared_ptr<RenderTexture> m_LiveryRT;  // only between Begin and End
    std::shared_ptr<Material> m_mtlSimpleBlit, m_mtlMaskAndColorize, m_mtlEmblemsAndPattern;
    int m_downscaleFactor;
};
