#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/input/Controls.h"
#include "engine/math/Math.h"
#include "engine/scene/Component.h"
#include "game/combat/CombatEnums.h"
#include "game/mission/host/Game.h"

class AttackDef;
class AttackableObject;
class BulletDef;
class FixedPointCameraData;
class ProjectileLaser;
class TextLabel;

// Where weapons are tuned. The pointer aims a gun on a stand, and a key fires each kind of shot: for the player's side,
// or at a friend for the enemy's. Every target shows its hit points and what it loses, and comes back once it is gone.
class CombatRange final : public Component {
public:
    struct Weapon {
        static void Describe(Fields<Weapon>& f);

        Key key = Key::None;
        std::string name;
        Ref<SceneObject> projectile;  // a template; or else the next two
        std::shared_ptr<BulletDef> bullet;
        std::shared_ptr<AttackDef> ray;  // dealt at once, as the walker's guns do
        std::string sound;
        float interval = 0;  // seconds between shots while the key is held; 0 fires once
    };
    struct Target {
        static void Describe(Fields<Target>& f);

        std::string name;
        Ref<SceneObject> source;  // a template
        Vec3 at;
        float heading = 180;  // degrees
        EUnitHighlightType marker = EUnitHighlightType::None;

        Ref<AttackableObject> unit;
        Ref<TextLabel> label;
        float shownHP = 0;
        float lost = 0;      // by the latest run of hits
        float sinceHit = 0;  // seconds, both
        float sinceGone = 0;
    };

    static void Describe(Fields<CombatRange>& f);
    static CombatRange* GetInstance() { return s_Instance; }

    const std::vector<Weapon>& GetWeapons() const { return m_weapons; }
    const std::vector<Target>& GetTargets() const { return m_targets; }
    const Target* FindTarget(std::string_view name) const;

    void OnFirstFrame() override;
    void OnFrame(float dt) override;
    void OnLateFrame(float dt) override;
    void OnDestroyed() override;

private:
    void SetUp(Target& target);
    void Watch(Target& target, float dt);
    void Fire(const Weapon& weapon, Vec3 aim, AttackableObject* aimedAt);
    void FireRay(const AttackDef& def, Vec3 aim) const;
    void ShowHelp() const;

    static inline Ref<CombatRange> s_Instance;

    std::vector<Weapon> m_weapons;
    std::vector<Target> m_targets;
    Ref<SceneObject> m_gun;
    Ref<SceneObject> m_muzzle;
    Ref<AttackableObject> m_friend;  // who is said to have fired
    Ref<AttackableObject> m_foe;
    Ref<FixedPointCameraData> m_viewpoint;
    Ref<TextLabel> m_labelTemplate;
    Ref<TextLabel> m_help;
    Ref<SceneObject> m_sparksOnUnits;  // templates, for rays
    Ref<SceneObject> m_sparksOnScenery;
    Ref<SceneObject> m_sparksOnGround;
    float m_comeBackAfter = 8;  // seconds

    Game m_host;
    Ref<ProjectileLaser> m_laser;  // while it is held
    float m_untilNextShot = 0;     // seconds
    int m_attackID = 0;
};
