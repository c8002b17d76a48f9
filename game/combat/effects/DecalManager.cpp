/*
 * Keeps each mark as four world-space corners in a list per material and draws them all through
 * one mesh. A spawn request finds its type, tests the corners against the collider and appends a
 * decal; the frame update drops expired ones and rebuilds the mesh only if a list has changed. All
 * times are on m_fDecalTimer, which goes to the shaders every frame, so the passing of time alone
 * needs no rebuild. OnFirstFrame has to come first, as it sets the instance behind the static
 * calls and makes the lists.
 */
#include "game/combat/effects/DecalManager.h"

#include <algorithm>

#include "engine/core/SharedRandom.h"
#include "engine/data/Fields.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Graphics.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "game/foundation/runtime/LayerHelper.h"

namespace decal_manager {
namespace {

constexpr float kFitDepth = 0.025f;  // of width plus height: how unevenly the four corners may lie
constexpr size_t kUsualMost = 512;   // decals at once, for which there is room from the start
constexpr std::array<Vec2, 4> kCorners{{{0, 0}, {1, 0}, {1, 1}, {0, 1}}};

void AddQuad(MeshData& mesh, const DecalInstance& decal, const Mat4& worldToMesh) {
    const DecalType& type = *decal.decalType;
    const auto first = static_cast<uint32_t>(mesh.vertices.size());
    const auto corner = [&](size_t i) { return Math::TransformPoint(worldToMesh, decal.avCorners[i]); };
    const Vec3 normal = glm::normalize(glm::cross(corner(1) - corner(0), corner(3) - corner(0)));
    // Both times travel in uv2, to be set against "_DecalTimer". The clock starts at 0, so a spawn
    // time of -1 can stand for a type that does not fade in.
    for (size_t i = 0; i < kCorners.size(); ++i)
        mesh.vertices.push_back({.position = corner(i),
                                 .normal = normal,
                                 .uv = glm::mix(Vec2(type.U0, type.V0), Vec2(type.U1, type.V1), kCorners[i]),
                                 .uv2 = {decal.fDespawnTime, type.FadeIn ? decal.fSpawnTime : -1}});
    // The corners run round the quad, so both triangles share the diagonal from 0 to 2 and wind
    // the same way.
    for (const uint32_t index : {0, 1, 2, 0, 2, 3}) mesh.indices.push_back(first + index);
}

}  // namespace
}  // namespace decal_manager

void DecalType::Describe(Fields<DecalType>& f) {
    FIELD(Name);
    FIELD(Mtl);
    FIELD(U0);
    FIELD(U1);
    FIELD(V0);
    FIELD(V1);
    FIELD(Width);
    FIELD(Height);
    FIELD(SizeVariance);
    FIELD(Lifetime);
    FIELD(FadeIn);
}

void DecalManager::Describe(Fields<DecalManager>& f) {
    f.Base<Component>();
    FIELD(DecalTypes);
}

void DecalManager::OnFirstFrame() {
    s_Instance = this;
    Renderer::Materials materials;
    for (const DecalType& type : DecalTypes) {
        // Types with the same material share a list. Lists and materials are added in step, so
        // list i is drawn with material i.
        if (std::ranges::count(materials, type.Mtl) > 0) continue;
        materials.push_back(type.Mtl);
        m_DecalLists.push_back({type.Mtl});
        m_DecalLists.back().m_Instances.reserve(decal_manager::kUsualMost);
    }
    // Four vertices and six indices a decal: 2048 and 3072 for 512 of them.
    m_meshes.Reserve(4 * decal_manager::kUsualMost, 6 * decal_manager::kUsualMost);
    m_Mesh = std::make_shared<Mesh>();
    MeshRenderer& renderer = Object().GetOrAdd<MeshRenderer>();
    renderer.castShadows = false;
    renderer.SetMaterials(std::move(materials));
    renderer.SetMesh(m_Mesh);
}

bool DecalManager::SpawnDecal(std::string_view typeName, Vec3 position, Vec3 normal, const Collider& collider) {
    return s_Instance && s_Instance->CreateDecal(typeName, position, normal, collider);
}

bool DecalManager::SpawnDecal(std::string_view typeName, Vec3 position, Vec3 normal, float maxRange) {
    if (!s_Instance) return false;
    // The mark takes the point and normal of the surface that was hit; the normal passed in only
    // aims the ray.
    const std::optional<RayHit> hit = Physics::Raycast({position, -normal}, maxRange, LayerHelper::DecalLayerMask());
    return hit && s_Instance->CreateDecal(typeName, hit->point, hit->normal, *hit->collider);
}

bool DecalManager::CreateDecal(std::string_view typeName, Vec3 position, Vec3 normal, const Collider& collider) {
    using namespace decal_manager;
    const auto type = std::ranges::find(DecalTypes, typeName, &DecalType::Name);
    if (type == DecalTypes.end()) return false;

    // The random turn is applied first, about the quad's own forward axis, which is then swung
    // onto the normal. The mark thus spins within the surface.
    const Quat facing = Math::LookRotation(normal) * Math::AngleAxis(SharedRandom::Range(0.f, 360.f), Math::kForward);
    // Points into DecalTypes, so that vector must not be resized while marks are alive.
    DecalInstance decal{.decalType = &*type,
                        .fSpawnTime = m_fDecalTimer,
                        .fDespawnTime = m_fDecalTimer + type->Lifetime * SharedRandom::Range(0.75f, 1.25f)};
    const Vec2 size =
        Vec2(type->Width, type->Height) * SharedRandom::Range(1 - type->SizeVariance, 1 + type->SizeVariance);
    // A type of 1 by 1 metre gets 0.05: each ray starts 0.025 in front of its corner and ends
    // 0.025 behind it.
    const float depth = (type->Width + type->Height) * kFitDepth;
    for (size_t i = 0; i < kCorners.size(); ++i) {
        // Centred on the position: with a size of 0.2 by 0.1, corner (1, 0) lies at (0.1, -0.05,
        // 0) before it is turned.
        decal.avCorners[i] = position + facing * Vec3((kCorners[i] - 0.5f) * size, 0);
        // Asks only this collider, so a corner that reaches over onto a neighbouring one fails as
        // well. Nothing has been stored yet, so there is nothing to undo.
        if (!collider.Raycast({decal.avCorners[i] + normal * (depth / 2), -normal}, depth)) return false;
    }
    ListOf(*type).m_Instances.push_back(decal);
    m_bDirty = true;
    return true;
}

DecalInstanceList& DecalManager::ListOf(const DecalType& type) {
    // Relies on the list that OnFirstFrame made for each material, so a type's Mtl has to stay as
    // it was then.
    return *std::ranges::find(m_DecalLists, type.Mtl, &DecalInstanceList::m_Mtl);
}

int DecalManager::CountDecals(std::string_view typeName) const {
    int count = 0;
    for (const DecalInstanceList& list : m_DecalLists)
        for (const DecalInstance& decal : list.m_Instances) count += decal.decalType->Name == typeName;
    return count;
}

void DecalManager::OnFrame(float dt) {
    m_fDecalTimer += dt;
    const auto isOver = [&](const DecalInstance& decal) { return decal.fDespawnTime < m_fDecalTimer; };
    // Lifetimes vary, so the oldest need not be the first to go and the whole list is searched.
    // The rest keep their order, and |= keeps the flag that a spawn has raised.
    for (DecalInstanceList& list : m_DecalLists) m_bDirty |= std::erase_if(list.m_Instances, isOver) > 0;
    Graphics::Globals().SetFloat("_DecalTimer", m_fDecalTimer);
    if (m_bDirty) RebuildMesh();
}

void DecalManager::RebuildMesh() {
    m_bDirty = false;
    // Corners are stored in world space but the mesh is in this object's space, so they are
    // converted at each rebuild.
    const Mat4 worldToMesh = Object().WorldToLocal();
    *m_Mesh = m_meshes.Build([&](MeshData& data) {
        for (const DecalInstanceList& list : m_DecalLists) {
            for (const DecalInstance& decal : list.m_Instances) decal_manager::AddQuad(data, decal, worldToMesh);
            // An empty list ends its submesh too; otherwise the later lists would slip onto the
            // wrong materials.
            data.EndSubMesh();
        }
    });
    Object().Get<MeshRenderer>()->SetMesh(m_Mesh);
}
