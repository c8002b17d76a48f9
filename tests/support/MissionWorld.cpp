/*
 * Writes a scene file for each mission, starts it by a session line, and then drives it frame by
 * frame. Start and Deploy go through Do, which turns a failed line into an exception. Most other
 * methods reach into the running Game or its units, so they need a mission that has begun.
 */
#include "tests/support/MissionWorld.h"

#include <fmt/format.h>

#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/session/Session.h"
#include "game/combat/AttackableObjectManager.h"
#include "game/mission/host/Game.h"
#include "game/mission/scripting/Spawner.h"
#include "game/player/Player.h"
#include "game/shell/Global.h"

void MissionWorld::Start(const Setup& setup) {
    // The count gives each mission its own scene name, TestMission1 and then TestMission2, so a
    // second Start does not write over the file of the first.
    const std::string scene = fmt::format("TestMission{}", ++m_missionsStarted);
    // The path used when the test gives none: it leads 400 units along z, but the first point sets
    // the speed to Pause, so the knight stays at the origin.
    const char* standing = R"(<point at="0 0 0">
        <LevelAction_Camera BlendTime="0"/><LevelAction_PlayerSpeed to="Pause"/></point><point at="0 0 400"/>)";
    AddFile(fmt::format("scenes/{}.scene", scene),
            fmt::format(R"(<scene><template src="mission/Field"/><object name="Gameplay">
                <GameplayRoot StartGameSpline="Main"/><object name="Main"><GameSpline>{}</GameSpline></object>{}</object></scene>)",
                        setup.points.empty() ? standing : setup.points, setup.objects));
    Do(fmt::format("mission {} {} {}", setup.level, setup.challenge, scene));
}

void MissionWorld::Deploy() {
    // After a restart the old game may still be there, paused. The Ref turns empty once that game
    // is gone, and only then is "deploy" run, so that it does not meet the old mission.
    if (const Ref<Game> ending = Game::GetInstance(); ending && ending->IsPaused()) PlayUntil([&] { return !ending; });
    Do("deploy");
}

void MissionWorld::Do(std::string_view lines) {
    if (const std::string failure = Session().Run(lines); !failure.empty()) throw std::runtime_error(failure);
}

Game& MissionWorld::Host() const { return *Game::s_Instance; }
LevelManager& MissionWorld::Level() const { return *Host().GetLevelManager(); }
Player& MissionWorld::Knight() const { return *Host().m_Player; }

std::vector<AttackableObject*> MissionWorld::Units(std::string_view unitID) const {
    return AttackableObjectManager::GetActiveObjectsWithID(unitID);
}

void MissionWorld::Spawn(std::string_view spawner) {
    SpawnerBase& source = Get<SpawnerBase>(spawner);
    source.BeginSpawning();
    // ProcessSpawning is itself the condition, so the waiting also drives the spawner until it
    // reports its end.
    if (!PlayUntil([&] { return source.ProcessSpawning(); }, 60)) throw std::runtime_error("the spawner does not end");
}

AttackableObject& MissionWorld::Spawn(std::string_view unitName, Vec3 position) {
    SceneObject& place = SceneObject::Create("Spawner");
    // The difference in height is removed so that the unit stands upright. From (0, 5, 40) to a
    // knight at the origin, (0, -5, -40) becomes (0, 0, -40). The position must not be straight
    // above or below the knight, which would leave no direction.
    place.SetPlace(position, Math::LookRotation(Math::ProjectOnPlane(Knight().GetPosition() - position, Math::kUp)));
    Spawner& spawner = place.Add<Spawner>();
    spawner.m_ObjectNameToSpawn = spawner.m_sUnitID = unitName;
    spawner.BeginSpawning();
    // One direct call and no frame played, so the unit must exist as soon as it returns.
    spawner.ProcessSpawning();
    if (Units(unitName).empty()) throw std::runtime_error(fmt::format("no such unit: {}", unitName));
    return *Units(unitName).back();
}

void MissionWorld::Kill(std::string_view unitID) {
    AttackableObjectManager::KillAllAttackableObjectsWithID(unitID, AttackSource::Player);
}

void MissionWorld::MoveKnight(Vec3 position) {
    Knight().Object().SetPosition(position);
    Step();
}

Vec2 MissionWorld::OnScreen(const AttackableObject& unit) {
    return Vec2(Global::GetMainCamera()->WorldToScreen(unit.GetCentre()));
}

void MissionWorld::HoldFire(const AttackableObject& target, float seconds) {
    // Turns empty if the target is destroyed, which ends the loop early instead of aiming at an
    // object that is gone.
    const Ref<const AttackableObject> unit = &target;
    for (int frames = GetEngine().FramesIn(seconds); frames > 0 && unit; --frames) {
        // Aimed anew in each frame, because the unit and the camera may both have moved.
        InputFeed::MoveMouse(OnScreen(*unit));
        InputFeed::Set(MouseButton::Left, true);
        Step();
    }
    // Released even when the target died early. The extra frame lets the game notice it, so even 0
    // seconds plays one frame.
    InputFeed::Set(MouseButton::Left, false);
    Step();
}
