#pragma once

#include <memory>
#include <vector>

#include "engine/core/Ref.h"
#include "engine/math/Math.h"
#include "game/items/ItemEnums.h"

class BulletDef;
class Component;
class ParticleEmitter;
class Player;
class Projectile;
class SceneObject;
class SoundClip;
class SoundSource;
class ZRPointLight;
enum class EBHWeaponType;
struct ItemStats;
struct KnightWeaponEffects;
struct RayHit;
struct WeaponWargearAttachData;

// What the walker's weapons and its shield have in common.
namespace WeaponParts {

constexpr float kSecondsPerMillisecond = 0.001f;

const ItemStats* EquippedStats(ItemSlot slot);  // of the active knight; none for an empty slot

struct Magazine {
    int capacity;
    float reloadTime;  // seconds for each charge
};
Magazine EquippedMagazine(ItemSlot slot, Magazine withoutItem);  // it holds at least one charge

Player* WalkerOf(const WeaponWargearAttachData& data);  // none when it has been attached to another knight

// On an opponent, the NPCWeapon beside `weapon` takes over, with these effects, and `weapon` is switched off.
void HandToOpponent(Component& weapon, const WeaponWargearAttachData& data, EBHWeaponType slot,
                    const KnightWeaponEffects& effects);

// Rates are the share of the angle, per second.
void TurnTowards(SceneObject& weapon, Vec3 target, float rate, float dt);
void TurnToRest(SceneObject& weapon, float rate, float dt);

void LaunchTracer(const std::shared_ptr<BulletDef>& tracer, Vec3 from, Vec3 at, Player& walker);
Projectile* AllocProjectile(const SceneObject* source);  // none without a template that has one
void LaunchProjectile(Projectile* projectile, Vec3 from, Vec3 at, Player& walker);
void MarkScenery(const RayHit& hit);  // leaves a decal, if it is the land or a building that was hit

}  // namespace WeaponParts

// The one burst of sparks that a rapid weapon moves to each of its hits. Its particles must live in world space.
class WeaponImpactEffect {
public:
    void Create(const SceneObject* source);  // without one it shows nothing
    void Destroy();
    void Play(Vec3 point, Vec3 normal);  // with its z along the normal

private:
    Ref<SceneObject> m_instance;
    std::vector<Ref<ParticleEmitter>> m_particles;
    Ref<SoundSource> m_sound;
    float m_authoredPitch = 1;
};

// A light that flares with each shot.
class WeaponFlashLight {
public:
    void Flash() { m_level = 1; }
    void Update(ZRPointLight* light, float dt);

private:
    float m_level = 0;
};

// A weapon's own SoundSource, which plays one clip after another and is silent while the mission is paused.
class WeaponVoice {
public:
    void Attach(const SceneObject& weapon);
    SoundSource* Source() const { return m_source; }

    void PlayOnce(const std::shared_ptr<SoundClip>& clip, float fromShare = 0);
    void Loop(const std::shared_ptr<SoundClip>& clip);
    void Stop();
    float Progress() const;  // the share of the clip that has played
    bool IsAboutToEnd() const;

    void Pause();
    void ResumeIfMissionIsActive();

private:
    void Play(const std::shared_ptr<SoundClip>& clip, bool loop, float fromShare);

    Ref<SoundSource> m_source;
};
