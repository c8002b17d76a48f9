#pragma once

#include "game/enemies/AttackableWaypointNPC.h"

// What everything with an engine has in common, on the ground or in the air: quests count it as a vehicle, and it ends
// in an explosion.
class AttackableVehicle : public AttackableWaypointNPC {
public:
    static void Describe(Fields<AttackableVehicle>& f);

    void HandleQuestEvent() override;
    void OnKilled(const AttackInfo* attack) override;
    void OnReturnToPool() override;

protected:
    bool IsOnTheField() const { return m_bInitialised; }  // false once something has sent it back to its pool
    void EnableMovement(bool enable) const;
    // Hurts those around the explosion, if it is one, and whoever is on the line between the two points.
    void ApplyBlast(const SceneObject* explosion, Vec3 from, Vec3 to) const;

private:
    Ref<SceneObject> m_blaze;  // shown from its death on, when the DamageFX goes out: for what takes time to fall
};
