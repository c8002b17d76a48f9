/*
 * Collects point lights in one list and hands the first four to the shaders as global values in
 * each frame. Lights are added and removed through static calls that reach the current manager and
 * do nothing without one. Lights beyond the fourth stay in the list and move up when an earlier
 * one goes.
 */
#include "game/presentation/rendering/ZRLightManager.h"

#include <algorithm>

#include "engine/data/Fields.h"
#include "engine/render/Graphics.h"
#include "engine/render/ShaderValues.h"
#include "game/presentation/rendering/ZRPointLightData.h"

namespace {

constexpr int kLightSlots = 4;
constexpr Vec3 kSafePositionForUnusedLight{0, 1000, 0};
constexpr float kShortestReach = 0.001f;  // metres
const ShaderName kVertexLightsKeyword = "VERTEX_LIGHTS";
const ShaderName kSlotColors[kLightSlots] = {"_VtxLightCol0", "_VtxLightCol1", "_VtxLightCol2", "_VtxLightCol3"};

}  // namespace

void ZRLightManager::Describe(Fields<ZRLightManager>& f) { f.Base<Component>(); }

void ZRLightManager::AddLight(ZRPointLightData& light) {
    if (!s_Instance) return;
    std::vector<Ref<ZRPointLightData>>& all = s_Instance->m_AllLights;
    // A light that is added twice would otherwise take two of the four slots.
    if (std::ranges::count(all, &light, &Ref<ZRPointLightData>::Get) == 0) all.push_back(&light);
}

void ZRLightManager::RemoveLight(const ZRPointLightData& light) {
    if (s_Instance)
        std::erase_if(s_Instance->m_AllLights, [&](const ZRPointLightData* each) { return each == &light; });
}

void ZRLightManager::OnCreated() { s_Instance = this; }

void ZRLightManager::OnDestroyed() {
    // A manager that has already been replaced by a newer one must not switch off the keyword for
    // it.
    if (s_Instance == this) Graphics::Globals().SetKeyword(kVertexLightsKeyword, false);
}

void ZRLightManager::OnFrame(float) {
    // Drops references that have become null first, so that they do not use up slots.
    std::erase_if(m_AllLights, [](const ZRPointLightData* light) { return !light; });

    ShaderValues& globals = Graphics::Globals();
    Vec4 x, y, z, attenSquared;
    for (int slot = 0; slot < kLightSlots; ++slot) {
        ZRPointLightData* light = slot < std::ssize(m_AllLights) ? m_AllLights[slot] : nullptr;
        if (light) light->vCol = Vec3(light->color.r, light->color.g, light->color.b) * light->fIntensity;
        // An empty slot still gets values: black, and far above the scene, so nothing remains of a
        // light that was there before.
        const Vec3 position = light ? light->vPos : kSafePositionForUnusedLight;
        const float reach = light ? std::max(std::abs(light->fAtten), kShortestReach) : 1;
        // The vectors are packed by axis: x holds the x coordinates of all four lights, and
        // component n of each vector belongs to slot n.
        x[slot] = position.x;
        y[slot] = position.y;
        z[slot] = position.z;
        // A reach of 4 metres gives 0.25. The lower limit on the reach keeps a light with an
        // attenuation of 0 from dividing by zero.
        attenSquared[slot] = 4 / (reach * reach);
        globals.SetVector(kSlotColors[slot], Vec4(light ? light->vCol : Vec3(), 0));
    }
    globals.SetVector("_VtxLightPosX", x);
    globals.SetVector("_VtxLightPosY", y);
    globals.SetVector("_VtxLightPosZ", z);
    globals.SetVector("_VtxLightAttenSq", attenSquared);
    // On with no light too: the first flash of a fight must not wait for shaders to compile.
    globals.SetKeyword(kVertexLightsKeyword);
}
