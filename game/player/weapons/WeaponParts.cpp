#include "game/player/weapons/WeaponParts.h"

#include "engine/audio/SoundClip.h"
#include "engine/audio/SoundSource.h"
#include "engine/core/SharedRandom.h"
#include "engine/effects/ParticleEmitter.h"
#include "engine/physics/Collider.h"
#include "engine/scene/SceneObject.h"
#include "game/combat/effects/DecalManager.h"
#include "game/combat/shots/BulletManager.h"
#include "game/combat/shots/Projectile.h"
#include "game/enemies/NPCWeapon.h"
#include "game/enemies/large/NPCKnight.h"
#include "game/foundation/runtime/LayerHelper.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/gamedata/hub/GameData.h"
#include "game/items/InventoryItem.h"
#include "game/items/knight/KnightState.h"
#include "game/items/look/WargearItem.h"
#include "game/mission/host/Game.h"
#include "game/player/Player.h"
#include "game/presentation/rendering/ZRPointLight.h"

namespace weapon_parts {
constexpr float kImpactLift = 0.05f;         // metres off the surface
constexpr float kImpactPitchSpread = 0.18f;  // either way: the one clip is heard hundreds of times in a mission
constexpr float kFlashIntensity = 2;
constexpr float kFlashFadeRate = 7.5f;  // share of its full level, per second
constexpr float kClipHandOver = 0.05f;  // seconds before its end at which the next clip takes over
}  // namespace weapon_parts

namespace WeaponParts {

const ItemStats* EquippedStats(ItemSlot slot) {
    const ItemPtr& item = GameData::GetInstance().GetActiveKnightState()->GetEquippedItem(slot);
    return item ? item->GetStats() : nullptr;
}

Magazine EquippedMagazine(ItemSlot slot, Magazine withoutItem) {
    const ItemStats* stats = EquippedStats(slot);
    if (!stats) return withoutItem;
    return {std::max(Math::TruncateToInt(stats->m_fWeaponCapacity), 1), stats->m_fReloadRate * kSecondsPerMillisecond};
}

Player* WalkerOf(const WeaponWargearAttachData& data) {
    return data.KnightInstance() == KnightInstance::Player ? data.KnightRoot()->Get<Player>() : nullptr;
}

void HandToOpponent(Component& weapon, const WeaponWargearAttachData& data, EBHWeaponType slot,
                    const KnightWeaponEffects& effects) {
    if (data.KnightInstance() != KnightInstance::Opponent) return;
    weapon.SetEnabled(false);
    NPCKnight* knight = data.KnightRoot()->Get<NPCKnight>();
    NPCWeapon* substitute = weapon.Object().Get<NPCWeapon>();
    if (knight && substitute) knight->SetNPCWeapon(*substitute, slot, effects);
}

void TurnTowards(SceneObject& weapon, Vec3 target, float rate, float dt) {
    weapon.SetRotation(Math::Slerp(weapon.Rotation(), Math::LookRotation(target - weapon.Position()), rate * dt));
}

void TurnToRest(SceneObject& weapon, float rate, float dt) {
    weapon.SetLocalRotation(Math::Slerp(weapon.LocalRotation(), Quat(), rate * dt));
}

void LaunchTracer(const std::shared_ptr<BulletDef>& tracer, Vec3 from, Vec3 at, Player& walker) {
    if (tracer) BulletManager::Launch(tracer, from, at, walker, 0, false, FactionType::Duskwarden);
}

Projectile* AllocProjectile(const SceneObject* source) {
    if (!source || !source->Get<Projectile>()) return nullptr;
    return ZRPoolManager::AllocFromPool(*source, ZRPoolManager::EObjectType::Projectile).Get<Projectile>();
}

void LaunchProjectile(Projectile* projectile, Vec3 from, Vec3 at, Player& walker) {
    if (projectile) projectile->Launch(walker, {.vFrom = from, .vAt = at, .sourceFaction = FactionType::Duskwarden});
}

void MarkScenery(const RayHit& hit) {
    if (!hit.collider || hit.collider->Object().Layer() != LayerHelper::GetDefaultLayer()) return;
    DecalManager::SpawnDecal("TestDecal", hit.point, hit.normal, *hit.collider);
}

}  // namespace WeaponParts

void WeaponImpactEffect::Create(const SceneObject* source) {
    if (!source || m_instance) return;
    m_instance = &source->Copy();
    m_instance->SetName("PlayerGun Impact FX");
    m_sound = m_instance->Get<SoundSource>();
    if (m_sound) m_authoredPitch = m_sound->pitch;
    for (ParticleEmitter* emitter : m_instance->GetAllBelow<ParticleEmitter>()) m_particles.push_back(emitter);
}

void WeaponImpactEffect::Destroy() {
    if (m_instance) m_instance->Destroy();
}

void WeaponImpactEffect::Play(Vec3 point, Vec3 normal) {
    using namespace weapon_parts;
    if (!m_instance) return;
    m_instance->SetPlace(point + normal * kImpactLift, Math::LookRotation(normal));
    for (ParticleEmitter* emitter : m_particles)
        if (emitter) emitter->Play(Below::Left);
    if (!m_sound || m_sound->IsPlaying()) return;
    m_sound->pitch = m_authoredPitch * (1 + SharedRandom::Range(-kImpactPitchSpread, kImpactPitchSpread));
    m_sound->Play();
}

void WeaponFlashLight::Update(ZRPointLight* light, float dt) {
    if (light) {
        light->SetEnabled(m_level > 0);
        light->LightData.fIntensity = weapon_parts::kFlashIntensity * m_level;
    }
    m_level = std::max(m_level - weapon_parts::kFlashFadeRate * dt, 0.f);
}

void WeaponVoice::Attach(const SceneObject& weapon) { m_source = weapon.Get<SoundSource>(); }

void WeaponVoice::PlayOnce(const std::shared_ptr<SoundClip>& clip, float fromShare) { Play(clip, false, fromShare); }

void WeaponVoice::Loop(const std::shared_ptr<SoundClip>& clip) { Play(clip, true, 0); }

void WeaponVoice::Play(const std::shared_ptr<SoundClip>& clip, bool loop, float fromShare) {
    if (!m_source) return;
    m_source->SetClip(clip);
    m_source->loop = loop;
    if (!clip) return;
    m_source->SetClipTime(fromShare * clip->Length());
    m_source->Play();
}

void WeaponVoice::Stop() { Play(nullptr, false, 0); }

float WeaponVoice::Progress() const {
    if (!m_source || !m_source->Clip() || !(m_source->IsPlaying() || m_source->IsPaused())) return 1;
    return m_source->ClipTime() / m_source->Clip()->Length();
}

bool WeaponVoice::IsAboutToEnd() const {
    const float left = 1 - Progress();
    return left <= 0 || (m_source->IsPlaying() && left * m_source->Clip()->Length() <= weapon_parts::kClipHandOver);
}

void WeaponVoice::Pause() {
    if (m_source) m_source->Pause();
}

void WeaponVoice::ResumeIfMissionIsActive() {
    const Game* game = Game::GetInstance();
    if (m_source && game && game->IsInActiveState()) m_source->Resume();
}
