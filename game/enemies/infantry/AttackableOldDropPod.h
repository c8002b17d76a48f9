#pragma once

#include <string>
#include <vector>

#include "engine/effects/ParticleEmitter.h"
#include "engine/math/Curve.h"
#include "game/combat/AttackableObject.h"

class BehaviourHandlerSpawnUnits;
class ClipPlayer;
class Collider;
enum class EWPCommand;

// Falls from the sky onto its spawner, opens, and lets out the infantry that the SpawnUnits command of the spawner's
// first waypoint names. With a Pause on that waypoint it lifts off again, that long after they have left.
class AttackableOldDropPod final : public AttackableObject {
public:
    enum class EState { Falling, SpawnDelay, Spawning, Idle, Dead, TakeOff };

    static void Describe(Fields<AttackableOldDropPod>& f);

    void Init(bool forceReinitMaterials) override;
    void OnSpawn(Spawner& spawner) override;
    void OnFrame(float dt) override;
    void OnKilled(const AttackInfo* attack) override;
    void OnReturnToPool() override;

    Ref<SceneObject> RenderableRoot;  // what falls; it has the ClipPlayer of the doors
    std::string OpenAnimationName;
    Ref<Collider> m_Collider;
    Ref<SceneObject> m_ExaustsParent;  // each child has a ParticleEmitter; an Animator gets "Increase" and "Decrease"
    std::vector<Ref<ParticleEmitter>> ImpactParticles;
    Ref<SceneObject> ExplosionTemplate;
    std::vector<Ref<Spawner>> Spawners;  // its own, for a pod whose waypoint names none
    float FallTime = 2;                  // seconds
    float FallHeight = 250;              // metres
    float OpeningDelay = 1.5f;           // seconds after landing
    Curve LiftOffSpeed;                  // over the seconds since it left the ground; 1 is 30 m per second
    std::string m_LandAudioID;
    std::string m_LiftOffAudioID;

private:
    struct Life {
        EState state = EState::Falling;
        float timeInState = 0;  // seconds
        float age = 0;          // seconds
        bool doorsAreOpening = false;
        bool unitsAreOut = false;
        bool exhaustsAreOn = false;
        float delayBeforeTakeOff = -1;  // seconds; -1: it stays
    };

    void Enter(EState state);
    void Fall();
    void Land();
    void Open();
    bool RunOwnSpawners();
    void AwaitTakeOff(float dt);
    void Climb(float dt);
    float LiftOffFactor() const;
    void LetUnitsOutOnceOpen();
    void PlayDoors(float speed) const;
    void CreditUnbornSquad(const AttackInfo* attack) const;
    void Explode(Vec3 debrisVelocity) const;

    std::vector<WaypointCommand*> Orders(EWPCommand kind) const;
    std::vector<ParticleEmitter*> Exhausts() const;
    void SwitchExhausts(bool on);
    void ThrottleExhausts(bool strong, ParticleEmitter::Space space) const;

    Life m_pod;
    Vec3 m_vLandingPos;
    Ref<ClipPlayer> m_Animation;
    Ref<BehaviourHandlerSpawnUnits> m_passengers;
};
