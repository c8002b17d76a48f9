#include "engine/effects/CanvasParticles.h"

#include "engine/canvas/Canvas.h"
#include "engine/data/Fields.h"

void CanvasParticles::Describe(Fields<CanvasParticles>& f) {
    f.Base<Graphic>();
    f.Base<ParticleLook>();
}

void CanvasParticles::OnLateFrame(float) {
    const ParticleEmitter* emitter = Object().Get<ParticleEmitter>();
    if (m_showsParticles || (emitter && emitter->ParticleCount() > 0)) MarkMeshDirty();
}

void CanvasParticles::BuildMesh(UIMesh& mesh) {
    const ParticleEmitter* emitter = Object().Get<ParticleEmitter>();
    const Canvas* canvas = GetCanvas();
    m_showsParticles = canvas && emitter && emitter->ParticleCount() > 0;
    if (!m_showsParticles) return;

    const Mat4 toLocal = Object().WorldToLocal();
    const std::array<Vec2, 4> uvs = CornerUvs();
    for (const Quad& quad : Quads(*emitter, canvas->Object().Rotation())) {
        const Color32 color = Color32::From(quad.color.ToColor() * GetColor());
        const auto corner = [&](int i) {
            return UIVertex{Math::TransformPoint(toLocal, quad.corners[i]), color, uvs[i]};
        };
        mesh.AddQuad(corner(0), corner(1), corner(2), corner(3));
    }
}
