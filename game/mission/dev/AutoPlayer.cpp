#include "game/mission/dev/AutoPlayer.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/core/SharedRandom.h"
#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "engine/scene/Routine.h"
#include "engine/session/MouseHand.h"
#include "game/combat/AttackableObjectManager.h"
#include "game/foundation/runtime/LayerHelper.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/hud/HUDThreatIndicator.h"
#include "game/hud/tutorials/TutorialScreenManager.h"
#include "game/mission/host/Game.h"
#include "game/mission/host/GameSpline.h"
#include "game/mission/host/LevelManager.h"
#include "game/mission/patrol/PatrolManager.h"
#include "game/mission/score/ScoreData.h"
#include "game/player/Player.h"
#include "game/player/PlayerMovement.h"
#include "game/player/PlayerShield.h"
#include "game/player/PlayerWeaponControl.h"
#include "game/player/melee/MeleePlayer.h"
#include "game/player/weapons/PlayerCannon.h"
#include "game/player/weapons/PlayerCarapaceWeapon.h"
#include "game/player/weapons/PlayerGun.h"
#include "game/presentation/cameras/CameraManager.h"
#include "game/shell/Global.h"

namespace auto_player {

constexpr float kSightRange = 110;  // metres
constexpr float kShellRadius = 6;   // metres within which soldiers make a crowd
constexpr int kCrowd = 3;
constexpr float kOnTarget = 0.06f;   // share of the screen's height
constexpr float kGlance = 0.1f;      // seconds between two looks for what hides a unit
constexpr float kAimTime = 0.45f;    // seconds for which a heavy weapon is held
constexpr float kLessonPace = 0.9f;  // seconds for reading a lesson, and for each try
constexpr float kBoredom = 2;        // seconds without an enemy, after which it tries the scenery in its way
constexpr float kTooHot = 0.08f;     // shares of the gun's ammunition
constexpr float kCoolAgain = 0.45f;

float Now() { return Time::UnscaledNow(); }

Player* FightingKnight() {
    const Game* game = Game::GetInstance();
    return game && game->IsInActiveState() && game->HasFadedIn() ? game->GetPlayer() : nullptr;
}

// None when it is off the screen.
std::optional<Vec2> OnScreen(Vec3 pixelsAndDepth) {
    const Vec2 point(pixelsAndDepth);
    const bool inside = glm::all(glm::greaterThan(point, Vec2(0))) && glm::all(glm::lessThan(point, Screen::Size()));
    return inside && pixelsAndDepth.z > 0 ? std::optional(point) : std::nullopt;
}

std::optional<Vec2> OnScreen(const AttackableObject& unit) {
    const Camera* camera = Global::GetMainCamera();
    return camera ? OnScreen(camera->WorldToScreen(unit.GetWorldTargetingCenterPos(0.5f))) : std::nullopt;
}

bool IsInTheOpen(const AttackableObject& unit, Vec2 pixels) {
    const Vec3 eye = Global::GetMainCamera()->Object().Position();
    // However near to it a soldier stands, it is the vehicle before him that would take the bullets.
    const auto first =
        Physics::Raycast(Global::GetMainCamera()->ScreenToRay(pixels), kEndlessRay, LayerHelper::AimingLayerMask());
    const AttackableObject* before =
        first ? AttackableObject::FindParentAttackable(&first->collider->Object()) : nullptr;
    if (unit.IsSmallInfantry() && before && before->BaseType() == AttackableLockType::LargeUnit) return false;

    Vec3 hit;
    CameraManager::GetInstance()->RaycastAimPos(pixels, hit);
    return glm::distance(eye, hit) > glm::distance(eye, unit.GetCentre()) - unit.ApproxRadius - unit.ApproxHeight;
}

bool IsAvailable(SelectedWeaponType weapon) { return GameFeatures::GetInstance().IsWeaponAvailable(weapon); }

}  // namespace auto_player

void AutoPlayer::Describe(Fields<AutoPlayer>& f) { f.Base<Component>(); }

void AutoPlayer::TakeOver(Skill skill, bool withFingers) {
    constexpr Habits kCareless{.reactionTime = 0.8f,
                               .handSpeed = 0.9f,
                               .tremor = 0.014f,
                               .blockChance = 0.25f,
                               .heavyWeaponPause = 9,
                               .duelTimingError = 0.22f,
                               .mindsHeat = false,
                               .soldiersFirst = false};
    constexpr Habits kSkilled{.reactionTime = 0.3f,
                              .handSpeed = 2.2f,
                              .tremor = 0.004f,
                              .blockChance = 0.9f,
                              .heavyWeaponPause = 0.8f,
                              .duelTimingError = 0.07f,
                              .mindsHeat = true,
                              .soldiersFirst = true};
    HandBack();
    SceneObject& holder = SceneObject::Create("[AutoPlayer]");
    holder.KeepAcrossScenes();
    s_instance = &holder.Add<AutoPlayer>();
    s_instance->m_habits = skill == Skill::skilled ? kSkilled : kCareless;
    s_instance->m_withFingers = withFingers;
    s_instance->m_pointer = Screen::Size() / 2.f;
}

void AutoPlayer::HandBack() {
    if (s_instance) s_instance->Object().DestroyNow();
}

std::string AutoPlayer::Report() {
    const Game& game = *Game::s_Instance;
    const ScoreDataResults& results = ScoreData::GetResults();
    const GameDataChallenge& challenge = *GameData::GetInstance().GetSelectedChallenge();
    const std::string merit = challenge.IsPatrol()
                                  ? fmt::format("rank {} (stood {:.0f}%)", static_cast<int>(results.m_patrolRank) + 1,
                                                results.m_patrolTimeBonusPercentage)
                                  : fmt::format("stars {}", results.m_stars);
    std::string name = challenge.GetID();
    if (const PatrolManager* patrol = PatrolManager::GetInstance()) {
        name += fmt::format(" {}", patrol->Seed());
        for (const GameSpline* layout : patrol->GetGameSplines()) name += " " + layout->Object().Name();
    }
    return fmt::format(
        "{} {}: {}, time {:.0f} s, score {} (points {}, best x{}), {}, health {:.0f}%, kills {}, misses {}",
        challenge.GetLevel().GetID(), name, EnumName(game.GetLevelManager()->GetLevelOutcome()), results.m_timeElapsed,
        results.m_totalScore, results.m_baseScore, ScoreData::GetInstance().GetHighestReachedMultiplier(), merit,
        game.GetPlayer()->GetHealthBarFillValue() * 100, results.m_numKills, results.m_numMisses);
}

void AutoPlayer::OnFirstFrame() { StartRoutine(Play()); }

void AutoPlayer::OnFrame(float) {
    if (auto_player::FightingKnight()) LookAround();
}

void AutoPlayer::LookAround() {
    using namespace auto_player;
    const Player& knight = *FightingKnight();
    const bool heldUp =
        Now() - m_lastSawEnemy > kBoredom && knight.GetMovement().GetSpeed() == EPlayerMovementSpeed::Pause;
    for (const AttackableObject* unit : AttackableObjectManager::GetAllObjects()) {
        const bool scenery = unit->Faction == FactionType::DestructibleObject && !unit->IsLookedAt();
        if (unit->IsFriendly() || (scenery && (!heldUp || unit->UnitID.empty()))) continue;
        const std::optional<Vec2> pixels = OnScreen(*unit);
        if (!pixels || glm::distance(unit->GetPosition(), knight.GetPosition()) > kSightRange) continue;
        if (!scenery) m_lastSawEnemy = Now();
        Sighting& sighting = m_sightings.try_emplace(unit, Sighting{.since = Now()}).first->second;
        if (std::floor(sighting.last / kGlance) != std::floor(Now() / kGlance))
            sighting.inTheOpen = IsInTheOpen(*unit, *pixels);
        sighting.last = Now();
    }
    std::erase_if(m_sightings, [](const auto& entry) { return entry.second.last != Now(); });
}

// The nearest to the pointer, and rather one that is not behind something.
AttackableObject* AutoPlayer::ChooseTarget() const {
    using namespace auto_player;
    AttackableObject* best = nullptr;
    float leastEffort = std::numeric_limits<float>::max();
    for (AttackableObject* unit : AttackableObjectManager::GetAllObjects()) {
        const auto seen = m_sightings.find(unit);
        if (seen == m_sightings.end() || Now() - seen->second.since < m_habits.reactionTime) continue;
        const float way = unit == m_target ? 0 : glm::distance(OnScreen(*unit).value_or(Vec2()), m_pointer);
        const bool canWait = m_habits.soldiersFirst && !unit->IsSmallInfantry() && !unit->IsProjectile();
        const float effort = way + Screen::Width() * ((seen->second.inTheOpen ? 0 : 1) + (canWait ? 0.5f : 0));
        if (effort < leastEffort) best = unit, leastEffort = effort;
    }
    return best;
}

const HUDThreatIndicator* AutoPlayer::ChooseRing(const Player& knight) {
    using namespace auto_player;
    const bool taught = Time::Scale() == 0;
    for (const HUDThreatIndicator* ring : HUDThreatIndicator::ActiveInstances()) {
        if (!ring || !ring->IsRunningOrHolding() || !ring->IsStillBlockable() || !OnScreen(ring->GetScreenPos()))
            continue;
        const auto [threat, isNew] = m_threats.try_emplace(ring->GetAttackableObjectUID());
        if (isNew && (ring->IsMelee() || SharedRandom::Value() < m_habits.blockChance))
            threat->second = Now() + m_habits.reactionTime;
        const bool canAnswer = ring->IsMelee() || !knight.GetShield()->IsOnCooldown();
        if (!taught && !(canAnswer && threat->second && Now() >= *threat->second)) continue;
        threat->second = Now() + m_habits.reactionTime;  // for another try, should this tap be refused
        return ring;
    }
    return nullptr;
}

bool AutoPlayer::IsWorthAShell(const AttackableObject& target) const {
    using namespace auto_player;
    if (!target.IsSmallInfantry()) return !target.IsProjectile();
    return std::ranges::count_if(AttackableObjectManager::GetAllObjects(), [&](const AttackableObject* unit) {
               return m_sightings.contains(unit) &&
                      glm::distance(unit->GetPosition(), target.GetPosition()) < kShellRadius;
           }) >= kCrowd;
}

void AutoPlayer::MoveTowards(Vec2 point) {
    m_pointer = Math::MoveTowards(m_pointer, point, m_habits.handSpeed * Screen::Height() * Time::UnscaledDelta());
    FeedPointer();
}

float AutoPlayer::Aim(const AttackableObject& target) {
    using namespace auto_player;
    const Vec2 point = OnScreen(target).value_or(m_pointer);
    MoveTowards(point + Vec2(std::sin(Now() * 5), std::sin(Now() * 3.7f)) * (m_habits.tremor * Screen::Height()));
    return glm::distance(m_pointer, point) / Screen::Height();
}

void AutoPlayer::Press(MouseButton button, bool aiming) {
    if (!m_withFingers) return MouseHand::Set(button, true);
    m_fingersDown = button == MouseButton::Right ? 2 : 1;
    m_fingersAim = aiming;
    FeedPointer();
}

void AutoPlayer::FeedPointer() const {
    constexpr float kFingerGap = 60;  // pixels
    if (!m_withFingers) return MouseHand::Move(m_pointer);
    const Vec2 lift = m_fingersAim ? Player::WeaponController().GetAimPosition({}, 1) : Vec2();
    for (int finger = 0; finger < m_fingersDown; ++finger)
        InputFeed::SetFinger(finger, m_pointer - lift + Vec2((finger - (m_fingersDown - 1) / 2.f) * kFingerGap, 0));
}

void AutoPlayer::LetGo() {
    while (m_fingersDown > 0) InputFeed::LiftFinger(--m_fingersDown);
    if (m_withFingers) return;
    for (MouseButton button : {MouseButton::Left, MouseButton::Right})
        if (Input::IsHeld(button)) MouseHand::Set(button, false);
}

void AutoPlayer::UseGun(const Player& knight, const AttackableObject& target) {
    using namespace auto_player;
    const float ammo = knight.GetGun() ? knight.GetGun()->GetAmmoPercentage() : 0;
    m_gunCools = m_habits.mindsHeat && ammo < (m_gunCools ? kCoolAgain : kTooHot);
    const bool onTarget = Aim(target) < kOnTarget;
    // A press that met a cutscene or a ring fires late, and that of a finger never.
    const bool pressWasLost = Input::IsHeld(MouseButton::Left) && !Input::WentDown(MouseButton::Left) &&
                              Player::WeaponController().State() == WeaponControlState::Idle;
    if (m_gunCools || pressWasLost) return LetGo();
    // One that follows a short tap at once would be a double tap.
    if (onTarget && Player::InputController().CurrentTouchState() == TouchState::Idle) Press(MouseButton::Left);
}

Routine AutoPlayer::Play() {
    using namespace auto_player;
    for (bool wasFighting = false;;) {
        co_await Wait::NextFrame();
        Player* knight = FightingKnight();
        if (std::exchange(wasFighting, knight != nullptr) && !knight) LetGo();
        if (!knight) continue;

        m_target = knight->IsShootingAllowed() ? ChooseTarget() : nullptr;
        const bool rested = m_target && Now() >= m_heavyWeaponsRestUntil;
        const PlayerCooldown* cannon = knight->GetPrimaryWeaponCooldown();
        const PlayerCooldown* shoulder = knight->GetSpecialWeaponCooldown();
        if (knight->IsInMeleeMode()) {
            co_await Duel(knight->GetMeleePlayer());
        } else if (TutorialScreenManager::GetInstance().IsATutorialActive()) {
            co_await FollowLesson();
        } else if (const HUDThreatIndicator* ring = ChooseRing(*knight)) {
            co_await Click(Vec2(ring->GetScreenPos()));
        } else if (Time::Scale() == 0) {
            co_await FollowLesson();
        } else if (!m_target) {
            LetGo();
        } else if (rested && shoulder && shoulder->IsFull() && IsAvailable(SelectedWeaponType::CarapaceWeapon) &&
                   (std::ssize(m_sightings) >= kCrowd || !m_target->IsSmallInfantry())) {
            co_await LockOn(m_target);
        } else if (rested && cannon && cannon->GetNumCharges() > 0 && IsAvailable(SelectedWeaponType::PrimaryCannon) &&
                   IsWorthAShell(*m_target)) {
            LetGo();  // as most people do, though the right button would also aim beside the left one
            co_await Wait::Frames(2);
            co_await Hold(true, m_target, kAimTime);
        } else {
            UseGun(*knight, *m_target);
        }
    }
}

Routine AutoPlayer::Click(Vec2 at) {
    LetGo();
    do {
        MoveTowards(at);
        co_await Wait::NextFrame();
    } while (m_pointer != at);
    Press(MouseButton::Left, false);
    if (m_withFingers)
        LetGo();
    else
        MouseHand::Set(MouseButton::Left, false);
    co_await Wait::Frames(2);
}

// Follows the target, if there is one, and lets go once it has been on it.
Routine AutoPlayer::Hold(bool secondButton, Ref<AttackableObject> target, float seconds) {
    using namespace auto_player;
    const MouseButton button = secondButton ? MouseButton::Right : MouseButton::Left;
    Press(button);
    const float pressedAt = Now();
    for (float off = 0; Now() < pressedAt + seconds * (off > kOnTarget ? 3 : 1);) {
        off = target && !target->IsDead() ? Aim(*target) : 0;
        co_await Wait::NextFrame();
    }
    LetGo();
    m_heavyWeaponsRestUntil = Now() + m_habits.heavyWeaponPause;
    co_await Wait::Frames(2);
}

Routine AutoPlayer::LockOn(Ref<AttackableObject> target) {
    using namespace auto_player;
    co_await Click(target ? OnScreen(*target).value_or(m_pointer) : m_pointer);
    co_await Hold(false, target, kAimTime);
}

// One exchange.
Routine AutoPlayer::Duel(Ref<MeleePlayer> duel) {
    using namespace auto_player;
    LetGo();
    const float early = SharedRandom::Range(-1.f, 1.f) * m_habits.duelTimingError + Time::Delta();
    float stoodSince = Now(), lastOffset = 0;
    while (duel && duel->GetOpponent() && FightingKnight()) {
        const bool active = duel->GetActionState() == MeleePlayer::EMeleeActionState::Active;
        const float offset = duel->GetActionTimeOffset();
        // In a first duel the bar creeps to a halt.
        const bool barWaits = std::abs(std::exchange(lastOffset, offset) - offset) < 1e-4f && active;
        if (Time::Scale() > 0 && !duel->MeleeTutorialPause && !barWaits) stoodSince = Now();
        const bool due = active && offset <= early;
        if (due || Now() - stoodSince > kLessonPace) {
            co_await Click(m_pointer);
            co_return;
        }
        co_await Wait::NextFrame();
    }
}

// It cannot read: a weapon's lesson it knows by sight, and at any other it tries one thing after another.
Routine AutoPlayer::FollowLesson() {
    using namespace auto_player;
    LetGo();
    co_await Wait::UnscaledSeconds(kLessonPace);
    const TutorialScreenManager& lessons = TutorialScreenManager::GetInstance();
    if (!FightingKnight() || (!lessons.IsATutorialActive() && Time::Scale() > 0)) co_return;
    const int attempt = lessons.TutorialDefaultWeaponScrnActive()    ? 0
                        : lessons.TutorialCannonWeaponScrnActive()   ? 1
                        : lessons.TutorialCarapaceWeaponScrnActive() ? 2
                                                                     : m_lessonTries++ % 3;
    m_pointer = OnScreen(Vec3(lessons.GetTargetHolePos(), 1)).value_or(Screen::Size() / 2.f);
    FeedPointer();
    if (attempt == 2) co_await Click(m_pointer);
    co_await Hold(attempt == 1, nullptr, attempt == 0 ? 2 * kLessonPace : kLessonPace);
    if (attempt == 1) co_await Wait::UnscaledSeconds(kLessonPace);  // the lesson closes only two seconds after an aim
}
