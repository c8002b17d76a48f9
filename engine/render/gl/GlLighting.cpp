#include "engine/render/gl/GlLighting.h"

#include <algorithm>

#include "engine/render/BakedLight.h"
#include "engine/render/gl/GlProgram.h"

namespace {

const ShaderName kAmbient = "u_ambient", kToSun = "u_toSun", kSunColor = "u_sunColor", kSunGlow = "u_sunGlow",
                 kFogColor = "u_fogColor", kFogRange = "u_fogRange", kSkyLow = "u_skyLow", kSkyHigh = "u_skyHigh",
                 kLampCount = "u_lampCount", kLampPlaces = "u_lampPlaces", kLampColors = "u_lampColors",
                 kWorldToShadow = "u_worldToShadow", kShadowBall = "u_shadowBall", kShadowShape = "u_shadowShape",
                 kLightmapPlace = "u_lightmapPlace";

Vec3 RgbOf(Color color) { return {color.r, color.g, color.b}; }

float DistanceTo(const Bounds& bounds, Vec3 point) { return glm::distance(bounds.ClosestPoint(point), point); }

}  // namespace

GlLighting::GlLighting(const PassLighting& lighting, const DrawCall& call, const Bounds& bounds)
    : m_lighting(lighting), m_call(call) {
    m_hasShadows = lighting.shadows && call.receivesShadows && lighting.sun.layers.Has(call.layer) &&
                   DistanceTo(bounds, lighting.shadows->center) < lighting.shadows->radius;
    ChooseLamps(bounds);
}

void GlLighting::ChooseLamps(const Bounds& bounds) {
    std::array<float, kMostLamps> strengths{};
    for (const PassLighting::Lamp& lamp : m_lighting.lamps) {
        const float strength = (1 - DistanceTo(bounds, lamp.position) / lamp.range) * glm::length(lamp.color);
        const auto weakest = std::ranges::min_element(strengths);
        if (!lamp.layers.Has(m_call.layer) || !(strength > *weakest)) continue;
        *weakest = strength;
        const int slot = static_cast<int>(weakest - strengths.begin());
        m_lampPlaces[slot] = Vec4(lamp.position, 1 / lamp.range);
        m_lampColors[slot] = lamp.color;
        m_lampCount = std::max(m_lampCount, slot + 1);
    }
}

std::array<Vec3, 9> GlLighting::Ambient() const {
    std::array<Vec3, LightProbe::kPerChannel> weights;
    if (m_call.probe) {
        for (size_t i = 0; i < m_call.probe->coefficients.size(); ++i)
            weights[i % weights.size()][i / weights.size()] = m_call.probe->coefficients[i];
        return weights;
    }
    const Vec3 sky = RgbOf(m_lighting.atmosphere.ambientSky), ground = RgbOf(m_lighting.atmosphere.ambientGround);
    weights[0] = (sky + ground) / 2.f;
    weights[1] = (sky - ground) / 2.f;

    // Some light comes back from what the sun shines on, and a little from one side, so that no two walls in shadow
    // have the same shade.
    constexpr float kBounce = 0.12f, kSideLight = 0.16f;
    const Vec3 sun = Math::Normalized(Math::ProjectOnPlane(m_lighting.sun.towards, Math::kUp));
    const Vec3 lean = glm::cross(Math::kUp, sun) * kSideLight - sun * kBounce;
    weights[2] = weights[0] * lean.z;
    weights[3] = weights[0] * lean.x;
    return weights;
}

void GlLighting::SendTo(GlProgram& program) const {
    constexpr float kThinnestFog = 0.01f;  // metres
    const Atmosphere& air = m_lighting.atmosphere;
    const PassLighting::Sun& sun = m_lighting.sun;

    program.Set(kAmbient, Ambient());
    program.Set(kLightmapPlace, m_call.lightmapScaleOffset);
    program.Set(kToSun, sun.towards);
    program.Set(kSunColor, sun.layers.Has(m_call.layer) ? sun.color : Vec3());
    program.Set(kSunGlow, Vec4(sun.color * air.sunGlow, air.sunSize / 2 * Math::kRadiansPerDegree));
    program.Set(kFogColor, air.fogColor);
    program.Set(kFogRange, Vec2(air.fogStart, air.fog ? 1 / std::max(air.fogEnd - air.fogStart, kThinnestFog) : 0));
    program.Set(kSkyLow, air.skyLow);
    program.Set(kSkyHigh, air.skyHigh);

    if (HasLamps()) {
        program.Set(kLampCount, static_cast<float>(m_lampCount));
        program.Set(kLampPlaces, m_lampPlaces);
        program.Set(kLampColors, m_lampColors);
    }
    if (m_hasShadows) {
        const PassLighting::Shadows& shadows = *m_lighting.shadows;
        program.Set(kWorldToShadow, Math::Compose(Vec3(0.5f), Quat(), Vec3(0.5f)) * shadows.worldToClip);
        program.Set(kShadowBall, Vec4(shadows.center, 1 / (shadows.radius * shadows.radius)));
        program.Set(kShadowShape, Vec3(shadows.mapSize, 2 * shadows.radius / shadows.mapSize, shadows.strength));
    }
}
