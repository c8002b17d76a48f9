#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/render/DrawKind.h"

struct AssetFile;

// A ".warmup" file: the kinds of draw that a part of the game is made of. A driver needs about a tenth of a second for
// each when it first meets it, so a sample of each is drawn beforehand, while the player waits anyway.
class WarmUp final : public Asset {
public:
    using AssetKind = WarmUp;

    static std::shared_ptr<WarmUp> Read(const AssetFile& file);

    // Draws as much more of that file as fits into this frame. True when nothing is left, which it is at once unless
    // every frame is really drawn. What was warmed up stays so until the quality changes.
    static bool Continue(std::string_view name, bool withShadows = false);

    // From now on a draw that none of the files begun so far lists is an error, which gives the line to add.
    static void ReportColdDraws();

    std::vector<DrawKind> kinds;
    bool hasLamps = false;  // a Light that is no sun may shine on them
};
