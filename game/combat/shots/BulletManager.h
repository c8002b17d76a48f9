#pragma once

#include <memory>
#include <vector>

#include "engine/scene/Component.h"
#include "game/combat/shots/Bullet.h"

// Moves, tests and draws all bullets and tracers of a scene, which are too many to be objects of their own.
class BulletManager final : public Component {
public:
    static void Describe(Fields<BulletManager>& f);
    static BulletManager* GetInstance() { return s_Instance; }

    // No definition stands for DefaultDef. Nothing is fired in a scene without a manager.
    static void Launch(const std::shared_ptr<BulletDef>& def, Vec3 vFrom, Vec3 vAt, const AttackableObject& parent,
                       int iNPCAttackID, bool bApplyDamageModifier, FactionType sourceFaction);
    int GetBulletCount() const { return static_cast<int>(m_Bullets.size()); }

    void OnCreated() override { s_Instance = this; }
    void OnFrame(float dt) override;

    std::shared_ptr<BulletDef> DefaultDef;

private:
    static inline Ref<BulletManager> s_Instance;

    std::vector<Bullet> m_Bullets;
};
