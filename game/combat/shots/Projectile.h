#pragma once

#include <memory>

#include "engine/scene/Layers.h"
#include "game/combat/AttackInfo.h"
#include "game/foundation/runtime/ZRPoolable.h"

class AttackDef;
class AttackableObject;
class PlayerShield;
class Renderer;

// A shot at a point.
struct Shot {
    Vec3 vFrom;
    Vec3 vAt;
    Vec3 vTargetVel;  // metres per second; bombs lead their target by it
    FactionType sourceFaction = FactionType::Ulvek;
    int iNPCAttackID = 0;
    bool bModifyDamage = false;  // see AttackDef::ApplyNPCDamageModifier
    float fDamageBuffFactor = 1;
};

// The base of every shot that is an object of its own. Its launcher takes it from the pool and launches it; from then
// on it flies, strikes, explodes and goes back by itself.
class Projectile : public ZRPoolable {
public:
    enum class EState { Active, Dead };  // a dead one waits, hidden or fading, to go back
    struct Ballistics {
        Vec3 velocity;
        float flightTime = 0;  // seconds
    };

    static void Describe(Fields<Projectile>& f);

    static AttackableObject* GetAttackable(const SceneObject& object);  // whose it is; none for plain scenery
    static PlayerShield* GetShield(const AttackableObject* unit);       // if that is the shield, on its layer
    static Vec3 SnapToTarget(Vec3 point, const AttackableObject* unit, float snapDistance);
    // The arc rises by BaseTrajectoryHeight, and by HeightScaleByRange for each metre of range. Gravity pulls down;
    // without any there is no arc, and the answer is zero.
    static Ballistics GetVelocityForShot(Vec3 vFrom, Vec3 vAt, Vec3 vTargetVel, float Gravity, float TargetHeightAdjust,
                                         float BaseTrajectoryHeight, float HeightScaleByRange);

    virtual void Launch(AttackableObject& parent, const Shot& shot);
    virtual void OnKilled(const AttackInfo* /*attack*/) {}  // the unit that it carries was shot down
    void SetLaunchTransform(SceneObject* muzzle);           // a held beam starts there in every frame
    void SetCollisionYOffset(float metres) {
        m_flight.yOffsetToCollision = metres;
    }  // for rockets that skim the ground

    EState GetState() const { return m_flight.state; }

    void OnReturnToPool() override { m_flight = {}; }

    std::shared_ptr<::AttackDef> AttackDef;
    Ref<SceneObject> ExplosionTemplate;  // may be none
    float ExplosionSnapDist = 2;         // metres; an explosion nearer to the unit's centre is moved there

protected:
    // How one kind's hit test differs from the others'.
    struct HitRules {
        bool buzzesForPlayer = false;  // the player feels the hits of his own shots
        bool buzzesWhenBlocked = true;
        bool passesParent = false;
        bool passesScenery = false;
        bool endsOnHit = true;
    };

    virtual HitRules GetHitRules() const { return {}; }
    virtual void OnReached(Vec3 hitPoint);  // before the hit is judged: goes there
    virtual void OnDeath() {}

    bool CheckForHit(Vec3 vFrom, Vec3 vTo);  // whether it struck or was blocked
    bool CheckBeyond(Vec3 passed, Vec3 vTo);
    // The same for its step to `next`, and for the last one again, to catch what has come to meet it since.
    bool CheckStep(Vec3 next, Vec3 lift = {});
    void Die();
    void Begin(Vec3 vFrom, Vec3 direction);  // its flight, with the moving part there
    SceneObject& MovingPart() const;
    // Counts the time in flight and off screen, and dies of either.
    void Age(float dt, const Renderer* body, float longestFlight);
    // Goes back once it has been unseen that long; the time off screen before its death counts.
    void WaitToReturn(float dt, float seconds);
    static bool Fade(float& intensity, float speed, float dt);  // whether anything is left

    struct Flight {
        EState state = EState::Dead;
        AttackInfo attack;
        int level = 1;
        LayerMask collisionLayers;
        Ref<SceneObject> launchTransform;
        float yOffsetToCollision = 0;  // metres
        Ref<AttackableObject> parent;
        bool parentIsPlayer = false;
        FactionType passesFaction = FactionType::Count;  // none
        Vec3 from;
        Vec3 lastStepFrom;
        Vec3 direction;
        float timeOffScreen = 0;  // seconds, both
        float despawnTimer = 0;
    } m_flight;
    Ref<SceneObject> m_projectileTransform;  // the part that flies, where that is not its own object
};
