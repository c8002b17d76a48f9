#include "game/items/look/WargearTexturer.h"

#include "engine/render/Graphics.h"
#include "engine/render/Material.h"
#include "engine/render/RenderTexture.h"
#include "engine/scene/Template.h"
#include "game/items/knight/KnightState.h"
#include "game/items/knight/WargearDatabase.h"
#include "game/items/look/WargearItem.h"
#include "game/items/look/WargearSlotState.h"
#include "game/presentation/rendering/PerformanceManager.h"

namespace {

constexpr int kLiverySide = WargearItemDef::kAtlasSide;  // pixels
constexpr int kItemTextureSide = 256;
constexpr WargearItemDef::AtlasRect kWholeAtlas{0, 0, kLiverySide, kLiverySide};
constexpr Color kBareMetal{0.36f, 0.38f, 0.42f, 0.5f};  // of armour slots that have never held an item

std::shared_ptr<Material> CopyIfAny(const std::shared_ptr<Material>& material) {
    return material ? material->Copy() : nullptr;
}

std::string_view TextureFileOf(const WargearTextureListEntry* entry) {
    return entry ? std::string_view(entry->m_textureFileName) : "";
}

std::string_view MaskFileOf(const WargearTextureListEntry* entry) {
    return entry ? std::string_view(entry->m_maskFileName) : "";
}

}  // namespace

WargearTexturer::WargearTexturer(WargearDatabase& database)
    : m_database(database),
      m_textureCache(WargearTexturerCache::GetInstance()),
      m_mtlSimpleBlit(CopyIfAny(database.m_simpleBlitMtl)),
      m_mtlMaskAndColorize(CopyIfAny(database.m_maskedColourizeMtl)),
      m_mtlEmblemsAndPattern(CopyIfAny(database.m_emblemsAndPatternMtl)),
      m_downscaleFactor(PerformanceManager::LowResCustomisation() ? 2 : 1) {}

WargearTexture WargearTexturer::GetTextureEnumForSlot(ItemSlot slot) {
    if (slot == ItemSlot::Helm) return WargearTexture::Helm;
    if (slot == ItemSlot::Weapon_Cannon) return WargearTexture::Cannon;
    if (slot == ItemSlot::Weapon_Carapace) return WargearTexture::CarapaceWeapon;
    return slot == ItemSlot::Weapon_Melee ? WargearTexture::MeleeWeapon : WargearTexture::Livery;
}

WargearTexturer::TexturePtr WargearTexturer::GetTextureForSlot(ItemSlot slot) const {
    return slot == ItemSlot::None ? nullptr : m_wargearTextures[static_cast<size_t>(GetTextureEnumForSlot(slot))];
}

std::shared_ptr<RenderTexture> WargearTexturer::AllocTexture(WargearTexture kind) {
    const int side = kind == WargearTexture::Livery ? kLiverySide : kItemTextureSide;
    return AllocTexture(kind, side, side);
}

std::shared_ptr<RenderTexture> WargearTexturer::AllocTexture(WargearTexture kind, int width, int height) {
    const RenderTextureOptions options{width / m_downscaleFactor, height / m_downscaleFactor};
    std::shared_ptr<RenderTexture>& texture = m_wargearTextures[static_cast<size_t>(kind)];
    if (texture && texture->Options() == options) return texture;
    texture = RenderTexture::Create(options);
    texture->sampling = {.mipmaps = true};
    return texture;
}

const WargearCachedTexture* WargearTexturer::LoadTextureViaCache(TexCacheKnightInstance knight,
                                                                 std::string_view fileName, std::string_view basePath,
                                                                 bool usedInBake, bool usedDirectly) {
    return m_textureCache.Load(knight, fileName, basePath, usedInBake, usedDirectly);
}

WargearTexturer::TexturePtr WargearTexturer::GetTextureFromCache(std::string_view relativeFileName,
                                                                 bool setStateForBaking, TexturePtr fallback) const {
    const WargearCachedTexture* entry = m_textureCache.Find(relativeFileName);
    if (!entry) return fallback;
    if (setStateForBaking) entry->m_tex->sampling = {.filter = TextureFilter::Point};
    return entry->m_tex;
}

void WargearTexturer::CacheTexturesForItem(TexCacheKnightInstance knight, const WargearItem& item) {
    const std::string_view folder = WargearDatabase::GetWargearItemTextureBaseResourcePath();
    for (const std::string* file :
         {&item.m_DiffuseMapFileName, &item.m_SpecularMapFileName, &item.m_PrimaryMaskFileName,
          &item.m_SecondaryMaskFileName, &item.m_TrimMaskFileName, &item.m_DamageMapFileName})
        LoadTextureViaCache(knight, *file, folder, true, false);
    LoadTextureViaCache(knight, item.m_NormalMapFileName, folder, false, true);
}

std::vector<WargearTexturer::File> WargearTexturer::FilesOfLivery(const WargearDatabase& database,
                                                                  const KnightState& state,
                                                                  const WargearLiveryData& livery) {
    std::vector<File> files;
    const auto add = [&](std::string_view folder, std::initializer_list<std::string_view> names) {
        for (const std::string_view name : names) files.push_back({folder, name});
    };
    const std::string_view liveries = WargearDatabase::GetWargearLiveryBaseResourcePath();
    add(liveries, {livery.m_diffuseMapFileName, livery.m_specularMapFileName});
    if (livery.m_type != WargearLiveryType::Customizable) return files;

    add(liveries, {livery.m_trimMaskFileName, livery.m_baseColMaskFileName,
                   TextureFileOf(livery.GetPattern(state.m_currentPattern)),
                   TextureFileOf(livery.GetPatternLayout(state.m_currentPatternLayout))});
    const WargearTextureListEntry* emblem = database.GetEmblem(state.m_currentEmblem);
    add(WargearDatabase::GetWargearEmblemsBaseResourcePath(), {TextureFileOf(emblem), MaskFileOf(emblem)});
    return files;
}

void WargearTexturer::CacheTexturesForLivery(TexCacheKnightInstance knight, const KnightState& state,
                                             const WargearLiveryData& livery) {
    for (const auto& [folder, name] : FilesOfLivery(m_database, state, livery))
        LoadTextureViaCache(knight, name, folder, true, false);
}

void WargearTexturer::UpdateItemTexture(const KnightState& state, const WargearSlotState& slot) {
    const WargearItem* item = slot.m_loadedTemplate ? slot.m_loadedTemplate->Root().Get<WargearItem>() : nullptr;
    if (!item) return;

    // The gun shows the livery texture, which is baked after the items.
    if (const WargearTexture kind = GetTextureEnumForSlot(slot.m_slot); kind != WargearTexture::Livery) {
        Coats coats =
            PlainCoats(state, slot, item->m_DiffuseMapFileName, item->m_SpecularMapFileName, item->m_TrimMaskFileName);
        coats.baseMask = GetTextureFromCache(item->m_PrimaryMaskFileName, true);
        coats.pattern = nullptr;
        const bool ironsunder = state.m_currentSpecialLivery == SpecialLiveries::kIronsunder;
        if (ironsunder && item->Object().Name().find("Helm") == std::string::npos)
            coats.primaryColor = slot.m_secondaryCol;
        const bool twoColors = slot.m_paintState == ItemPaintState::Painted && !slot.m_secondaryCol.empty() &&
                               slot.m_secondaryCol != WargearColor::kNone;
        if (ironsunder || twoColors) coats.patternMask = MaskOrBlack(item->m_SecondaryMaskFileName);
        Paint(*AllocTexture(kind), coats, kWholeAtlas);
    }

    const auto& templates = *m_database.GetItemSlotMaterials(KnightModel::MeshType::ZerazoduRadove);
    if (const auto& material = templates[static_cast<size_t>(slot.m_slot)]) {
        material->SetTexture("_BumpMap", GetTextureFromCache(item->m_NormalMapFileName, false));
        material->SetTexture("_Damage", GetTextureFromCache(item->m_DamageMapFileName, false));
    }
}

void WargearTexturer::BeginLiveryTextureUpdate() {
    m_LiveryRT = AllocTexture(WargearTexture::Livery);
    Graphics::Clear(*m_LiveryRT, kBareMetal);
}

void WargearTexturer::UpdateLiveryTextureRegion(const KnightState& state, const WargearSlotState& slot) {
    SetMagmaKeywords(state, slot);
    if (!slot.m_livery || !m_LiveryRT) return;

    const WargearLiveryData& livery = *slot.m_livery;
    const WargearItemDef::AtlasRect& rect = WargearDatabase::FindItemDef(slot.m_slot)->uvRect;
    Coats coats =
        PlainCoats(state, slot, livery.m_diffuseMapFileName, livery.m_specularMapFileName, livery.m_trimMaskFileName);
    if (livery.m_type != WargearLiveryType::Customizable) {
        if (m_mtlSimpleBlit) m_mtlSimpleBlit->SetTexture("_SpecMap", coats.specular);
        return BlitRect(*m_LiveryRT, m_mtlSimpleBlit.get(), coats.diffuse, rect);
    }

    coats.baseMask = GetTextureFromCache(livery.m_baseColMaskFileName, false);
    if (slot.m_paintState == ItemPaintState::Painted) {
        const WargearTextureListEntry* emblem = m_database.GetEmblem(state.m_currentEmblem);
        coats.pattern = MaskOrBlack(TextureFileOf(livery.GetPattern(state.m_currentPattern)));
        coats.emblem = MaskOrBlack(TextureFileOf(emblem));
        coats.emblemMask = MaskOrBlack(MaskFileOf(emblem));
        if (slot.m_secondaryCol != WargearColor::kNone)
            coats.patternMask = MaskOrBlack(TextureFileOf(livery.GetPatternLayout(state.m_currentPatternLayout)));
    }
    Paint(*m_LiveryRT, coats, rect);
}

void WargearTexturer::BlitRect(RenderTexture& target, const Material* material, const TexturePtr& mainTexture,
                               const WargearItemDef::AtlasRect& rect) {
    if (!material || !mainTexture) return;
    const Vec2 corner(rect.x, rect.y), size(rect.width, rect.height), atlas(kLiverySide);
    Graphics::BlitPart(*mainTexture, target, Rect::FromMinMax(corner / atlas, (corner + size) / atlas), *material);
}

void WargearTexturer::SetMagmaKeywords(const KnightState& state, const WargearSlotState& slot) {
    if (!slot.m_livery || !slot.m_instancedMtl) return;
    const bool magma = state.m_knightMesh == KnightModel::MeshType::VezidIverod;
    slot.m_instancedMtl->SetKeyword("MAGMA_FX_ON", magma);
    slot.m_instancedMtl->SetKeyword("MAGMA_FX_OFF", !magma);
}

// Without pattern or emblem.
WargearTexturer::Coats WargearTexturer::PlainCoats(const KnightState& state, const WargearSlotState& slot,
                                                   std::string_view diffuse, std::string_view specular,
                                                   std::string_view trimMask) const {
    const TexturePtr& black = m_database.m_plainBlackTexture;
    return {.diffuse = GetTextureFromCache(diffuse, true, m_database.m_checkerboardTexture),
            .specular = GetTextureFromCache(specular, true),
            .trimMask = MaskOrBlack(trimMask),
            .pattern = black,
            .patternMask = black,
            .emblem = black,
            .emblemMask = black,
            .primaryColor = slot.m_primaryCol,
            .secondaryColor = slot.m_secondaryCol,
            .trimColor = state.m_currentTrimColor};
}

WargearTexturer::TexturePtr WargearTexturer::MaskOrBlack(std::string_view fileName) const {
    return GetTextureFromCache(fileName, true, m_database.m_plainBlackTexture);
}

void WargearTexturer::Paint(RenderTexture& target, const Coats& coats, const WargearItemDef::AtlasRect& rect) {
    if (!m_mtlMaskAndColorize || !m_mtlEmblemsAndPattern) return;

    Material& first = *m_mtlMaskAndColorize;
    first.SetTexture("_BaseColMask", coats.baseMask);
    first.SetTexture("_SpecMap", coats.specular);
    first.SetTexture("_TrimMask", coats.trimMask);
    first.SetTexture("_PrimaryCol", m_database.GetColorGradient(WargearColorUsage::Primary, coats.primaryColor));
    first.SetTexture("_TrimCol", m_database.GetColorGradient(WargearColorUsage::Trim, coats.trimColor));
    first.SetTexture("_EmblemMask", coats.emblemMask);
    BlitRect(target, &first, coats.diffuse, rect);

    if (!coats.patternMask) return;
    Material& second = *m_mtlEmblemsAndPattern;
    second.SetTexture("_PatternTex", coats.pattern);
    second.SetTexture("_TrimMask", coats.trimMask);
    second.SetTexture("_PatternMask", coats.patternMask);
    second.SetTexture("_SecondaryCol", m_database.GetColorGradient(WargearColorUsage::Secondary, coats.secondaryColor));
    second.SetTexture("_EmblemOverlay", coats.emblem);
    second.SetTexture("_EmblemMask", coats.emblemMask);
    BlitRect(target, &second, coats.diffuse, rect);
}
