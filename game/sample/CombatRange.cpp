/*
 * Runs a shooting range in which each target is a fresh copy of a template and each shot goes
 * through the game's own bullets, pooled projectiles or attacks. OnFrame turns the pointer into an
 * aim point and a unit, points the gun there and hands both to Fire, which picks the side that
 * shoots. OnLateFrame then runs the cameras and the damage manager, and Watch compares hit points
 * with those it last showed to write the labels and to replace what is gone. The host, the pool
 * and the camera must be ready before the first target is copied.
 */
#include "game/sample/CombatRange.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/data/Fields.h"
#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scenes.h"
#include "engine/text/TextLabel.h"
#include "game/combat/AttackDef.h"
#include "game/combat/AttackableObjectManager.h"
#include "game/combat/UnitHighlightManager.h"
#include "game/combat/effects/DecalManager.h"
#include "game/combat/effects/Effects.h"
#include "game/combat/shots/BulletDef.h"
#include "game/combat/shots/BulletManager.h"
#include "game/combat/shots/Missiles.h"
#include "game/combat/shots/ProjectileLaser.h"
#include "game/foundation/runtime/LayerHelper.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/items/PlayerStats.h"
#include "game/player/Player.h"
#include "game/player/PlayerShield.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/cameras/CameraFixedPoint.h"
#include "game/presentation/cameras/CameraManager.h"
#include "game/presentation/rendering/PerformanceManager.h"
#include "game/shell/Global.h"

namespace combat_range {
namespace {

// Serves for the pointer and for rays, and is also how far off the gun aims when the pointer meets
// nothing.
constexpr float kFarthestAim = 150;  // metres
constexpr float kLentDamage = 150;
constexpr float kLossShown = 1.5f;    // seconds
constexpr float kMissileLift = 0.5f;  // added to the height of a missile's first direction

}  // namespace
}  // namespace combat_range

void CombatRange::Weapon::Describe(Fields<Weapon>& f) {
    FIELD(key);
    FIELD(name);
    FIELD(projectile);
    FIELD(bullet);
    FIELD(ray);
    FIELD(sound);
    FIELD(interval);
}

// Only the authored part is listed. The unit, its label and the counters are filled while the
// range runs.
void CombatRange::Target::Describe(Fields<Target>& f) {
    FIELD(name);
    FIELD(source).Required();
    FIELD(at);
    FIELD(heading);
    FIELD(marker);
}

void CombatRange::Describe(Fields<CombatRange>& f) {
    f.Base<Component>();
    FIELD(m_weapons);
    FIELD(m_targets);
    FIELD(m_gun).Required();
    FIELD(m_muzzle).Required();
    FIELD(m_friend).Required();
    FIELD(m_foe).Required();
    FIELD(m_viewpoint).Required();
    FIELD(m_labelTemplate).Required();
    FIELD(m_help);
    FIELD(m_sparksOnUnits);
    FIELD(m_sparksOnScenery);
    FIELD(m_sparksOnGround);
    FIELD(m_comeBackAfter);
}

void CombatRange::OnFirstFrame() {
    CameraManager* cameras = CameraManager::GetInstance();
    if (!cameras) {
        // The frame methods use the camera manager without a test, so they must not run when there
        // is none.
        SetEnabled(false);
        return Log::Slip(Object().AuthoredAt(), "the range lacks its cameras");
    }
    s_Instance = this;
    Game::s_Instance = &m_host;
    m_host.m_CamMgr = cameras;
    Global::SetInGame(true);
    PerformanceManager::Init();
    ZRPoolManager::Init();
    cameras->InitPostFX();
    // The manager must know a CameraFixedPoint by this name. It gets its place before the switch,
    // and a blend of 0 makes the view start there.
    cameras->FindCamera("FixedCamera")->As<CameraFixedPoint>()->SetData(*m_viewpoint, 0);
    cameras->SwitchGameCamera("FixedCamera", 0);

    // These two only lend their side and level to shots, so nothing may wear them down.
    m_friend->EnableDamage(false);
    m_foe->EnableDamage(false);
    for (Target& target : m_targets) {
        // The label is made once and outlives the units, which SetUp replaces under it.
        target.label = &CopyOf(*m_labelTemplate, {.parent = m_labelTemplate->Object().Parent()});
        SetUp(target);
    }
    ShowHelp();
}

void CombatRange::OnDestroyed() {
    Global::SetInGame(false);
    AttackableObjectManager::Reset();
}

void CombatRange::ShowHelp() const {
    std::string help;
    for (const Weapon& weapon : m_weapons) {
        const std::string_view key = EnumName(weapon.key);
        // The last letter of the key's name stands for it, so a name like Digit1 would show as 1.
        // The hard space keeps a key and its weapon on one line, while the plain spaces let the
        // text break between weapons.
        help += fmt::format("<color=#ffb347>{}</color>\u00a0{}    ", key.back(), weapon.name);
    }
    if (m_help)
        m_help->SetText(
            help + "<color=#ffb347>Shift</color>\u00a0the walker blocks    <color=#ffb347>Space</color>\u00a0all anew");
}

// The pointer leads into m_targets, so it holds only while that list keeps its size. Of two
// targets with one name the first is found.
const CombatRange::Target* CombatRange::FindTarget(std::string_view name) const {
    const auto found = std::ranges::find(m_targets, name, &Target::name);
    return found == m_targets.end() ? nullptr : &*found;
}

// A copy of its own each time, since scenery and the walker are not made to be used twice.
void CombatRange::SetUp(Target& target) {
    // Removed at once and not at the end of the frame, so that the old unit and its copy never
    // stand in one place together.
    if (target.unit) target.unit->Object().DestroyNow();
    if (!target.source) return;
    target.unit = target.source->Copy({.position = target.at, .rotation = Math::FromEuler({0, target.heading, 0})})
                      .Get<AttackableObject>();
    if (!target.unit) return;
    // Fire reads this flag to decide which side shoots at the unit.
    target.unit->Friendly = target.unit->Faction == FactionType::Duskwarden;
    // Each new walker replaces the host's player, which would otherwise still be the copy just
    // destroyed.
    if (auto* walker = target.unit->As<Player>()) m_host.m_Player = walker;
    UnitHighlightManager::Add(target.unit->GetRef(), target.marker);
    // Starting from the copy's own hit points keeps Watch from taking the change of unit for a
    // loss.
    target.shownHP = target.unit->GetHP();
    target.lost = target.sinceGone = 0;
}

void CombatRange::OnFrame(float dt) {
    if (Input::WentDown(Key::Space)) {
        // Shots in flight go back first, so none of them strikes a new copy. Targets at full
        // strength are left standing.
        for (const Projectile* shot : Scenes::FindAll<Projectile>()) ZRPoolManager::ReturnToPool(shot->Object());
        for (Target& target : m_targets)
            if (!target.unit || target.unit->GetHP() < target.unit->GetInitialHP()) SetUp(target);
    }

    const Ray sight = Global::GetMainCamera()->ScreenToRay(Input::MousePosition());
    // Takes in what shots of either side can meet, but leaves out shields, so the pointer picks
    // the unit behind its shield.
    const LayerMask layers = (LayerHelper::FriendlyAndEnemyShotMask() | LayerHelper::PlayerShotLayerMask()) &
                             ~LayerMask::Of(LayerHelper::GetShieldLayer());
    const std::optional<RayHit> hit = Physics::Raycast(sight, combat_range::kFarthestAim, layers);
    AttackableObject* aimedAt = hit ? Projectile::GetAttackable(hit->collider->Object()) : nullptr;
    const Vec3 aim = hit ? hit->point : sight.At(combat_range::kFarthestAim);
    m_gun->LookAt(aim);

    m_untilNextShot -= dt;
    bool firing = false;
    for (const Weapon& weapon : m_weapons) {
        const bool held = weapon.interval > 0 && Input::IsHeld(weapon.key);
        firing |= held;
        // A fresh press fires at once, whatever the timer says; holding waits for it. The timer is
        // shared by all weapons and set by the latest shot: at interval 0.25 and frames of 0.1
        // seconds it goes 0.15, 0.05, -0.05, so the third frame fires again.
        if (Input::WentDown(weapon.key) || (held && m_untilNextShot <= 0)) Fire(weapon, aim, aimedAt);
    }
    // The reference is emptied as the beam stops, so that the next press takes a new one from the
    // pool.
    if (m_laser && !firing) std::exchange(m_laser, nullptr)->StopFiring();
}

void CombatRange::Fire(const Weapon& weapon, Vec3 aim, AttackableObject* aimedAt) {
    // Aiming at a friend makes the foe the shooter. Anything else, or nothing at all, is shot at
    // by the friend.
    AttackableObject& shooter = aimedAt && aimedAt->Friendly ? *m_foe : *m_friend;
    const Vec3 muzzle = m_muzzle->Position();
    m_untilNextShot = weapon.interval;
    ++m_attackID;
    const Player* walker = Game::GetWalker();
    // The shield is told of this attack's number before anything is launched, so it already knows
    // the shot when it arrives.
    if (Input::IsHeld(Key::LeftShift) && walker && walker->GetShield())
        walker->GetShield()->BlockNPCAttackID(m_attackID);

    // Whatever a slot holds gives the damage, so an empty one is lent a first weapon's.
    PlayerStats& stats = GameData::GetInstance().GetPlayerData().GetStats();
    for (float* damage : {&stats.m_fCannonDamage, &stats.m_fCarapaceDamage})
        if (*damage == 0) *damage = combat_range::kLentDamage;

    ZRAudio::Play(weapon.sound, muzzle);
    if (weapon.ray) FireRay(*weapon.ray, aim);
    if (weapon.bullet) BulletManager::Launch(weapon.bullet, muzzle, aim, shooter, m_attackID, false, shooter.Faction);
    if (!weapon.projectile) return;

    const Shot shot{.vFrom = muzzle, .vAt = aim, .sourceFaction = shooter.Faction, .iNPCAttackID = m_attackID};
    // While a beam is held, each further shot launches that same beam again instead of taking
    // another from the pool.
    if (m_laser && weapon.projectile->Get<ProjectileLaser>()) return m_laser->Launch(shooter, shot);
    auto* projectile =
        ZRPoolManager::AllocFromPool(*weapon.projectile, ZRPoolManager::EObjectType::Projectile).Get<Projectile>();
    if (!projectile) return;
    if (auto* laser = projectile->As<ProjectileLaser>()) m_laser = laser;
    projectile->SetLaunchTransform(m_muzzle);

    auto* missile = projectile->As<MissileBase>();
    // A ProjectileMissile with no unit to seek takes the plain launch towards the aim point. Other
    // missiles take the launch below even without a target.
    if (!missile || (!aimedAt && missile->As<ProjectileMissile>())) return projectile->Launch(shooter, shot);
    // From a level gun, 0.5 up for 1 forward sends the missile off about 27 degrees above the
    // horizon, and normalizing makes it a pure direction.
    const Vec3 upwards = glm::normalize(m_gun->Forward() + Math::kUp * combat_range::kMissileLift);
    missile->Launch(shooter, aimedAt ? aimedAt->GetRef() : nullptr, {muzzle, upwards, shooter.Faction, m_attackID});
}

void CombatRange::FireRay(const AttackDef& def, Vec3 aim) const {
    const Vec3 muzzle = m_muzzle->Position();
    // Cast anew from the muzzle, because something may stand between it and the point that the
    // camera sees.
    const std::optional<RayHit> hit =
        Physics::Raycast({muzzle, aim - muzzle}, combat_range::kFarthestAim, LayerHelper::PlayerShotLayerMask());
    if (!hit) return;
    AttackableObject* unit = Projectile::GetAttackable(hit->collider->Object());
    const SceneObject* sparks = m_sparksOnGround;
    if (unit) sparks = unit->Faction == FactionType::DestructibleObject ? m_sparksOnScenery : m_sparksOnUnits;
    Effects::Spawn(sparks, hit->point, Math::LookRotation(hit->normal));
    // Only what isn't a unit gets a mark.
    if (!unit) DecalManager::SpawnDecal("TestDecal", hit->point, hit->normal, *hit->collider);

    AttackInfo attack;
    // The def fills in the attack for the friend's level first; this shot's own hit and side are
    // then laid over it.
    def.GetAttackInfo(attack, m_friend->GetLevel());
    attack.SetHit(*hit, muzzle);
    attack.SourceFaction = m_friend->Faction;
    AttackableObjectManager::ApplyDamage(attack, unit);
}

void CombatRange::OnLateFrame(float dt) {
    m_host.m_CamMgr->Process(dt);
    AttackableObjectManager::Process(dt);
    // Comes last, so that labels are placed by this frame's camera and show hit points as the
    // damage manager left them.
    for (Target& target : m_targets) Watch(target, dt);
}

void CombatRange::Watch(Target& target, float dt) {
    using combat_range::kLossShown;
    const bool gone = !target.unit || target.unit->IsDead() || !target.unit->IsRunning();
    // Time adds up only while the unit is gone, and SetUp sets it back to 0.
    if (gone && (target.sinceGone += dt) > m_comeBackAfter) SetUp(target);
    if (!target.unit) return;

    target.sinceHit += dt;
    if (const float loss = target.shownHP - target.unit->GetHP(); loss > 0) {
        // Hits less than 1.5 seconds apart add up. From 100 to 90 shows 10; half a second later,
        // down to 75, it shows 25; after a longer pause a hit of 5 shows 5. A gain is no loss, but
        // the line below still takes it over.
        target.lost = loss + (target.sinceHit < kLossShown ? target.lost : 0);
        target.sinceHit = 0;
    }
    target.shownHP = target.unit->GetHP();

    const bool showLoss = target.lost > 0 && target.sinceHit < kLossShown;
    // Rounded up, so that a loss of 0.2 shows as 1 and not as 0.
    const std::string loss =
        showLoss ? fmt::format("<size=38><color=#ffd24a>-{:.0f}</color></size>\n", std::ceil(target.lost)) : "";
    target.label->SetText(fmt::format("{}{} {:.0f}", loss, target.name, target.shownHP));
    // Measured from the target's authored place, so the label stays there even if the unit walks
    // off.
    const Vec3 top = target.at + Math::kUp * (target.unit->ApproxHeight + 1);
    target.label->Object().SetPosition({Vec2(Global::GetMainCamera()->WorldToScreen(top)), 0});
}
