#include "game/combat/scenery/AttackableSemiDestructibleScenery.h"

#include <algorithm>

#include "engine/core/SharedRandom.h"
#include "engine/data/Fields.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Contact.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "game/combat/AttackInfo.h"
#include "game/combat/effects/Effects.h"
#include "game/foundation/runtime/LayerHelper.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/cameras/CameraManager.h"
#include "game/presentation/rendering/PerformanceManager.h"

namespace semi_destructible {
namespace {

constexpr int kLastAudibleContact = 2;
constexpr int kExplosionsMadeAhead = 2;
constexpr float kProbeReach = 1;     // metres before and behind a hit that names no block
constexpr float kBackImpulse = -20;  // newton seconds along the shot: blocks burst out of the face that was hit
constexpr float kUpImpulse = 10;
constexpr float kFastestSpin = 180;  // degrees per second
constexpr float kBoxShare = 0.65f;   // of a block's size, so that it is free of its neighbours when it comes loose
constexpr float kBlockMass = 4;      // kilograms
constexpr float kBlockDrag = 0.025f;
constexpr float kBlockAngularDrag = 0.25f;

void Light(Renderer* renderer, SceneObject* anchor, bool castShadows) {
    if (!renderer) return;
    renderer->useLightProbes = true;
    renderer->probeAnchor = anchor;
    renderer->castShadows = castShadows;
    renderer->receiveShadows = false;
}

void SetDissolved(const SceneryChunk& chunk, float amount) {
    if (chunk.m_renderer) chunk.m_renderer->values.SetFloat("_DissolveAmount", amount);
}

void SetLoose(const SceneryChunk& chunk, bool loose) {
    if (chunk.m_bulletCollider) chunk.m_bulletCollider->SetEnabled(!loose);
    if (chunk.m_physicsCollider) chunk.m_physicsCollider->SetEnabled(loose);
    chunk.Object().SetLayer(loose ? LayerHelper::GetCorpseLayer() : LayerHelper::GetSceneryLayer());
    if (auto* body = chunk.Object().Get<RigidBody>()) body->SetKinematic(!loose);
}

void GiveColliders(SceneObject& block) {
    const auto* renderer = block.Get<MeshRenderer>();
    if (!renderer || !renderer->GetMesh()) return;
    block.GetOrAdd<MeshCollider>();
    if (block.Get<BoxCollider>()) return;
    block.Add<BoxCollider>([&](BoxCollider& box) {
        box.SetCenter(renderer->GetMesh()->GetBounds().center);
        box.SetSize(renderer->GetMesh()->GetBounds().Size() * kBoxShare);
    });
}

}  // namespace
}  // namespace semi_destructible

void SceneryChunk::Describe(Fields<SceneryChunk>& f) { f.Base<Component>(); }

void SceneryChunk::OnContact(const Contact& contact) {
    if (!m_detached) return;  // only another's fall against it
    if (m_colCount == 0) m_firstMagnitude = contact.RelativeSpeed();
    if (m_colCount++ > semi_destructible::kLastAudibleContact || !m_physicsCollider || m_firstMagnitude <= 0) return;
    ZRAudio::Play(m_collisionAudioID, Object().Position(), Math::Clamp01(contact.RelativeSpeed() / m_firstMagnitude),
                  /*Looping=*/false, &m_physicsCollider->Object());
}

void AttackableSemiDestructibleScenery::Describe(Fields<AttackableSemiDestructibleScenery>& f) {
    f.Base<AttackableObject>();
    FIELD(m_fullMesh);
    FIELD(m_chunksParent);
    FIELD(m_indestructibleChunks);
    FIELD(m_chunkExplosionTemplate);
    FIELD(m_automatedSetup);
    FIELD(m_usePhysics);
    FIELD(m_dissolveChunks);
    FIELD(m_chunkTimeToLive);
    FIELD(m_impactAudioID);
}

void AttackableSemiDestructibleScenery::OnFirstFrame() {
    AttackableObject::OnFirstFrame();
    if (m_automatedSetup) DoAutomatedSetup();
    if (Renderer* renderer = m_fullMesh ? m_fullMesh->Get<Renderer>() : nullptr) renderer->useLightProbes = true;
    FindChunks();
    SetChunked(false);
    if (m_chunkExplosionTemplate)
        ZRPoolManager::InitPool(*m_chunkExplosionTemplate, semi_destructible::kExplosionsMadeAhead);
}

bool AttackableSemiDestructibleScenery::DoAutomatedSetup() {
    using namespace semi_destructible;
    if (!m_fullMesh || !m_chunksParent) return false;
    AllowHealthBar = false;
    Faction = FactionType::DestructibleObject;
    m_fullMesh->SetActive(true);
    m_chunksParent->SetActive(false);
    Object().SetLayer(LayerHelper::GetSceneryLayer());
    m_fullMesh->SetLayer(LayerHelper::GetSceneryLayer());
    SetLayerRecursively(*m_chunksParent, LayerHelper::GetSceneryLayer());
    Light(m_fullMesh->Get<Renderer>(), m_fullMesh, /*castShadows=*/true);

    for (SceneObject* block : m_chunksParent->Children()) {
        Light(block->Get<Renderer>(), m_fullMesh, /*castShadows=*/false);
        GiveColliders(*block);
        if (!m_usePhysics) continue;
        RigidBody& body = block->GetOrAdd<RigidBody>();
        body.SetKinematic(true);
        body.SetMass(kBlockMass);
        body.SetDrag(kBlockDrag);
        body.SetAngularDrag(kBlockAngularDrag);
    }
    return true;
}

void AttackableSemiDestructibleScenery::FindChunks() {
    m_chunkList.clear();
    if (!m_chunksParent) return;
    for (SceneObject* block : m_chunksParent->Children()) {
        SceneryChunk& chunk = block->GetOrAdd<SceneryChunk>();
        chunk.m_intialPos = block->LocalPosition();
        chunk.m_intialRot = block->LocalRotation();
        chunk.m_intialScale = block->LocalScale();
        chunk.m_physicsCollider = block->Get<BoxCollider>();
        chunk.m_bulletCollider = block->Get<MeshCollider>();
        chunk.m_renderer = block->Get<Renderer>();
        chunk.m_collisionAudioID = m_impactAudioID;
        chunk.m_indestructible = std::ranges::count(m_indestructibleChunks, block, &Ref<SceneObject>::Get) > 0;
        if (auto* body = block->Get<RigidBody>())
            body->SetInterpolated(PerformanceManager::GetPhysicsInterpolationMode());
        m_chunkList.emplace_back(&chunk);
    }
}

void AttackableSemiDestructibleScenery::SetChunked(bool chunked) {
    if (!chunked) InitChunks();
    if (m_chunksParent) m_chunksParent->SetActive(chunked);
    if (m_fullMesh) m_fullMesh->SetActive(!chunked);
    m_chunked = chunked;
}

void AttackableSemiDestructibleScenery::InitChunks() {
    m_chunked = m_finished = false;
    for (SceneryChunk* chunk : m_chunkList) {
        SceneObject& block = chunk->Object();
        semi_destructible::Light(chunk->m_renderer, m_fullMesh, /*castShadows=*/false);
        semi_destructible::SetLoose(*chunk, false);
        semi_destructible::SetDissolved(*chunk, 0);
        block.SetActive(true);
        block.SetLocalPosition(chunk->m_intialPos);
        block.SetLocalRotation(chunk->m_intialRot);
        block.SetLocalScale(chunk->m_intialScale);
        chunk->m_detached = chunk->m_destroyed = false;
        chunk->m_colCount = 0;
        chunk->m_timeToLive = m_chunkTimeToLive * SharedRandom::Range(0.75f, 1.25f);
    }
}

void AttackableSemiDestructibleScenery::OnAttacked(AttackInfo& attack) {
    if (!m_chunked) SetChunked(true);
    BreakChunks(attack);
    OnAttacked_Internal(attack, /*bAllowHitFlash=*/true, /*ResistancesAlreadyApplied=*/false,
                        /*ignoreArmorBuff=*/false);
}

void AttackableSemiDestructibleScenery::BreakChunks(const AttackInfo& attack) {
    using semi_destructible::kProbeReach;
    const Vec3 direction = Math::Normalized(attack.HitPos - attack.SourcePos);
    const Collider* struck = attack.HitCollider;
    const bool namesBlock = struck && &struck->Object() != m_fullMesh;
    const Ray probe{attack.HitPos - direction * kProbeReach, direction};
    for (SceneryChunk* chunk : m_chunkList) {
        const Collider* collider = chunk->m_bulletCollider;
        if (collider && (namesBlock ? collider == struck : collider->Raycast(probe, 2 * kProbeReach).has_value()))
            DestroyChunk(*chunk, direction);
    }
}

void AttackableSemiDestructibleScenery::DestroyChunk(SceneryChunk& chunk, Vec3 impactDirection) {
    using namespace semi_destructible;
    if (chunk.m_destroyed || chunk.m_detached || chunk.m_indestructible) return;
    SceneObject& block = chunk.Object();
    Effects::Spawn(m_chunkExplosionTemplate,
                   chunk.m_renderer ? chunk.m_renderer->WorldBounds().center : block.Position());

    RigidBody* body = block.Get<RigidBody>();
    if (!body) {
        chunk.m_destroyed = true;
        return block.SetActive(false);
    }
    chunk.m_detached = true;
    SetLoose(chunk, true);
    if (chunk.m_renderer) chunk.m_renderer->castShadows = true;
    const auto spin = [] { return SharedRandom::Range(-kFastestSpin, kFastestSpin); };
    body->AddImpulse({impactDirection.x * kBackImpulse, kUpImpulse, impactDirection.z * kBackImpulse});
    body->SetAngularVelocity({spin(), spin(), spin()});
    ZRAudio::Play(m_impactAudioID, GetPosition(), 1, /*Looping=*/false, &Object());
}

void AttackableSemiDestructibleScenery::OnFrame(float dt) {
    if (!m_chunked || m_finished) return;
    bool broken = false;
    bool watched = false;
    for (SceneryChunk* chunk : m_chunkList) {
        if (chunk->m_detached) Wither(*chunk, dt);
        broken |= chunk->m_detached || chunk->m_destroyed;
        watched |= (chunk->m_detached || chunk->m_indestructible) && chunk->m_renderer &&
                   CameraManager::IsInPicture(chunk->m_renderer->WorldBounds());
    }
    if (!broken || watched) return;
    HideAllChunks();
    m_finished = true;
}

void AttackableSemiDestructibleScenery::Wither(SceneryChunk& chunk, float dt) const {
    chunk.m_timeToLive = std::max(0.f, chunk.m_timeToLive - dt);
    if (!m_dissolveChunks || chunk.m_timeToLive > 1) return;
    semi_destructible::SetDissolved(chunk, 1 - chunk.m_timeToLive);
    if (chunk.m_timeToLive > 0) return;
    chunk.Object().SetActive(false);
    chunk.m_detached = false;
    chunk.m_destroyed = true;
}

void AttackableSemiDestructibleScenery::HideAllChunks() {
    for (const SceneryChunk* chunk : m_chunkList)
        if (!chunk->m_indestructible) chunk->Object().SetActive(false);
}
