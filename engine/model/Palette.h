#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/assets/Asset.h"
#include "engine/math/Color.h"

struct AssetFile;

// One colour of the palette.
struct Swatch {
    Color color = Color::White();
    float glow = 0;
    int coat = 0;  // which paint of a livery takes its place: 1 main, 2 second, 3 trim; 0 for none
};

// The named colours in which all models are painted: assets/models/Project.palette.
class Palette final : public Asset {
public:
    using AssetKind = Palette;
    static std::shared_ptr<Palette> Read(const AssetFile& file);

    static std::optional<Swatch> Find(std::string_view name);

private:
    std::map<std::string, Swatch, std::less<>> m_swatches;
};
