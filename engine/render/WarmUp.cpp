#include "engine/render/WarmUp.h"

#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <map>

#include "engine/assets/Assets.h"
#include "engine/core/PerRun.h"
#include "engine/data/XmlFile.h"
#include "engine/render/Graphics.h"
#include "engine/render/Quality.h"
#include "engine/render/RenderPass.h"
#include "engine/render/RenderTexture.h"

namespace warm_up {
namespace {

// No further sample is begun after this. One takes a few milliseconds when the driver finds it in its cache on disk.
constexpr std::chrono::milliseconds kShareOfFrame(15);

// What the driver's code depends on, besides the kinds.
struct Terms {
    int shaderDetail = 0;
    int samples = 0;
    bool withShadows = false;
    bool operator==(const Terms&) const = default;
};

struct Progress {
    std::shared_ptr<WarmUp> file;  // holds the shaders, or each scene would compile its own again
    Terms terms;
    size_t kind = 0;
    size_t light = 0;
};

struct Warmth {
    std::map<std::string, Progress, std::less<>> begun;
    std::vector<DrawKind> reported;
    Subscription watch;
};

void DrawNextSample(Progress& progress) {
    const DrawKind& kind = progress.file->kinds[progress.kind];
    const std::vector<DrawKind::Light> lights = kind.Lights(progress.terms.withShadows, progress.file->hasLamps);
    for (const std::shared_ptr<RenderPass>& pass : kind.Sample(lights[progress.light])) Graphics::DrawNow(*pass);
    if (++progress.light < lights.size()) return;
    progress.light = 0;
    ++progress.kind;
}

void ReportIfCold(const RenderPass& pass, const DrawCall& call) {
    Warmth& warmth = PerRun<Warmth>();
    const DrawKind kind = DrawKind::Of(pass, call);
    const bool inLamplight = !pass.lighting.lamps.empty() && kind.HeedsLamps();
    for (const auto& [name, progress] : warmth.begun)
        if (progress.file && (progress.file->hasLamps || !inLamplight) &&
            std::ranges::count(progress.file->kinds, kind))
            return;
    if (std::ranges::count(warmth.reported, kind)) return;
    warmth.reported.push_back(kind);
    Log::Error(fmt::format("drawn{} without a warm-up: {}", inLamplight ? " among lamps" : "", kind.ToXml()));
}

}  // namespace
}  // namespace warm_up

std::shared_ptr<WarmUp> WarmUp::Read(const AssetFile& file) {
    const std::unique_ptr<XmlFile> xml = file.ReadXml();
    if (!xml) return nullptr;
    auto warmUp = std::make_shared<WarmUp>();
    xml->SlipUnknownAttributes(xml->Root(), {"lamps"});
    warmUp->hasLamps = xml->Attribute(xml->Root(), "lamps", false);
    for (pugi::xml_node node : xml->Root().children())
        if (std::optional<DrawKind> kind = DrawKind::Read(*xml, node)) warmUp->kinds.push_back(std::move(*kind));
    return warmUp;
}

bool WarmUp::Continue(std::string_view name, bool withShadows) {
    using namespace warm_up;
    const auto [entry, isNew] = PerRun<Warmth>().begun.try_emplace(std::string(name));
    Progress& progress = entry->second;
    if (isNew) progress.file = Assets::Load<WarmUp>(name);
    if (isNew && !progress.file) Log::Error(fmt::format("no such warm-up: {}", name));
    if (!progress.file || !Graphics::DrawsEveryFrame()) return true;

    const Terms terms{Quality::Current().shaderDetail, Graphics::ScreenTarget().Options().samples, withShadows};
    if (progress.terms != terms) progress = {progress.file, terms};
    if (progress.kind == progress.file->kinds.size()) return true;
    const auto end = std::chrono::steady_clock::now() + kShareOfFrame;
    do DrawNextSample(progress);
    while (progress.kind < progress.file->kinds.size() && std::chrono::steady_clock::now() < end);
    return false;  // even after the last one: the frame has had its share
}

void WarmUp::ReportColdDraws() {
    PerRun<warm_up::Warmth>().watch = Graphics::Instance().passAdded.Listen([](const RenderPass& pass) {
        for (const DrawCall& call : pass.calls) warm_up::ReportIfCold(pass, call);
    });
}
