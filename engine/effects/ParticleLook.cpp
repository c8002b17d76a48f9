#include "engine/effects/ParticleLook.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/Sprite.h"
#include "engine/data/Fields.h"
#include "engine/effects/ParticleEmitter.h"

void ParticleLook::Describe(Fields<ParticleLook>& f) {
    FIELD(picture);
    FIELD(sprite);
    FIELD(facing);
    FIELD(stretch);
    FIELD(nearer);
}

RecycledVector<ParticleLook::Quad> ParticleLook::Quads(const ParticleEmitter& emitter, Quat viewer) const {
    const Mat4 toWorld = emitter.SpaceToWorld();
    const float scale = emitter.SpaceScale();
    const Vec3 planeRight = facing == Facing::Up ? Math::kRight : viewer * Math::kRight;
    const Vec3 planeUp = facing == Facing::Up ? Math::kForward : viewer * Math::kUp;
    const Vec3 toViewer = viewer * -Math::kForward;

    RecycledVector<Quad> quads;
    quads.reserve(emitter.Particles().size());
    for (const Particle& particle : emitter.Particles()) {
        const float half = emitter.SizeOf(particle) * scale / 2;
        const float angle = particle.angle * Math::kRadiansPerDegree;
        Vec2 heading(std::sin(angle), std::cos(angle));
        float tail = 0;
        if (facing == Facing::Travel) {
            const Vec3 way = Math::TransformVector(toWorld, particle.velocity) * std::min(stretch, particle.age);
            const Vec2 seen(glm::dot(way, planeRight), glm::dot(way, planeUp));
            tail = glm::length(seen);
            if (tail > 0) heading = seen / tail;
        }
        const Vec3 along = planeRight * heading.x + planeUp * heading.y;
        const Vec3 right = (planeRight * heading.y - planeUp * heading.x) * half;
        const Vec3 center = Math::TransformPoint(toWorld, particle.position) + toViewer * (2 * half * nearer);
        const Vec3 top = center + along * half;
        const Vec3 bottom = center - along * (half + tail);
        quads.push_back(
            {{bottom - right, top - right, top + right, bottom + right}, Color32::From(emitter.ColorOf(particle))});
    }
    return quads;
}

std::array<Vec2, 4> ParticleLook::CornerUvs() const {
    const Rect uv = sprite ? sprite->Uv() : Rect{0, 0, 1, 1};
    return {uv.Min(), {uv.x, uv.Max().y}, uv.Max(), {uv.Max().x, uv.y}};
}

std::shared_ptr<Texture> ParticleLook::GetTexture() const { return sprite ? sprite->GetTexture() : TextureOf(picture); }
