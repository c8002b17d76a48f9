#pragma once

#include <array>

#include "engine/render/RenderPass.h"

class GlProgram;

// The light on one draw, as Common.glsl and Lighting.glsl take it.
class GlLighting {
public:
    GlLighting(const PassLighting& lighting, const DrawCall& call, const Bounds& bounds);

    bool HasShadows() const { return m_hasShadows; }
    bool HasLamps() const { return m_lampCount > 0; }
    bool HasSeveralLamps() const { return m_lampCount > 1; }
    void SendTo(GlProgram& program) const;

private:
    static constexpr int kMostLamps = 4;

    void ChooseLamps(const Bounds& bounds);
    std::array<Vec3, 9> Ambient() const;

    const PassLighting& m_lighting;
    const DrawCall& m_call;
    bool m_hasShadows = false;
    int m_lampCount = 0;
    std::array<Vec4, kMostLamps> m_lampPlaces;
    std::array<Vec3, kMostLamps> m_lampColors;
};
