/*
 * Plays a scripted show in which an enemy is blown up. Play borrows weapons through PhotoModeAR,
 * creates a root object for what is spawned, copies the enemy below it and sets the knight and the
 * animators going. While it runs, the operations BlowUpEnemy, VFX and PlayAudio start the
 * explosion, effects and sounds. When m_demoSequenceActive falls, OnLateFrame has the root
 * destroyed with what hangs below it and the player's weapons given back. Effects and sounds reach
 * the show through its shared instance.
 */
#include "game/screens/knight/photo/PhotoModeAR_DemoSequence.h"

#include "engine/animation/Animator.h"
#include "engine/core/LetterCase.h"
#include "engine/data/Fields.h"
#include "engine/effects/ParticleEmitter.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/items/look/WargearManager.h"
#include "game/player/FootstepAudio.h"
#include "game/player/PlayerMeleeWeapon.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/screens/knight/photo/PhotoModeAR.h"
#include "game/services/analytics/Analytics.h"

namespace demo_sequence {

constexpr std::string_view kTrigger = "AR_DemoSequence";
constexpr float kDissolveRate = 0.65f;  // share per second

SceneObject* PlayersKnight() { return WargearManagers::Get(KnightInstance::Player).GetKnightRoot(); }

}  // namespace demo_sequence

void PhotoModeAR_DemoSequence::Describe(Fields<PhotoModeAR_DemoSequence>& f) {
    f.Base<Component>();
    FIELD(m_enemyTemplate);
    FIELD(m_photoModeAr);
    FIELD(m_demoSequenceActive);
    FIELD(m_rendBladeActive);
    OPERATION(BlowUpEnemy);
    OPERATION(VFX);
}

void PhotoModeAR_DemoSequence::OnCreated() {
    s_instance = this;
    m_animator = Object().Get<Animator>();
    for (PhotoModeAR_DemoSequenceSpawnVFX* spawner :
         Object().GetAllBelow<PhotoModeAR_DemoSequenceSpawnVFX>(Hidden::Include))
        m_vfxSpawners.emplace_back(spawner);
    ResetDemoSequence();
}

void PhotoModeAR_DemoSequence::OnDestroyed() {
    // A newer instance may have taken the place already, and then keeps it.
    if (s_instance == this) s_instance = nullptr;
}

void PhotoModeAR_DemoSequence::Play() {
    if (m_isPlaying) return;  // or the borrowed weapons would be taken for the player's own
    if (m_photoModeAr) m_photoModeAr->SetActionSequenceWeapons();
    // Clears what an earlier show left, such as its spawned objects, before the new root is made.
    ResetDemoSequence();
    Object().SetActive(true);  // before the enemy comes to life, which hides itself then
    m_spawnablesRoot = &SceneObject::Create("DemoSequence_Spawnables", &Object());
    if (m_enemyTemplate) {
        SceneObject& enemy = m_enemyTemplate->Copy({.parent = m_spawnablesRoot});
        ResetTransform(enemy);
        m_enemy = enemy.Get<PhotoModeAR_DemoSequenceEnemy>();
        if (m_enemy) m_enemy->PlaySequence();
    }
    WargearManagers::Get(KnightInstance::Player).PlayARDemoSequence();
    if (m_animator) {
        m_animator->speed = 1;
        m_animator->SetTrigger(demo_sequence::kTrigger);
    }
    m_isPlaying = m_demoSequenceActive = true;
}

void PhotoModeAR_DemoSequence::ResetDemoSequence() {
    m_isPlaying = m_demoSequenceActive = false;
    Object().SetActive(false);
    if (m_animator) m_animator->speed = 0;
    SetRendBladeActive(false);
    if (m_spawnablesRoot) m_spawnablesRoot->Destroy();
    m_spawnablesRoot = nullptr;
}

void PhotoModeAR_DemoSequence::OnLateFrame(float) {
    // The show is over when the one flag has fallen and m_isPlaying still stands.
    // ResetDemoSequence clears both, so the weapons are given back once per show.
    if (m_isPlaying && !m_demoSequenceActive) {
        ResetDemoSequence();
        if (m_photoModeAr) m_photoModeAr->RestoreNormalWeapons();
    }
    // m_rendBladeOn holds the value of the frame before, so the blade is switched when the field
    // changes and not in each frame.
    if (std::exchange(m_rendBladeOn, m_rendBladeActive) != m_rendBladeActive) SetRendBladeActive(m_rendBladeActive);
}

void PhotoModeAR_DemoSequence::SetRendBladeActive(bool active) {
    const SceneObject* knight = demo_sequence::PlayersKnight();
    // Looked up at each call, since the weapons are swapped around a show.
    PlayerMeleeWeapon* blade = knight ? knight->GetBelow<PlayerMeleeWeapon>(Hidden::Include) : nullptr;
    if (blade) blade->SetActive(active, 0);
}

void PhotoModeAR_DemoSequence::BlowUpEnemy() {
    if (m_enemy) m_enemy->Explode();
}

void PhotoModeAR_DemoSequence::VFX(std::string_view effectID) {
    // Ids match without regard to case, and each spawner with the id fires, so one call can start
    // several effects.
    const std::string id = LowerCase(effectID);
    for (const Ref<PhotoModeAR_DemoSequenceSpawnVFX>& spawner : m_vfxSpawners) {
        if (!spawner || LowerCase(spawner->m_id) != id) continue;
        const bool onEnemy = spawner->m_source == PhotoModeAR_DemoSequenceSpawnVFX::Source::Enemy;
        SceneObject* enemy = m_enemy ? &m_enemy->Object() : nullptr;
        spawner->Trigger(m_spawnablesRoot, onEnemy ? enemy : demo_sequence::PlayersKnight());
    }
}

SceneObject* PhotoModeAR_DemoSequence::EnemyAudioTransform() const {
    return m_enemy ? m_enemy->ExplosionSource() : nullptr;
}

void PhotoModeAR_DemoSequence::ResetTransform(SceneObject& object) {
    object.SetLocalPosition({});
    object.SetLocalEuler({});
    object.SetLocalScale(Vec3(1));
}

void PhotoModeAR_DemoSequenceButton::Describe(Fields<PhotoModeAR_DemoSequenceButton>& f) {
    f.Base<Component>();
    OPERATION(PlayDemoSequence);
}

void PhotoModeAR_DemoSequenceButton::PlayDemoSequence() {
    // Recorded for each press, even when Play then returns because a show is running.
    Analytics::GetCastedInstance().RecordEvent_PhotoModePlayCinematic();
    if (PhotoModeAR_DemoSequence* show = PhotoModeAR_DemoSequence::Instance()) show->Play();
}

// The enemy

void PhotoModeAR_DemoSequenceEnemy::Describe(Fields<PhotoModeAR_DemoSequenceEnemy>& f) {
    f.Base<Component>();
    FIELD(m_animator);
    FIELD(m_explosion);
    FIELD(m_explosionSource);
    FIELD(m_renderersToDissolve);
    FIELD(m_objectsToDisableOnDeath);
}

void PhotoModeAR_DemoSequenceEnemy::OnCreated() {
    // The enemy is hidden from its creation until PlaySequence switches it on.
    Object().SetActive(false);
    m_Materials.Init(m_renderersToDissolve, false);
}

void PhotoModeAR_DemoSequenceEnemy::PlaySequence() {
    Object().SetActive(true);
    if (m_animator) m_animator->SetTrigger(demo_sequence::kTrigger);
}

void PhotoModeAR_DemoSequenceEnemy::Explode() {
    m_dead = true;
    if (m_explosion && m_explosionSource) {
        // The height is dropped: a source at (0.4, 1.2, 2) gives (0.4, 0, 2). The explosion hangs
        // from the enemy's parent, so it is not hidden when the enemy is switched off.
        const Vec3 source = m_explosionSource->LocalPosition();
        ZRPoolManager::AllocFromPool(*m_explosion, Object().Parent(), {source.x, 0, source.z}, Quat(1, 0, 0, 0));
    }
    SceneUtil::SetActive(m_objectsToDisableOnDeath, false);
}

void PhotoModeAR_DemoSequenceEnemy::OnFrame(float dt) {
    if (!m_dead) return;
    // A fall from 1 to 0 takes about 1.54 seconds at this rate. The shader gets the opposite
    // share, so a timer at 0.35 gives a dissolve of 0.65.
    m_dissolveTimer -= demo_sequence::kDissolveRate * dt;
    if (m_dissolveTimer <= 0) return Object().SetActive(false);
    m_Materials.UseInstancedMaterials();
    m_Materials.SetShaderVariant("_Dissolve");
    m_Materials.SetFloat("_DissolveAmount", 1 - m_dissolveTimer);
}

// Its effects

void PhotoModeAR_DemoSequenceSpawnVFX::Describe(Fields<PhotoModeAR_DemoSequenceSpawnVFX>& f) {
    f.Base<Component>();
    FIELD(m_id);
    FIELD(m_source);
    FIELD(m_attachObj);
    FIELD(m_attachObjParent);
    FIELD(m_stayAttached);
    FIELD(m_attachAtParent);
    FIELD(m_effectTemplate);
}

void PhotoModeAR_DemoSequenceSpawnVFX::Trigger(SceneObject* spawnablesRoot, SceneObject* attachRoot) {
    if (!m_effectTemplate) return;
    SceneObject& effect = m_effectTemplate->Copy();
    SceneObject* parent = nullptr;
    // A named parent narrows the search for the target to what lies below it. Without a name the
    // search starts at the given root, and m_attachAtParent has no effect.
    if (attachRoot && !m_attachObjParent.empty())
        attachRoot = parent = SceneUtil::FindChildObjectRecursive(*attachRoot, m_attachObjParent);
    SceneObject* target = attachRoot ? SceneUtil::FindChildObjectRecursive(*attachRoot, m_attachObj) : nullptr;
    if (!target) return;

    if (m_stayAttached) {
        // Hanging from the target with a zeroed local place gives the effect the target's pose. If
        // it then moves on to the parent, it follows that and no longer the target.
        effect.SetParent(target, Keep::LocalPlace);
        PhotoModeAR_DemoSequence::ResetTransform(effect);
        if (m_attachAtParent && parent) effect.SetParent(parent);
        return;
    }
    // An effect that does not stay attached takes the target's place at this moment and then goes
    // to the show's root, so it ends with the show at the latest.
    effect.SetPlace(target->Position(), target->Rotation());
    effect.SetLocalScale(Vec3(1));
    effect.SetParent(spawnablesRoot);
}

void PhotoModeAR_DemoSequenceVFX::Describe(Fields<PhotoModeAR_DemoSequenceVFX>& f) {
    f.Base<Component>();
    FIELD(m_lifeTime);
    FIELD(m_velocity);
    FIELD(m_fixedDistance);
    FIELD(m_fixedDistanceImpactTemplate);
    FIELD(m_spawnAudioID);
    FIELD(m_tracerTemplate);
    FIELD(m_tracerCount);
    FIELD(m_tracerDelay);
    FIELD(m_tracerAudioID);
}

void PhotoModeAR_DemoSequenceVFX::OnFirstFrame() {
    m_timer = m_lifeTime;
    m_tracersLeft = m_tracerCount;
    ZRAudio::Play(m_spawnAudioID, Object().Position());
}

void PhotoModeAR_DemoSequenceVFX::OnFrame(float dt) {
    m_timer -= dt;
    if (m_timer <= 0) return Object().Destroy();
    ThrowTracers(dt);
    Fly(dt);
}

void PhotoModeAR_DemoSequenceVFX::ThrowTracers(float dt) {
    m_tracerTimer -= dt;
    if (m_tracerTimer >= 0 || m_tracersLeft <= 0) return;
    --m_tracersLeft;
    // Adding the delay instead of setting it keeps what the frame ran over: at -0.02 a delay of
    // 0.1 gives 0.08, so the average pace holds. At most one tracer is thrown per frame, and after
    // a long frame the rest follow in the next ones.
    m_tracerTimer += m_tracerDelay;
    SceneObject* tracer = SpawnHere(m_tracerTemplate);
    if (tracer) ZRAudio::Play(m_tracerAudioID, {}, 1, false, tracer);
}

void PhotoModeAR_DemoSequenceVFX::Fly(float dt) {
    if (m_velocity == Vec3() || m_fixedDistancePassed) return;
    // m_velocity is in the effect's own axes, so the rotation turns it. At a speed of 16 and
    // 0.0625 seconds a frame it covers 1 unit, and with m_fixedDistance at 10 it strikes in the
    // tenth frame. With 0 it flies on until its lifetime is over.
    Object().SetPosition(Object().Position() + Object().Rotation() * m_velocity * dt);
    m_distanceTravelled += glm::length(m_velocity) * dt;
    if (m_fixedDistance > 0 && m_distanceTravelled >= m_fixedDistance) Strike();
}

void PhotoModeAR_DemoSequenceVFX::Strike() {
    // The effect is not destroyed here. It stands still without its meshes until the lifetime is
    // over, and it can still throw tracers from this place.
    m_fixedDistancePassed = true;
    for (ParticleEmitter* emitter : Object().GetAllBelow<ParticleEmitter>()) emitter->Stop(Below::Left);
    for (MeshRenderer* renderer : Object().GetAllBelow<MeshRenderer>()) renderer->SetEnabled(false);
    SpawnHere(m_fixedDistanceImpactTemplate);
}

SceneObject* PhotoModeAR_DemoSequenceVFX::SpawnHere(const SceneObject* effect) const {
    const PhotoModeAR_DemoSequence* show = PhotoModeAR_DemoSequence::Instance();
    if (!effect) return nullptr;
    // The copy hangs from the show's root and not from this effect, so it outlasts the end of this
    // one.
    return &effect->Copy({.parent = show ? show->GetSpawnablesRoot() : nullptr,
                          .position = Object().Position(),
                          .rotation = Object().Rotation()});
}

// Its sounds

void PhotoModeAR_DemoSequenceAudioData::Describe(Fields<PhotoModeAR_DemoSequenceAudioData>& f) {
    FIELD(AudioID);
    FIELD(OnEnemy);
}

void PhotoModeAR_DemoSequenceAudio::Describe(Fields<PhotoModeAR_DemoSequenceAudio>& f) {
    f.Base<Component>();
    FIELD(m_audioData);
    FIELD(m_knightTransform);
    FIELD(m_knightFootstepDownThreshold);
    FIELD(m_knightFootstepUpThreshold);
    OPERATION(PlayAudio);
}

void PhotoModeAR_DemoSequenceAudio::OnCreated() {
    const SceneObject* knight = demo_sequence::PlayersKnight();
    if (FootstepAudio* steps = knight ? knight->GetBelow<FootstepAudio>(Hidden::Include) : nullptr)
        steps->SetThresholds(m_knightFootstepDownThreshold, m_knightFootstepUpThreshold);
}

void PhotoModeAR_DemoSequenceAudio::PlayAudio(int index) {
    // An index outside the list plays nothing.
    if (index < 0 || index >= static_cast<int>(m_audioData.size())) return;
    const PhotoModeAR_DemoSequenceAudioData& sound = m_audioData[static_cast<size_t>(index)];
    const PhotoModeAR_DemoSequence* show = PhotoModeAR_DemoSequence::Instance();
    SceneObject* enemy = show ? show->EnemyAudioTransform() : nullptr;
    ZRAudio::Play(sound.AudioID, {}, 1, false, sound.OnEnemy ? enemy : m_knightTransform.Get());
}

void PhotoModeAR_DemoSequenceHideObjects::Describe(Fields<PhotoModeAR_DemoSequenceHideObjects>& f) {
    f.Base<Component>();
    FIELD(m_objectsToHide);
}

void PhotoModeAR_DemoSequenceHideObjects::OnFrame(float) {
    // Set in each frame, so the objects come back by themselves once the show is over.
    SceneUtil::SetActive(m_objectsToHide, !PhotoModeAR_DemoSequence::IsPlaying());
}
