#include "engine/effects/ParticleRenderer.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "engine/data/Fields.h"
#include "engine/effects/ParticleEmitter.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Shader.h"

namespace particle_renderer {
namespace {

void DropBackFaces(MeshData& data, Vec3 eye) {
    std::vector<uint32_t>& indices = data.indices;
    auto end = indices.begin();
    for (auto corner = indices.begin(); indices.end() - corner >= 3; corner += 3) {
        const Vec3 a = data.vertices[corner[0]].position, b = data.vertices[corner[1]].position,
                   c = data.vertices[corner[2]].position;
        if (glm::dot(glm::cross(b - a, c - a), eye - a) > 0) end = std::copy_n(corner, 3, end);
    }
    indices.erase(end, indices.end());
}

}  // namespace
}  // namespace particle_renderer

void ParticleRenderer::Describe(Fields<ParticleRenderer>& f) {
    f.Base<Renderer>();
    f.Base<ParticleLook>();
    FIELD(mesh);
    FIELD(keepAway);
}

void ParticleRenderer::OnLoaded() {
    constexpr size_t kQuadVertices = 4, kQuadIndices = 6;
    const ParticleEmitter* emitter = Object().Get<ParticleEmitter>();
    const size_t count = emitter ? emitter->MostAlive() : 0;
    m_meshes.Reserve(count * (mesh ? mesh->Data().vertices.size() : kQuadVertices),
                     count * (mesh ? mesh->Data().indices.size() : kQuadIndices));
    // Both are made when first asked for, which is not to be in a fight.
    SharedMaterial();
    if (!mesh) GetTexture();
}

Bounds ParticleRenderer::WorldBounds() const {
    const ParticleEmitter* emitter = Object().Get<ParticleEmitter>();
    if (!emitter || emitter->Particles().empty()) return {Object().Position(), {}};

    const float tailSeconds = facing == Facing::Travel ? stretch : 0;
    Vec3 min = emitter->Particles().front().position, max = min;
    float largest = 0;
    for (const Particle& particle : emitter->Particles()) {
        const Vec3 tail = particle.position - particle.velocity * tailSeconds;
        min = glm::min(min, glm::min(particle.position, tail));
        max = glm::max(max, glm::max(particle.position, tail));
        largest = std::max(largest, emitter->SizeOf(particle));
    }
    Bounds bounds = Bounds::FromMinMax(min, max).Transformed(emitter->SpaceToWorld());
    bounds.extents += largest * emitter->SpaceScale() * (1 + std::abs(nearer));
    return bounds;
}

void ParticleRenderer::Submit(DrawList& list) {
    const ParticleEmitter* emitter = Object().Get<ParticleEmitter>();
    if (!emitter || emitter->Particles().empty()) return;

    const Camera* camera = list.GetCamera();
    const Mesh built = m_meshes.Build([&](MeshData& data) {
        if (!mesh) return AddPictures(data, *emitter, camera);
        AddMeshes(data, *emitter);
        // The software driver would work out their corners too. It takes most of a fight's frame for corners.
        if (camera && !camera->orthographic && !castShadows && ShowsFrontFacesOnly())
            particle_renderer::DropBackFaces(data, camera->Object().Position());
    });
    DrawItem item = Item(built);
    item.matrix = Mat4();
    if (!mesh) item.mainTexture = GetTexture();
    list.Add(item);
}

bool ParticleRenderer::ShowsFrontFacesOnly() const {
    const Material* material = MaterialToDraw(0);
    if (!material || !material->GetShader()) return false;
    return material->state.Over(material->GetShader()->passes.front().state).cull.value_or(Cull::Back) == Cull::Back;
}

Color32 ParticleRenderer::ColorAt(Vec3 corner, Color32 color, const Camera* camera) const {
    if (keepAway <= 0 || !camera) return color;
    const float distance = glm::distance(corner, camera->Object().Position());
    color.a = static_cast<uint8_t>(color.a * Math::InverseLerp(keepAway, 2 * keepAway, distance));
    return color;
}

void ParticleRenderer::AddPictures(MeshData& data, const ParticleEmitter& emitter, const Camera* camera) const {
    const std::array<Vec2, 4> uvs = CornerUvs();
    const Quat viewer = camera ? camera->Object().Rotation() : Quat();
    const Vec3 normal = facing == Facing::Up ? Math::kUp : viewer * -Math::kForward;
    for (const Quad& quad : Quads(emitter, viewer)) {
        const auto corner = [&](int i) {
            return Vertex{quad.corners[i], normal, ColorAt(quad.corners[i], quad.color, camera), uvs[i]};
        };
        data.AddQuad(corner(0), corner(1), corner(2), corner(3));
    }
}

void ParticleRenderer::AddMeshes(MeshData& data, const ParticleEmitter& emitter) const {
    constexpr Vec3 kTumbleAxis{0.48f, 0.6f, 0.64f};
    const Mat4 toWorld = emitter.SpaceToWorld();
    const float scale = emitter.SpaceScale();
    for (const Particle& particle : emitter.Particles()) {
        const size_t first = data.vertices.size();
        data.Append(mesh->Data(), Math::Compose(Math::TransformPoint(toWorld, particle.position),
                                                Math::AngleAxis(particle.angle, kTumbleAxis),
                                                Vec3(emitter.SizeOf(particle) * scale)));
        const Color tint = emitter.ColorOf(particle);
        std::optional<Color32> plain;  // a model's vertices come in long runs of one colour
        Color32 tinted;
        for (Vertex& vertex : std::span(data.vertices).subspan(first)) {
            if (std::exchange(plain, vertex.color) != vertex.color) tinted = Color32::From(plain->ToColor() * tint);
            vertex.color = tinted;
        }
    }
}
