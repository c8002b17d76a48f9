#pragma once

#include "game/combat/AttackableObject.h"

class BehaviourHandlerDestroyableSubTurret;
class BehaviourHandlerDestructibleWeapon;

// A piece of a larger unit that can be shot off: a turret, a weapon pod. Its unit's Init sets it up for each life.
class AttackableDestructibleBodyPart final : public AttackableObject {
public:
    static void Describe(Fields<AttackableDestructibleBodyPart>& f);

    void Initialize();  // Init, unless that has been done and it is still whole
    void Renew();       // for its unit's next life
    void Init(bool forceReinitMaterials) override;
    void OnKilled(const AttackInfo* attack) override;  // nothing, once it is destroyed
    bool IsDestructibleBodyPart() const override { return true; }
    bool IsDestroyed() const { return m_isDestroyed; }

    void OnEnabled() override;
    void OnFirstFrame() override { OnEnabled(); }
    void OnLateFrame(float dt) override;

    // The handler whose weapon it carries, if any.
    Ref<BehaviourHandlerDestroyableSubTurret> m_destructibleSubTurret;
    Ref<BehaviourHandlerDestructibleWeapon> m_destructibleGenericWeapon;
    Ref<SceneObject> m_explosion;             // a template
    bool m_scaleToZeroWhenDestroyed = false;  // or else it is hidden
    bool m_initialTakeDammageValue = false;   // whether it can be hurt from the start
    bool m_destroyOnSpawn = false;

    bool m_isDestroyed = false;
    bool isInitialized = false;

private:
    void SetDestroyed(bool destroyed);
};
