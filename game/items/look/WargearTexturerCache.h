#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

class Texture;

enum class TexCacheKnightInstance { None = 1, Player = 2, Opponent = 4 };

struct WargearCachedTexture {
    std::string m_texFileName;
    std::shared_ptr<Texture> m_tex;
    bool m_usedInBake = false;
    bool m_usedDirectly = false;                                                   // on a material
    int m_knightinstancesUsedOn = static_cast<int>(TexCacheKnightInstance::None);  // that bit always stays
};

// The textures that both knights are painted from, each kept for as long as either needs it.
class WargearTexturerCache {
public:
    static WargearTexturerCache& GetInstance();

    // Null for what is no texture. An entry is valid until the next Load or Flush.
    const WargearCachedTexture* Load(TexCacheKnightInstance knight, std::string_view fileName,
                                     std::string_view basePath, bool usedInBake, bool usedDirectly);
    const WargearCachedTexture* Find(std::string_view fileName) const;
    void MarkAsUnused(TexCacheKnightInstance knight);
    void Flush(bool includingBakeTextures);

    const std::vector<WargearCachedTexture>& GetCachedTextures() const { return m_textureCache; }

private:
    std::vector<WargearCachedTexture> m_textureCache;
};
