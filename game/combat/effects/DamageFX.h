#pragma once

#include <vector>

#include "engine/math/Math.h"
#include "engine/scene/Component.h"

class AttackableObject;
class DamageFXElement;
class MeshRenderer;
struct AttackInfo;

// Beside a unit: shows how hurt it is, by the "_DamageLevel" of its materials and the DamageFXElements below it.
class DamageFX final : public Component {
public:
    static void Describe(Fields<DamageFX>& f);

    void Init(AttackableObject& unit);
    void OnAttacked(const AttackInfo* attack);  // after every loss of hit points

    void OnFrame(float dt) override;

    float MaxTextureDamageAmount = 0.6f;  // the level when no hit points are left

private:
    Ref<AttackableObject> m_attackable;
    std::vector<Ref<DamageFXElement>> m_elements;
    float m_damageValueTarget = 0;
    float m_damageValue = 0;  // as shown
    bool m_forceUpdate = false;
};

// Hits leave no dents in a mesh; the materials show the damage.
struct VertexAlphaDamage {
    static void Apply(const MeshRenderer&, Vec3 /*worldPosition*/, float /*radius*/, float /*strength*/) {}
};

// Only marks a model that dissolves.
class EnemyDissolver final : public Component {
public:
    static void Describe(Fields<EnemyDissolver>& f);
};
