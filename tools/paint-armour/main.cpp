// Paints the sheets under assets/armour/ into pictures, which load much faster than they are painted: the sprite
// "Tower" of the sheet "Wargear/Emblems" becomes the texture "Wargear/Emblems/Tower". A sprite whose name begins with a
// small letter is only a piece of others.
#include <fmt/format.h>
#include <stb_image_write.h>

#include <cctype>
#include <filesystem>

#include "engine/assets/Assets.h"
#include "engine/canvas/SpriteSheet.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "engine/core/Signal.h"

namespace {

void PaintSheet(const SpriteSheet& sheet, const std::string& folder) {
    std::error_code ignored;  // writing will fail, and say why
    std::filesystem::remove_all(folder, ignored);
    std::filesystem::create_directories(folder, ignored);
    for (const SpriteDesign& design : sheet.designs) {
        if (std::islower(static_cast<unsigned char>(design.name.front()))) continue;
        const std::string file = fmt::format("{}/{}.png", folder, design.name);
        Files::Replace(file, design.Render(design.density)->EncodePng(), Files::Readers::Everyone);
    }
}

}  // namespace

int main(int argc, char** argv) {
    if (argc != 3) return Log::Error("usage: paint-armour ASSET-FOLDER OUTPUT-FOLDER"), 2;
    bool failed = false;
    const Subscription listening =
        Log::Listen([&](const Log::Entry& entry) { failed |= entry.level >= Log::Level::Warning; });

    stbi_write_force_png_filter =
        0;  // unfiltered, these flat pictures are as small and load in less than half the time
    SpriteSheet::AddLoaders();
    Assets::AddFolder(argv[1]);
    for (const std::string& path : Assets::List<SpriteSheet>("Wargear/"))
        if (const auto sheet = Assets::Load<SpriteSheet>(path)) PaintSheet(*sheet, fmt::format("{}/{}", argv[2], path));
    EndPerRunState();
    return failed ? 1 : 0;
}
