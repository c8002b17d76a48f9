#pragma once

#include <string>
#include <vector>

#include "engine/math/Color.h"
#include "game/combat/AttackableObjectReference.h"
#include "game/combat/shots/Projectile.h"

class ParticleEmitter;
struct RayHit;

// A beam that grows from the barrel, stays on it for a while and hurts in ticks. Where it first strikes it may throw
// arcs at the enemies around. Its launcher gives it the barrel with SetLaunchTransform.
class ProjectileLumeCannon final : public Projectile {
public:
    enum class EStyle { Laser, Lightning };
    friend ENUM_NAMES(EStyle, Laser, Lightning);

    static void Describe(Fields<ProjectileLumeCannon>& f);

    void Launch(AttackableObject& parent, const Shot& shot) override;
    void DoArcing(Vec3 impact, const AttackableObject* firstHit);

    void OnFrame(float dt) override;

    EStyle Style = EStyle::Laser;
    Ref<SceneObject> MeshObject;  // stretched along its z
    float Duration = 1.5f;        // seconds
    float TimePerTick = 0.2f;     // seconds
    bool OneDamageTickOnly = false;
    float Speed = 10;      // metres per second that it grows
    float MaxRange = 500;  // metres
    float FadeSpeed = 2;   // of its full brightness, per second
    std::string ZRAudioID;
    Ref<SceneObject> ArcTemplate;  // with a LightningArc
    int ArcCount = 0;
    std::shared_ptr<::AttackDef> ArcAttackDef;
    std::vector<Ref<ParticleEmitter>> ImpactEffects;
    Ref<SceneObject> ImpactEffectRoot;  // kept at the far end

private:
    bool Burn(float dt);  // whether it meets something
    void Tick(AttackableObject& unit, const RayHit& hit);
    void Show(float dt, bool hitting);

    struct Beam {
        AttackableRef source;
        float timeToLive = 0;  // seconds, both
        float timeToTick = 0;
        bool ticking = false;
        float intensity = 1;
        float length = 0.5f;  // metres
        bool arcingDone = false;
        Color initialColor;
        float animTimer = 0;
        AttackInfo arcAttack;
    } m_beam;
    std::vector<AttackableObject*> m_candidates;  // kept for its memory
};
