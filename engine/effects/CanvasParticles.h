#pragma once

#include "engine/canvas/Graphic.h"
#include "engine/effects/ParticleEmitter.h"
#include "engine/effects/ParticleLook.h"

// Draws the particles of the emitter on its object as a part of the canvas: in its order, under its masks and groups.
// The emitter's metres are canvas units then.
class CanvasParticles final : public Graphic, public ParticleLook {
public:
    static void Describe(Fields<CanvasParticles>& f);
    static constexpr int kStepOrder = ParticleEmitter::kStepOrder + 1;

    CanvasParticles() { m_blocksPointer = false; }

    std::shared_ptr<Texture> MainTexture() const override { return GetTexture(); }
    void OnLateFrame(float dt) override;

private:
    void BuildMesh(UIMesh& mesh) override;

    bool m_showsParticles = false;
};
