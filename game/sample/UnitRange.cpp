#include "game/sample/UnitRange.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/data/Fields.h"
#include "engine/input/Input.h"
#include "engine/scene/Scenes.h"
#include "engine/text/TextLabel.h"
#include "game/combat/AttackInfo.h"
#include "game/combat/AttackableObjectManager.h"
#include "game/combat/effects/Effects.h"
#include "game/enemies/large/NPCKnight.h"
#include "game/mission/host/Game.h"
#include "game/mission/scripting/SpawnerBase.h"
#include "game/player/Player.h"
#include "game/presentation/cameras/CameraFixedPoint.h"
#include "game/presentation/cameras/CameraManager.h"
#include "game/sample/RivalOutfit.h"
#include "game/shell/boot/LoadingScreenContent.h"

namespace unit_range {

constexpr float kBetweenBlows = 0.5f;  // seconds
constexpr float kBlow = 0.26f;         // share of a unit's hit points
constexpr float kForTheWreck = 5;      // seconds until the next lane
constexpr Vec3 kTowardsCamera{0.6f, 0.33f, -0.73f};
constexpr float kNearest = 12;             // metres
constexpr float kDistancePerMetre = 2.6f;  // of the unit's size
constexpr float kFollowRate = 8;           // share of the way per second

std::vector<AttackableRef> SpawnedUnits() {
    std::vector<AttackableRef> units;
    for (const AttackableObject* unit : AttackableObjectManager::GetAllObjects())
        if (unit->m_Spawner) units.push_back(unit->GetRef());
    return units;
}

}  // namespace unit_range

void UnitRange::Describe(Fields<UnitRange>& f) {
    f.Base<Component>();
    FIELD(m_closeUp);
    FIELD(m_caption);
    FIELD(m_sparks);
    FIELD(m_secondsOnShow);
}

AttackableObject* UnitRange::GetStar() const { return m_star && m_star->m_Spawner ? m_star.Get() : nullptr; }

bool UnitRange::Show(std::string_view lane) {
    const SceneObject* found = Object().FindChild(lane);
    if (found) ShowLane(found->SiblingIndex());
    return found != nullptr;
}

void UnitRange::ShowLane(int index) {
    const int count = Object().ChildCount();
    if (count == 0) return;
    for (const AttackableRef& handle : unit_range::SpawnedUnits())
        if (AttackableObject* unit = UnitOf(handle)) unit->DespawnNow();

    m_lane = (index + count) % count;
    m_star = nullptr;
    SceneObject& lane = Object().Child(m_lane);
    if (m_props) m_props->DestroyNow();
    if (const SceneObject* props = lane.FindChild("Props")) {
        m_props = &props->Copy({.parent = &lane});
        m_props->SetActive(true);
    }
    m_spawner = lane.Get<SpawnerBase>();
    if (m_spawner) m_spawner->BeginSpawning();
    Enter(State::Showing);
    ShowCaption();
}

void UnitRange::Enter(State state) {
    m_state = state;
    m_timer = 0;
}

void UnitRange::OnFrame(float dt) {
    using namespace unit_range;
    Game* game = Game::GetInstance();
    if (!game || !game->GetPlayer()) return;
    if (game->GetState() == Game::EState::PreMission && game->m_eExitUIType == EExitUIType::None)
        if (auto* briefing = Scenes::Find<LoadingScreenContent>()) briefing->ContinueButtonPressed();
    if (!game->IsInActiveState() || !game->HasFadedIn() || game->IsInMeleeMode()) return;

    game->GetPlayer()->AddHP(game->GetPlayer()->GetInitialHP());
    m_timer += dt;
    Spawn();
    switch (m_state) {
    case State::Starting: return ShowLane(0);
    case State::Showing:
        if (m_timer > m_secondsOnShow || (!m_spawner && SpawnedUnits().empty())) Enter(State::Shooting);
        break;
    case State::Shooting:
        if (m_timer < kBetweenBlows) break;
        for (const AttackableRef& handle : SpawnedUnits())
            if (AttackableObject* unit = UnitOf(handle)) Strike(*unit);
        Enter(SpawnedUnits().empty() ? State::Clearing : State::Shooting);
        break;
    case State::Clearing:
        if (m_timer > kForTheWreck) ShowLane(m_lane + 1);
        break;
    }
    ReadKeys();
    FollowStar(dt);
}

void UnitRange::Spawn() {
    if (m_spawner && m_spawner->ProcessSpawning()) m_spawner = nullptr;
    if (m_star) return;
    const std::vector<AttackableRef> units = unit_range::SpawnedUnits();
    if (units.empty()) return;
    m_star = UnitOf(units.front());
    const RivalOutfit* outfit = Object().Child(m_lane).Get<RivalOutfit>();
    if (NPCKnight* knight = m_star->As<NPCKnight>(); knight && outfit) outfit->PutOn(*knight);
    m_focus = m_star->GetCentre();
    m_distance =
        unit_range::kNearest + unit_range::kDistancePerMetre * std::max(m_star->ApproxHeight, m_star->ApproxRadius);
}

void UnitRange::Strike(AttackableObject& unit) const {
    const Vec3 gun = Game::GetWalker()->GetCentre();
    const Vec3 towardsGun = Math::Normalized(gun - unit.GetCentre());
    AttackInfo attack(m_withShells ? AttackType::BattleCannon : AttackType::Brennet, AttackSource::Environment,
                      unit.GetInitialHP() * unit_range::kBlow);
    attack.OriginPos = attack.SourcePos = gun;
    attack.HitPos = unit.GetCentre() + towardsGun * unit.ApproxRadius;
    Effects::Spawn(m_sparks, attack.HitPos, Math::LookRotation(towardsGun));
    unit.OnAttacked_Internal(attack, /*bAllowHitFlash=*/true, /*ResistancesAlreadyApplied=*/true,
                             /*ignoreArmorBuff=*/true);
}

void UnitRange::Challenge(bool toJoust) const {
    auto* giant = GetStar() ? GetStar()->As<AttackableLargeEnemy>() : nullptr;
    if (giant && !giant->IsDead() && giant->GetMeleeEnemy())
        Game::GetWalker()->BeginMelee(*giant, *giant->GetMeleeEnemy(), /*bEnemyForcesMelee=*/false, toJoust);
}

void UnitRange::ReadKeys() {
    if (Input::WentDown(Key::N)) ShowLane(m_lane + 1);
    if (Input::WentDown(Key::B)) ShowLane(m_lane - 1);
    if (Input::WentDown(Key::K) || Input::WentDown(Key::L)) {
        m_withShells = Input::WentDown(Key::L);
        Enter(State::Shooting);
    }
    if (Input::WentDown(Key::M) || Input::WentDown(Key::J)) Challenge(Input::WentDown(Key::J));
    if (!Input::WentDown(Key::C) || !m_closeUp) return;
    m_isClose = !m_isClose;
    CameraManager& cameras = *Game::GetInstance()->GetCameraManager();
    cameras.FindCamera("FixedCamera")->As<CameraFixedPoint>()->SetData(*m_closeUp, 0);
    cameras.SwitchGameCamera(m_isClose ? "FixedCamera" : "DefaultCamera", 0);
}

void UnitRange::FollowStar(float dt) {
    using namespace unit_range;
    if (!m_closeUp) return;
    if (const AttackableObject* star = GetStar()) m_focus = Math::Lerp(m_focus, star->GetCentre(), dt * kFollowRate);
    m_closeUp->Object().SetPlace(m_focus + kTowardsCamera * m_distance, Math::LookRotation(-kTowardsCamera));
}

void UnitRange::ShowCaption() const {
    if (!m_caption) return;
    m_caption->SetText(
        fmt::format("<size=40>{}</size>  {} of {}\nN next    B back    K gun it down    L shell it\n"
                    "M duel    J joust    C close-up",
                    Object().Child(m_lane).Name(), m_lane + 1, Object().ChildCount()));
}
