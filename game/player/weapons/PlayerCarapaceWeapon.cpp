/*
 * Picks enemies on the screen during a gesture, then works through them over many frames as a
 * volley. BeginTargetLocking fills m_lockedTargets, UpdateTargetLocking thins it, and
 * EndTargetLocking folds it into m_attackTargets, one entry per unit. From there OnFrame drives
 * m_currentState through StartAttack, Turning, PrepareFiring and Firing, then to Turning again
 * while targets remain, otherwise to Recentering. Units can vanish between frames, so
 * ValidateTargets has to run before the front target is used.
 */
#include "game/player/weapons/PlayerCarapaceWeapon.h"

#include <algorithm>

#include "engine/core/PerRun.h"
#include "engine/data/Fields.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/render/DebugDraw.h"
#include "engine/render/Screen.h"
#include "game/combat/ArmorDef.h"
#include "game/combat/AttackDef.h"
#include "game/combat/AttackableObjectManager.h"
#include "game/enemies/large/BehaviourHandlerNPCKnightWeaponBase.h"
#include "game/foundation/runtime/LayerHelper.h"
#include "game/foundation/runtime/RealTime.h"
#include "game/hud/HUD.h"
#include "game/hud/HUDLockedTarget.h"
#include "game/items/look/WargearItem.h"
#include "game/mission/host/Game.h"
#include "game/mission/host/GameFeatures.h"
#include "game/player/Player.h"
#include "game/player/weapons/WeaponParts.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/services/analytics/Analytics.h"
#include "game/shell/Global.h"

namespace player_carapace_weapon {

constexpr WeaponParts::Magazine kWithoutItem{.capacity = 16, .reloadTime = 2};
// A share instead of pixels keeps the reach alike on all screens: 64 pixels at a height of 720, 96
// at 1080.
constexpr float kPickRadius = 64 / 720.f;  // share of the screen's height
constexpr float kPickRange = 10000;        // metres
constexpr float kFacingTolerance = 10;     // degrees

bool IsInSight(const AttackableObject& unit) { return !unit.IsDead() && unit.IsOnScreen(); }

float ScreenX(const AttackableObject* unit) { return Global::GetMainCamera()->WorldToScreen(unit->GetPosition()).x; }

// The first unit in sight along the ray, unless the land is in the way.
AttackableObject* PickAlong(const Ray& ray) {
    for (const RayHit& hit : Physics::RaycastAll(ray, kPickRange, LayerHelper::PlayerShotLayerMask())) {
        AttackableObject* unit = AttackableObject::FindParentAttackable(&hit.collider->Object());
        // A hit without a unit returns null at once. A dead or off-screen unit is passed over
        // instead, so a living one behind it can still be found.
        if (!unit || IsInSight(*unit)) return unit;
    }
    return nullptr;
}

void ReleaseMarker(const PlayerLockedTarget& lock) {
    if (lock.m_HUDLockedTarget) lock.m_HUDLockedTarget->Release();
}

}  // namespace player_carapace_weapon

void PlayerCarapaceWeapon::Describe(Fields<PlayerCarapaceWeapon>& f) {
    f.Base<Component>();
    FIELD(m_trackingSpeed);
    FIELD(m_recenterSpeed);
    FIELD(m_burstCoolDownTime);
    FIELD(m_shotCooldownTime);
    FIELD(m_rotRandomisation);
    FIELD(m_launchOffset);
    FIELD(m_barrellOffset);
    FIELD(m_lockPriorities);
    OPERATION(OnAttach);
}

bool& PlayerCarapaceWeapon::ControlToggle() {
    struct Toggle {
        bool on = true;
    };
    return PerRun<Toggle>().on;
}

void PlayerCarapaceWeapon::OnAttach(const WeaponWargearAttachData& data) {
    m_player = WeaponParts::WalkerOf(data);
    if (m_player) m_player->m_CarapaceWeapon = this;
    WeaponParts::HandToOpponent(*this, data, EBHWeaponType::Tertiary, {});
}

void PlayerCarapaceWeapon::OnCreated() {
    const auto magazine =
        WeaponParts::EquippedMagazine(ItemSlot::Weapon_Carapace, player_carapace_weapon::kWithoutItem);
    m_coolDown.Init(magazine.capacity, magazine.reloadTime);
    Object().SetLocalRotation({});
    Init();
}

void PlayerCarapaceWeapon::BeginTargetLocking(Vec2 aimingPos) {
    // Asked before the state, so a press in the middle of a volley whose spent charges are not yet
    // back is reported as out of ammunition, not silently ignored.
    if (!m_coolDown.IsFull()) {
        if (Game* game = Game::GetInstance()) game->OnWeaponOutOfAmmo(SelectedWeaponType::CarapaceWeapon);
        return;
    }
    if (m_currentState != State::Recentering || !m_player) return;

    m_lockedTargets.clear();
    m_attackTargets.clear();
    m_currentState = State::Locking;
    // FindTargets may give more units than there are charges. Lock turns the surplus away, so the
    // order of the list decides who is left out.
    for (AttackableObject* unit : FindTargets(aimingPos)) Lock(*unit);
    if (!m_lockedTargets.empty()) ZRAudio::Play("Player_CarapaceAim", Object().Position());
}

// Tries the point itself and three around it, which change places from frame to frame.
AttackableObject* PlayerCarapaceWeapon::PickUnitAt(Vec2 screenPos) const {
    using namespace player_carapace_weapon;
    const Camera& camera = *Global::GetMainCamera();
    AttackableObject* unit = PickAlong(camera.ScreenToRay(screenPos));
    for (int i = 0; i < 3 && !unit; ++i) {
        // Even frames try 0, 120 and 240 degrees, odd frames 180, 300 and 60. Two frames in a row
        // thus cover six points of the ring, at the price of at most three extra rays each.
        const float angle = (m_frameCounter % 2 * 180 + i * 120) * Math::kRadiansPerDegree;
        const Vec2 offset = Vec2(std::sin(angle), std::cos(angle)) * (kPickRadius * Screen::Height());
        unit = PickAlong(camera.ScreenToRay(screenPos + offset));
    }
    return unit;
}

// Kind after kind, sweeping the screen from right to left and back, so that the weapon never swings far.
std::vector<AttackableObject*> PlayerCarapaceWeapon::FindTargets(Vec2 screenPos) const {
    std::vector<AttackableObject*> targets, enemies;
    if (!Global::GetMainCamera()) return targets;
    if (AttackableObject* picked = PickUnitAt(screenPos)) targets.push_back(picked);

    AttackableObjectManager::GetEnemyObjects(enemies);
    bool sweepsLeft = true;
    for (const AttackableLockType kind : m_lockPriorities) {
        // Remembers where this kind begins. Only the units from here on are sorted, so the picked
        // unit stays in front and earlier kinds keep their order.
        const auto first = std::ssize(targets);
        for (AttackableObject* unit : enemies)
            if (unit->BaseType() == kind && unit->CanTakeDamage() && player_carapace_weapon::IsInSight(*unit) &&
                std::ranges::find(targets, unit) == targets.end())
                targets.push_back(unit);
        if (std::ssize(targets) == first) continue;
        // Taken only after the last push_back, since growth of the vector would leave the span
        // dangling. With ground troops at x 400 and 900 and large units at 300 and 1000, the order
        // becomes 900, 400, 300, 1000.
        const std::span ofKind(targets.begin() + first, targets.end());
        if (sweepsLeft)
            SortRightToLeft(ofKind);
        else
            SortLeftToRight(ofKind);
        sweepsLeft = !sweepsLeft;
    }
    return targets;
}

void PlayerCarapaceWeapon::SortLeftToRight(std::span<AttackableObject*> units) const {
    std::ranges::sort(units, {}, player_carapace_weapon::ScreenX);
}

void PlayerCarapaceWeapon::SortRightToLeft(std::span<AttackableObject*> units) const {
    std::ranges::sort(units, std::greater(), player_carapace_weapon::ScreenX);
}

void PlayerCarapaceWeapon::Lock(AttackableObject& unit) {
    const int capacity = m_coolDown.GetMaxCharges();
    int locks = 1;
    // One unit can take several locks, but at most half of the capacity, rounded up: 8 of 16.
    // Rounding up keeps the upper bound at 1 for a capacity of 1, as clamp needs it no lower than
    // the lower bound.
    if (AmmoDef() && AmmoDef()->MultiLockOn)
        locks = std::clamp(ArmorDef::GetMaxLockOns(unit, GetBurstDamage()), 1, (capacity + 1) / 2);
    // What earlier units have locked is taken off: with 16 charges and 13 locks made, a unit that
    // could take 8 gets 3.
    locks = std::min(locks, capacity - static_cast<int>(m_lockedTargets.size()));
    if (locks <= 0) return;

    HUDLockedTarget* marker = ApplyFirstLock(unit);
    for (int count = 2; count <= locks; ++count) {
        if (marker) marker->Pulse(count);
        AddLock({.m_AttackableRef = unit.GetRef(), .m_bAdditionalAttack = true});
    }
}

// Gives the lock's marker, if there is a HUD.
HUDLockedTarget* PlayerCarapaceWeapon::ApplyFirstLock(const AttackableObject& unit) {
    HUD* hud = HUD::GetInstance();
    HUDLockedTarget* marker = hud ? hud->AllocLockedTargetIndicator() : nullptr;
    if (marker) marker->Init(unit.GetRef());
    AddLock({.m_AttackableRef = unit.GetRef(), .m_HUDLockedTarget = marker});
    return marker;
}

void PlayerCarapaceWeapon::AddLock(const PlayerLockedTarget& lock) {
    m_lockedTargets.emplace_back(lock).m_fTimeLocked = RealTime::time();
    ZRAudio::Play("Player_CarapaceLockOn", Object().Position());
}

void PlayerCarapaceWeapon::RefreshCrosshair(Vec2 screenPos, float zoomTimer) const {
    HUD* hud = HUD::GetInstance();
    if (!hud) return;
    hud->SetCrosshairState({.type = HUD::ECrosshairType::LockOn,
                            .active = true,
                            .screenPos = screenPos,
                            .colorLerp = m_coolDown.IsFull() ? 0.f : 1.f,
                            .zoomTimer = zoomTimer});
}

AttackInfo& PlayerCarapaceWeapon::GetBurstDamage() {
    if (const AttackDef* ammo = AmmoDef()) ammo->GetAttackInfo(m_attackInfo, m_player->GetLevel());
    m_attackInfo.Damage *= ShotsPerBurst();
    return m_attackInfo;
}

void PlayerCarapaceWeapon::UpdateTargetLocking() {
    // All locks of a unit hold the same reference and so go together, which leaves no additional
    // lock without its first. The marker is released here because the erased entry held the
    // pointer to it.
    std::erase_if(m_lockedTargets, [](const PlayerLockedTarget& lock) {
        if (UnitOf(lock.m_AttackableRef)) return false;
        player_carapace_weapon::ReleaseMarker(lock);
        return true;
    });
}

bool PlayerCarapaceWeapon::IsAttacking() const {
    return m_currentState != State::Recentering && m_currentState != State::Locking;
}

void PlayerCarapaceWeapon::EndTargetLocking(bool shootingAllowed) {
    for (const PlayerLockedTarget& lock : m_lockedTargets) player_carapace_weapon::ReleaseMarker(lock);
    if (shootingAllowed && !m_lockedTargets.empty()) {
        Analytics::GetStatsTracker().Count(AnalyticsStatsTracker::ECount::CarapaceUses);
        for (const PlayerLockedTarget& lock : m_lockedTargets) {
            // Locks on A, A and B become two entries, A with 2 bursts and B with 1. An additional
            // lock without a first before it would be counted for the wrong unit, or reach into an
            // empty vector.
            if (!lock.m_bAdditionalAttack) m_attackTargets.emplace_back(lock.m_AttackableRef, 0);
            ++m_attackTargets.back().NumBursts;  // a unit's locks stand together, the first in front
        }
        m_currentState = State::StartAttack;
    } else if (!shootingAllowed || !IsAttacking()) {
        // Reached when shooting is forbidden, which calls off even a running volley, or when
        // nothing was locked and none is running. An allowed gesture without locks leaves a
        // running volley alone.
        m_attackTargets.clear();
        m_currentState = State::Recentering;
    }
    m_lockedTargets.clear();
}

void PlayerCarapaceWeapon::OnFrame(float dt) {
    m_coolDown.Process(dt, true, false);
    if (m_currentState == State::Firing)
        Update_Firing(dt);
    else if (m_currentState == State::PrepareFiring)
        Update_PrepareFiring(dt);
    // Has to come before Update_Facing, because ChooseFacing takes the front of m_attackTargets
    // unchecked. With no living target left, the state is Recentering by then.
    Update_Internal(dt);
    Update_Facing(dt);
    ++m_frameCounter;

    constexpr float kShownRange = 10;  // metres
    if (DebugDraw::IsShown("targets"))
        DebugDraw::Line(BarrelPoint(), BarrelPoint() + Object().Forward() * kShownRange, Color::White());
}

void PlayerCarapaceWeapon::ValidateTargets() {
    std::erase_if(m_attackTargets, [](const PlayerAttackBurstTarget& target) { return !UnitOf(target.AttackRef); });
    if (!UnitOf(m_currentTarget)) m_currentTarget = nullptr;  // a pooled unit may come back as another
}

void PlayerCarapaceWeapon::Update_Internal(float) {
    ValidateTargets();
    // Locks reach m_attackTargets only in EndTargetLocking, so this also puts the state back while
    // a gesture is still holding them.
    if (m_attackTargets.empty()) m_currentState = State::Recentering;
}

void PlayerCarapaceWeapon::PrepareFiring() {
    m_currentState = State::PrepareFiring;
    m_burstCoolDown = m_burstCoolDownTime;
}

void PlayerCarapaceWeapon::Update_PrepareFiring(float dt) {
    m_burstCoolDown -= dt;
    ValidateTargets();
    if (m_burstCoolDown <= 0 && !m_attackTargets.empty()) BeginFiring(m_attackTargets.front());
}

void PlayerCarapaceWeapon::BeginFiring(const PlayerAttackBurstTarget& target) {
    m_currentState = State::Firing;
    m_currentTarget = target.AttackRef;
    m_shotTimer = m_shotCooldownTime;
    // Each lock is worth one charge and ShotsPerBurst shots: 3 locks at 2 shots each give 6 shots
    // for 3 charges. A target that dies before its turn costs nothing.
    m_shotsLeft = target.NumBursts * ShotsPerBurst();
    m_coolDown.ConsumeCharges(target.NumBursts);
}

void PlayerCarapaceWeapon::Update_Firing(float dt) {
    m_shotTimer -= dt;
    if (m_shotTimer > 0 || dt <= 0) return;
    AttackableObject* target = UnitOf(m_currentTarget);
    // Looked at only when the timer runs out, so one more interval passes after the last shot. At
    // 0.1 seconds, 2 shots leave at about 0.1 and 0.2, and the weapon moves on at about 0.3.
    if (!target || m_shotsLeft <= 0) return TargetNext();
    m_shotTimer = m_shotCooldownTime;
    --m_shotsLeft;
    FireBurst(*target);
}

void PlayerCarapaceWeapon::TargetNext() {
    // The finished target may still be alive. ValidateTargets alone would keep it, and the weapon
    // would fire at it again.
    std::erase_if(m_attackTargets, [&](const auto& target) { return target.AttackRef == m_currentTarget; });
    ValidateTargets();
    m_currentState = m_attackTargets.empty() ? State::Recentering : State::Turning;
}

Vec3 PlayerCarapaceWeapon::DirectionTo(const PlayerAttackBurstTarget& target) const {
    return Math::Normalized(UnitOf(target.AttackRef)->GetWorldTargetPosition() - BarrelPoint());
}

Vec3 PlayerCarapaceWeapon::ChooseFacing() const { return DirectionTo(m_attackTargets.front()); }

void PlayerCarapaceWeapon::StartTurning(Vec3 facing) {
    m_endFacingVec = facing;
    // Update_Facing measures from m_prevWorldRot, which is not kept up at rest and would still
    // hold a rotation from the last volley.
    m_prevWorldRot = Object().Rotation();
    m_currentState = State::Turning;
}

void PlayerCarapaceWeapon::Update_Facing(float dt) {
    if (m_currentState == State::Recentering) return WeaponParts::TurnToRest(Object(), m_recenterSpeed, dt);
    if (m_currentState == State::StartAttack) StartTurning(ChooseFacing());

    // Measures from the rotation noted before the last turn. Less than 10 degrees is near enough
    // to start the wait, while the turning below goes on through PrepareFiring and Firing.
    const float offTarget = Math::Angle(m_prevWorldRot, Math::LookRotation(m_endFacingVec));
    if (m_currentState == State::Turning && offTarget < player_carapace_weapon::kFacingTolerance) PrepareFiring();
    m_prevWorldRot = Object().Rotation();
    WeaponParts::TurnTowards(Object(), Object().Position() + m_endFacingVec, m_trackingSpeed, dt);
}
