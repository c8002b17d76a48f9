/*
 * Runs the attacks of a launcher as a state machine spread over two updates. BeginTargetLocking
 * collects locks, OnFrame merges them into one entry per unit, and OnLateFrame fixes one direction
 * for the whole group and turns to it. Once the angle is small enough, OnFrame waits, fires the
 * missiles of the first entry, removes it and goes on with the next. When the list is empty the
 * launcher recentres and, if attacks remain, locks again. All of this lives in m_attack, so
 * replacing that one value ends an attack at any point.
 */
#include "game/enemies/NPCMissileLauncher.h"

#include <algorithm>

#include "engine/core/SharedRandom.h"
#include "engine/data/Fields.h"
#include "game/combat/ArmorDef.h"
#include "game/combat/AttackDef.h"
#include "game/combat/AttackableObject.h"
#include "game/combat/AttackableObjectManager.h"
#include "game/combat/shots/Missiles.h"
#include "game/foundation/runtime/ZRPoolManager.h"

void NPCMissileLauncher::Describe(Fields<NPCMissileLauncher>& f) {
    f.Base<Component>();
    FIELD(m_xRotationBounds);
    FIELD(m_trackingSpeed);
    FIELD(m_recenterSpeed);
    FIELD(m_acceptableShootingAngle);
    FIELD(m_preventRotation);
    FIELD(m_forwardFacingTransform);
    FIELD(m_barrellOffset);
    FIELD(m_unitIDLock);
    FIELD(m_maxCharges);
    FIELD(m_homingMissile);
    FIELD(m_shotLaunchDataList);
    FIELD(m_burstCoolDownTime);
    FIELD(m_shotCooldownTime);
    FIELD(m_rotRandomisation);
}

void NPCMissileLauncher::OnCreated() {
    Object().SetLocalRotation({});
    m_parent = AttackableObject::FindParentAttackable(&Object());
}

void NPCMissileLauncher::OnDisabled() {
    CancelAttack();
    m_projectileShotIndex = 0;
    Object().SetLocalRotation({});
}

// Also sets the number of attacks back to 0, so SetAttackTimes has to be called again before the
// launcher starts any by itself. The muzzle index lies outside m_attack and survives.
void NPCMissileLauncher::CancelAttack() { m_attack = {}; }

AttackDef* NPCMissileLauncher::AmmoDef() const { return m_homingMissile ? m_homingMissile->AttackDef.get() : nullptr; }

// Stays a default AttackInfo when there is no ammunition or no owner.
AttackInfo NPCMissileLauncher::GetBurstDamage() const {
    AttackInfo burst;
    if (AmmoDef() && m_parent) AmmoDef()->GetAttackInfo(burst, m_parent->GetLevel());
    return burst;
}

// It may sit on a body part, which lives on when the whole unit dies.
bool NPCMissileLauncher::CanOwnersAttack() const {
    // Climbs from the nearest attackable to the outermost one; a single dead or duelling owner on
    // the way is enough to refuse.
    for (const AttackableObject* owner = m_parent; owner;
         owner = AttackableObject::FindParentAttackable(owner->Object().Parent()))
        if (owner->IsDead() || owner->IsDuelling()) return false;
    // Without an owner the loop does not run and this gives false, so the firing code below can
    // use m_parent unchecked.
    return m_parent;
}

void NPCMissileLauncher::OnFrame(float dt) {
    if (!CanOwnersAttack()) return CancelAttack();
    switch (m_attack.state) {
    case State::PrepareFiring: UpdatePrepareFiring(dt); break;
    case State::Firing: UpdateFiring(dt); break;
    case State::Locking:
        // A unit can go while locks are being held, and its lock must not take up a charge.
        std::erase_if(m_attack.lockedTargets, [](const auto& lock) { return !UnitOf(lock.m_AttackableRef); });
        break;
    case State::Locked: AttackLockedTargets(); break;
    case State::Idle:
    case State::StartAttack:
    case State::Turning:
    case State::Recentering:
    case State::ReTarget: break;
    }
    Update_Internal();
}

void NPCMissileLauncher::Update_Internal() {
    if (!m_attack.targets.empty()) return;
    // Needed before BeginTargetLocking, which refuses to start from most other states.
    m_attack.state = State::Recentering;
    int& attacks = m_attack.amountsOfAttackTimes;
    if (attacks <= 0 && attacks != kEndlessAttacks) return;
    // A count of 2 allows two attacks and then rests at 0, while kEndlessAttacks is negative and
    // is left as it is. An attack that finds nobody is used up all the same.
    if (attacks > 0) --attacks;
    BeginTargetLocking();
}

void NPCMissileLauncher::BeginTargetLocking() {
    if (m_attack.state != State::Recentering && m_attack.state != State::Idle) return;
    m_attack.lockedTargets.clear();
    m_attack.targets.clear();
    m_attack.state = State::Locking;
    if (m_parent && AmmoDef()) TargetAllEnemies();
    // Set even if nothing was locked. AttackLockedTargets then finds no targets and goes back to
    // Recentering.
    m_attack.state = State::Locked;
}

void NPCMissileLauncher::TargetAllEnemies() {
    AttackableObjectManager::Units candidates;
    // The manager's lists are named from the Duskwarden side, so a launcher of another faction
    // takes its opponents from the friendly list.
    if (m_parent->Faction == FactionType::Duskwarden) {
        AttackableObjectManager::GetEnemyObjects(candidates);
    } else {
        AttackableObjectManager::GetFriendlyObjects(candidates);
    }
    for (const AttackableObject* unit : candidates)
        if (unit->UnitID == m_unitIDLock && !unit->IsDead() && unit->IsOnScreen() && unit->CanTakeDamage() &&
            WeaponCanTarget(*unit))
            ProcessEnemyHit(*unit);
}

void NPCMissileLauncher::ProcessEnemyHit(const AttackableObject& unit) {
    int allowed = 1;
    if (AmmoDef()->MultiLockOn) {
        AttackInfo burst = GetBurstDamage();
        // One unit gets at most half of the charges, rounded up, and at least one lock. With 20
        // charges the limit is 10; if GetMaxLockOns gives 3, it gets 3, and if it gives 0, it
        // still gets 1.
        allowed = std::max(1, std::min((m_maxCharges + 1) / 2, ArmorDef::GetMaxLockOns(unit, burst)));
    }
    // The charges are shared by all units, so those late in the list may get fewer locks or none:
    // with 18 of 20 taken, a unit allowed 5 gets 2. Locks after its first are marked as
    // additional.
    for (int locks = 0; locks < allowed && std::ssize(m_attack.lockedTargets) < m_maxCharges; ++locks)
        Lock(unit, locks > 0);
}

void NPCMissileLauncher::Lock(const AttackableObject& unit, bool additional) {
    m_attack.lockedTargets.push_back({.m_AttackableRef = unit.GetRef(), .m_bAdditionalAttack = additional});
}

// By unit and not by name, which all copies of one template share.
void NPCMissileLauncher::AttackLockedTargets() {
    auto& targets = m_attack.targets;
    for (const PlayerLockedTarget& lock : m_attack.lockedTargets) {
        if (!UnitOf(lock.m_AttackableRef)) continue;
        // Three locks on one unit and one on another become two entries with 3 and 1 bursts, in
        // the order of their first locks.
        const auto known = std::ranges::find(targets, lock.m_AttackableRef, &PlayerAttackBurstTarget::AttackRef);
        if (known != targets.end()) {
            ++known->NumBursts;
        } else {
            targets.emplace_back(lock.m_AttackableRef, 1);
        }
    }
    m_attack.lockedTargets.clear();
    m_attack.state = targets.empty() ? State::Recentering : State::StartAttack;
}

void NPCMissileLauncher::PrepareFiring() {
    m_attack.state = State::PrepareFiring;
    m_attack.timer = m_burstCoolDownTime;
}

void NPCMissileLauncher::UpdatePrepareFiring(float dt) {
    m_attack.timer -= dt;
    if (m_attack.timer > 0 || m_attack.targets.empty()) return;
    const PlayerAttackBurstTarget& first = m_attack.targets.front();
    // The unit may have gone during the wait, and then its entry is dropped without a shot.
    if (UnitOf(first.AttackRef))
        BeginFiring(first);
    else
        TargetNext();
}

void NPCMissileLauncher::BeginFiring(const PlayerAttackBurstTarget& target) {
    // The first missile waits for the shot cooldown too, on top of the burst cooldown that has
    // just run out.
    m_attack.timer = m_shotCooldownTime;
    m_attack.shotsLeft = target.NumBursts;
    m_attack.state = State::Firing;
}

void NPCMissileLauncher::UpdateFiring(float dt) {
    m_attack.timer -= dt;
    if (m_attack.timer > 0) return;
    const AttackableRef target = m_attack.targets.front().AttackRef;
    // The last missile is also followed by a full cooldown before the next unit's turn. Missiles
    // still due for a unit that has gone are dropped.
    if (!UnitOf(target) || m_attack.shotsLeft <= 0) return TargetNext();
    m_attack.timer = m_shotCooldownTime;
    --m_attack.shotsLeft;
    FireProjectile(target);
}

void NPCMissileLauncher::FireProjectile(const AttackableRef& target) {
    const SceneObject* muzzle = nullptr;
    if (!m_shotLaunchDataList.empty()) {
        muzzle = m_shotLaunchDataList[m_projectileShotIndex].LaunchTransform;
        // Takes the muzzles in turn, across units and attacks: with two of them 0, 1, 0. Without
        // any, the missile starts at the launcher itself.
        m_projectileShotIndex = (m_projectileShotIndex + 1) % m_shotLaunchDataList.size();
    }
    const float pitch = SharedRandom::Range(-m_rotRandomisation, m_rotRandomisation);
    const float yaw = SharedRandom::Range(-m_rotRandomisation, m_rotRandomisation);
    // The stray of up to m_rotRandomisation degrees each way affects only the launch direction;
    // the missile is given its target separately.
    const GuidedShot shot{.vFrom = (muzzle ? *muzzle : Object()).Position(),
                          .vDir = Math::FromEuler({pitch, yaw, 0}) * Object().Forward(),
                          .sourceFaction = m_parent->Faction};
    SceneObject& missile =
        ZRPoolManager::AllocFromPool(m_homingMissile->Object(), ZRPoolManager::EObjectType::Projectile);
    missile.Get<ProjectileHomingMissile>()->Launch(*m_parent, target, shot);
}

void NPCMissileLauncher::TargetNext() {
    // The list must not be empty here. The remaining units keep the group's direction, so Turning
    // often ends at the next late update.
    m_attack.targets.erase(m_attack.targets.begin());
    m_attack.state = m_attack.targets.empty() ? State::Recentering : State::Turning;
}

void NPCMissileLauncher::OnLateFrame(float dt) {
    if (m_attack.state == State::StartAttack && !m_attack.targets.empty()) {
        // Taken once per attack, so the launcher does not follow units that move afterwards.
        m_attack.endFacingVec = GroupDirection();
        m_attack.state = State::Turning;
    }
    TurnToTarget(dt);
}

Vec3 NPCMissileLauncher::GroupDirection() const {
    const Vec3 own = Object().Position();
    Vec3 sum;
    for (const PlayerAttackBurstTarget& target : m_attack.targets) {
        const AttackableObject* unit = UnitOf(target.AttackRef);
        if (!unit) continue;
        Vec3 aim = unit->GetCentre();
        // Bounds are metres and not angles: at a height of 3 with bounds of -5 and 5, it aims
        // between -2 and 8.
        aim.y = Math::Clamp(aim.y, own.y + m_xRotationBounds.x, own.y + m_xRotationBounds.y);
        sum += Math::Normalized(aim - own - m_barrellOffset);
    }
    // Units that have gone add nothing but are still counted. That only shortens the vector, and
    // its direction is what matters. The caller makes sure that the list is not empty.
    return sum / static_cast<float>(m_attack.targets.size());
}

void NPCMissileLauncher::TurnToTarget(float dt) {
    const bool resting = m_attack.state == State::Recentering || m_attack.state == State::Locked;
    const Quat current = Object().Rotation();
    // With no resting transform the present rotation serves as rest, so recentring leaves the
    // launcher where it points.
    const Quat rest = m_forwardFacingTransform ? m_forwardFacingTransform->Rotation() : current;
    const Quat aim = resting ? rest : Math::LookRotation(m_attack.endFacingVec);
    // One that cannot turn would wait for ever.
    if (m_attack.state == State::Turning &&
        (m_preventRotation || Math::Angle(current, aim) < m_acceptableShootingAngle))
        PrepareFiring();
    // A share of what is left and not a fixed rate, so the turn slows as it closes in: at a
    // tracking speed of 5, a frame of 0.02 seconds covers a tenth. It goes on while the missiles
    // are fired.
    if (!m_preventRotation)
        Object().SetRotation(Math::Slerp(current, aim, dt * (resting ? m_recenterSpeed : m_trackingSpeed)));
}
