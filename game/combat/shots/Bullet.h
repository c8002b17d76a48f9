#pragma once

#include <memory>
#include <string>

#include "engine/math/Math.h"
#include "engine/scene/Layers.h"
#include "game/combat/CombatEnums.h"

class AttackableObject;
class BulletDef;

// One bullet or tracer in flight: a plain record in the BulletManager's list.
class Bullet {
public:
    enum class EState { Active, Dead };

    static constexpr float k_fTimeOffScreenThreshold = 0.2f;  // seconds, both
    static constexpr float k_fFlightTimeBeforeDespawn = 3;

    void Launch(std::shared_ptr<BulletDef> def, Vec3 vFrom, Vec3 vAt, const AttackableObject& parent,
                FactionType sourceFaction, int iNPCAttackID, bool bApplyDamageModifier);
    bool Update(float dt);  // whether it is to be removed

private:
    bool CheckForHit(Vec3 vFrom, Vec3 vTo);  // whether it has ended
    void Draw(Vec3 cameraPosition) const;

    std::shared_ptr<BulletDef> m_Def;
    Vec3 m_vPos;  // its head
    Vec3 m_vFrom;
    Vec3 m_vLastStepFrom;
    Vec3 m_vDir;
    float m_fTimeOffScreen = 0;  // seconds, both
    float m_fDespawnTimer = 0;
    float m_fDistTravelled = 0;  // metres, both
    float m_range = 0;           // of a tracer
    EState m_eState = EState::Active;
    LayerMask m_iCollisionLayers;
    int m_NPCAttackID = 0;
    int m_iLevel = 1;
    std::string m_sSourceUnitID;
    bool m_bApplyDamageModifier = false;
    FactionType m_SourceFaction = FactionType::Ulvek;
};
