#include "engine/render/RenderPass.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "engine/core/Time.h"
#include "engine/render/Graphics.h"
#include "engine/render/Quality.h"
#include "engine/render/RenderTexture.h"

namespace {

// Shaders count in floats, which would move all in jerks after a day or two. So their clock starts anew every 7100
// seconds: 710 radians are 113 turns, so whatever swings or scrolls at tenths has done whole rounds by then.
float ShaderClock(double seconds) { return static_cast<float>(std::fmod(seconds, 7100)); }

}  // namespace

// It cannot when it lies beyond a side of the view and the light falls away from that side.
bool PassLighting::Sun::MayShade(const Frustum& view, const Bounds& caster) const {
    return std::ranges::none_of(view.planes, [&](const Plane& side) {
        return glm::dot(side.normal, towards) >= 0 &&
               side.SignedDistance(caster.center) < -glm::dot(caster.extents, glm::abs(side.normal));
    });
}

RenderPass::RenderPass(Kind kind, RenderTexture& target)
    : kind(kind),
      target(target.Shared()),
      viewport(Rect::FromMinMax({}, target.Size())),
      globals(Graphics::Globals()),
      time(ShaderClock(Time::Now()), ShaderClock(Time::UnscaledNow())),
      shaderDetail(Quality::Current().shaderDetail),
      textureLimit(Quality::Current().textureLimit) {}

void RenderPass::SetViewport(const Rect& fraction) {
    const auto pixel = [&](Vec2 at) { return glm::round(at * target->Size()); };
    viewport = Rect::FromMinMax(pixel(fraction.Min()), pixel(fraction.Max()));
}

bool RenderPass::CoversTarget() const { return viewport == Rect::FromMinMax({}, target->Size()); }

std::vector<const DrawCall*> RenderPass::InOrder() const {
    using Key = std::tuple<bool, int, int, int, float>;
    const auto keyOf = [&](const DrawCall& call) -> Key {
        const float distance =
            orthographic ? (worldToView * Vec4(call.sortPoint, 1)).z : glm::distance(call.sortPoint, eye);
        // By its far side the ground comes after what stands on it, and is not shaded where it is hidden.
        const float rank = call.IsOpaque() ? distance + call.sortRadius : -distance;
        return {!call.IsOpaque(), call.sortingLayer, call.sortingOrder, call.queue, std::isnan(rank) ? 0 : rank};
    };

    std::vector<std::pair<Key, const DrawCall*>> keyed;
    keyed.reserve(calls.size());
    for (const DrawCall& call : calls) keyed.emplace_back(kind == Kind::Scene ? keyOf(call) : Key(), &call);
    std::ranges::sort(keyed);  // equal keys leave it to the address, which is the order of handing in

    std::vector<const DrawCall*> ordered;
    ordered.reserve(calls.size());
    for (const auto& [key, call] : keyed) ordered.push_back(call);
    return ordered;
}
