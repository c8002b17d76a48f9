/*
 * Keeps one entry for each texture file name, with flags for how the texture is used and a bit for
 * each knight that uses it. Load adds an entry or widens its flags, MarkAsUnused takes a knight
 * off, and Flush drops what has no use left. Marking alone frees nothing, and a texture that is
 * loaded again before the flush survives it.
 */
#include "game/items/look/WargearTexturerCache.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/assets/Assets.h"
#include "engine/core/PerRun.h"
#include "engine/render/Texture.h"
#include "game/items/knight/WargearDatabase.h"

WargearTexturerCache& WargearTexturerCache::GetInstance() { return PerRun<WargearTexturerCache>(); }

const WargearCachedTexture* WargearTexturerCache::Load(TexCacheKnightInstance knight, std::string_view fileName,
                                                       std::string_view basePath, bool usedInBake, bool usedDirectly) {
    // The file name alone is the key, so a base path counts only on the first load of a name.
    auto entry = std::ranges::find(m_textureCache, fileName, &WargearCachedTexture::m_texFileName);
    if (entry == m_textureCache.end()) {
        auto texture = Assets::Load<Texture>(fmt::format("{}/{}", basePath, fileName));
        if (!texture) return nullptr;
        entry = m_textureCache.insert(entry, {std::string(fileName), std::move(texture)});
    }
    entry->m_usedInBake |= usedInBake;
    entry->m_usedDirectly |= usedDirectly;
    entry->m_knightinstancesUsedOn |= static_cast<int>(knight);
    return &*entry;
}

const WargearCachedTexture* WargearTexturerCache::Find(std::string_view fileName) const {
    const auto entry = std::ranges::find(m_textureCache, fileName, &WargearCachedTexture::m_texFileName);
    return entry == m_textureCache.end() ? nullptr : &*entry;
}

void WargearTexturerCache::MarkAsUnused(TexCacheKnightInstance knight) {
    constexpr int kNobody = static_cast<int>(TexCacheKnightInstance::None);
    for (WargearCachedTexture& entry : m_textureCache) {
        // With Player and Opponent both set the bits are 7; taking off Player leaves 5, and taking
        // off Opponent as well leaves 1, which is nobody.
        entry.m_knightinstancesUsedOn = (entry.m_knightinstancesUsedOn & ~static_cast<int>(knight)) | kNobody;
        // Both knights share the two use flags, so they can be cleared only once neither knight is
        // left.
        if (entry.m_knightinstancesUsedOn == kNobody) entry.m_usedInBake = entry.m_usedDirectly = false;
    }
}

void WargearTexturerCache::Flush(bool includingBakeTextures) {
    const WargearDatabase* database = WargearDatabase::GetInstance();
    std::erase_if(m_textureCache, [&](const WargearCachedTexture& entry) {
        if (entry.m_usedDirectly || (entry.m_usedInBake && !includingBakeTextures)) return false;
        // The database holds this texture too, so its asset must not be released from here.
        if (database && entry.m_tex == database->m_checkerboardTexture) return false;
        Assets::Release(entry.m_tex->AssetPath());
        return true;
    });
}
