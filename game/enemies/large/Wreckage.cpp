/*
 * Copies the meshes of a body's solid joints onto ready-made loose pieces and throws them
 * outwards. TakeApart gathers the joints, ranks them by size and pairs them off with the pieces;
 * Throw dresses one piece, puts it where its joint stands and gives it its speed. OnFrame hands
 * the object back to its pool once the debris beside it has stopped.
 */
#include "game/enemies/large/Wreckage.h"

#include <algorithm>

#include "engine/core/Recycled.h"
#include "engine/core/SharedRandom.h"
#include "engine/data/Fields.h"
#include "engine/effects/ParticleEmitter.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Shader.h"
#include "game/combat/effects/ExplosionDebris.h"
#include "game/foundation/runtime/ZRPoolManager.h"

namespace wreckage {

// Of a joint's bounds. Whole boxes would begin inside their neighbours, and come to rest in the air.
constexpr float kSolidShare = 0.55f;

// Measured in the mesh's own space, so a joint's scale does not count towards its rank.
float SizeOf(const MeshRenderer* joint) { return glm::length(joint->GetMesh()->GetBounds().extents); }

// Flames and glows leave no pieces.
bool IsSolid(const MeshRenderer& joint) {
    const std::shared_ptr<Material> material = joint.SharedMaterial();
    // A joint without a mesh is dropped here, which is why SizeOf and Throw can use the mesh
    // unchecked.
    return joint.IsRunning() && joint.GetMesh() && material && material->Queue() <= RenderQueue::kLastOpaque;
}

// What is painted with a picture, as a dressed knight is, keeps it; the others have their colours in the mesh.
std::shared_ptr<Material> Scorch(const std::shared_ptr<Material>& paint, const std::shared_ptr<Material>& scorched) {
    // A picture alone is not enough, the shader needs a partner too: one called "Body" looks for
    // "Body_Dissolve". Where none is found, the piece is scorched after all.
    const auto variant =
        paint && paint->MainTexture() ? Shader::Find(paint->GetShader()->Name() + "_Dissolve") : nullptr;
    if (!variant) return scorched;
    // The paint is shared with the body, so the shader is changed on a copy.
    auto copy = paint->Copy();
    copy->SetShader(variant);
    return copy;
}

void CollectJoints(const SceneObject& node, RecycledVector<const MeshRenderer*>& joints) {
    // An inactive node shuts out its whole branch, so nothing below a hidden part becomes a piece.
    if (!node.IsActive()) return;
    const MeshRenderer* joint = node.Get<MeshRenderer>();
    if (joint && IsSolid(*joint)) joints.push_back(joint);
    for (int child = 0; child < node.ChildCount(); ++child) CollectJoints(node.Child(child), joints);
}

}  // namespace wreckage

void Wreckage::Describe(Fields<Wreckage>& f) {
    f.Base<ZRPoolable>();
    FIELD(m_outwardSpeed);
    FIELD(m_upwardSpeed);
    FIELD(m_spin);
    FIELD(m_scorched);
}

void Wreckage::TakeApart(const SceneObject& body) {
    const auto* debris = Object().Get<ExplosionDebris>();
    if (!debris) return;
    RecycledVector<const MeshRenderer*> joints;
    wreckage::CollectJoints(body, joints);
    // Largest first, so that when pieces run short the small joints go without: of 10 joints and 6
    // pieces, the 4 smallest are lost.
    std::ranges::sort(joints, std::greater(), wreckage::SizeOf);

    auto next = joints.begin();
    for (const ExplosionDebrisElement& piece : debris->m_Debris) {
        if (!piece.m_object) continue;
        // Spare pieces are switched off, and switched on again when a later body has joints enough
        // for them.
        piece.m_object->SetActive(next != joints.end());
        if (next != joints.end()) Throw(piece, **next++);
    }
}

void Wreckage::Throw(const ExplosionDebrisElement& piece, const MeshRenderer& joint) const {
    SceneObject& object = *piece.m_object;
    auto* renderer = object.Get<MeshRenderer>();
    auto* box = object.Get<BoxCollider>();
    auto* body = object.Get<RigidBody>();
    if (!renderer || !box || !body) return;

    const Bounds& bounds = joint.GetMesh()->GetBounds();
    renderer->SetMesh(joint.GetMesh());
    for (int slot = 0; slot < std::ssize(joint.SharedMaterials()); ++slot)
        renderer->SetMaterial(wreckage::Scorch(joint.SharedMaterials()[slot], m_scorched), slot);
    renderer->castShadows = joint.castShadows;
    box->SetCenter(bounds.center);
    box->SetSize(bounds.Size() * wreckage::kSolidShare);
    if (auto* fire = object.GetBelow<ParticleEmitter>(Hidden::Include)) fire->Object().SetLocalPosition(bounds.center);
    object.SetLocalScale(joint.Object().WorldScale());
    object.SetPlace(joint.Object().Position(), joint.Object().Rotation());

    const auto draw = [](Vec2 range) { return SharedRandom::Range(range.x, range.y); };
    // Flattened, so that height comes from m_upwardSpeed alone. The centre of the bounds is used
    // because a joint's origin may lie at its edge.
    const Vec3 away = Math::ProjectOnPlane(joint.WorldBounds().center - Object().Position(), Math::kUp);
    const Vec2 spin{-m_spin, m_spin};
    // With 6 drawn outwards, 9 upwards and a force scale of 0.5, the piece leaves at 3 metres per
    // second out and 4.5 up.
    body->SetVelocity((Math::Normalized(away) * draw(m_outwardSpeed) + Math::kUp * draw(m_upwardSpeed)) *
                      piece.m_forceScale);
    body->SetAngularVelocity(Vec3{draw(spin), draw(spin), draw(spin)} * piece.m_spinScale);
}

void Wreckage::OnFrame(float /*dt*/) {
    const auto* debris = Object().Get<ExplosionDebris>();
    if (!debris || !debris->IsActive()) ZRPoolManager::ReturnToPool(Object());
}
