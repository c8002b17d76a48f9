#include "game/combat/AttackInfo.h"

#include "engine/physics/RayHit.h"

AttackInfo::AttackInfo(AttackType type, AttackSource source, float damage, std::string unitID)
    : Type(type), Source(source), Damage(damage), DirectHit(true), SourceUnitID(std::move(unitID)) {}

void AttackInfo::CopyFrom(const AttackInfo& src) {
    Type = src.Type;
    Source = src.Source;
    Level = src.Level;
    Slot = src.Slot;
    Blockable = src.Blockable;
    HitFlash = src.HitFlash;
    Damage = src.Damage;
    AoEPercentage = src.AoEPercentage;
    BlastRadius = src.BlastRadius;
    FalloffPercentage = src.FalloffPercentage;
    HitPos = src.HitPos;
    HitNormal = src.HitNormal;
    HitCollider = src.HitCollider;
    SourcePos = src.SourcePos;
}

void AttackInfo::SetHit(const RayHit& hit, Vec3 muzzle) {
    HitPos = hit.point;
    HitNormal = hit.normal;
    HitCollider = hit.collider;
    SourcePos = OriginPos = muzzle;
}
