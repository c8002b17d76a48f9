#pragma once

#include <vector>

#include "game/combat/AttackableObject.h"

// An emplacement, such as a gun tower: it blows up and is gone.
class AttackableStaticObject final : public AttackableObject {
public:
    static void Describe(Fields<AttackableStaticObject>& f);

    AttackableLockType BaseType() const override { return AttackableLockType::LargeUnit; }
    void Init(bool forceReinitMaterials) override;
    void OnKilled(const AttackInfo* attack) override;

    void OnFirstFrame() override;

    Ref<SceneObject> m_ExplosionTemplate;  // a metre above it; may be none
    std::vector<Ref<SceneObject>> m_explosionTemplates;
    std::vector<Ref<SceneObject>> m_explosionLocations;  // one for each of those
};

// A box that explodes at any hit, whoever dealt it.
class AttackablePlaceholderBox final : public AttackableObject {
public:
    static void Describe(Fields<AttackablePlaceholderBox>& f);

    void OnAttacked(AttackInfo& attack) override;
    void OnKilled(const AttackInfo* attack) override;

    Ref<SceneObject> m_ExplosionTemplate;
};

// Rides on the Projectile beside it, so that it can be shot down. That brings no score and no loot.
class AttackableProjectile final : public AttackableObject {
public:
    static void Describe(Fields<AttackableProjectile>& f);

    AttackableLockType BaseType() const override { return AttackableLockType::Projectile; }
    bool IsProjectile() const override { return true; }
    void OnKilled(const AttackInfo* attack) override;
};
