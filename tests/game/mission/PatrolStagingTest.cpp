#include <fmt/core.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <map>
#include <set>

#include "engine/data/Values.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "game/combat/AttackableObjectManager.h"
#include "game/enemies/infantry/AttackableOldDropPod.h"
#include "game/enemies/infantry/AttackableSmallHumanoid.h"
#include "game/enemies/large/AttackableLargeEnemy.h"
#include "game/foundation/runtime/LayerHelper.h"
#include "game/mission/host/Game.h"
#include "game/mission/patrol/PatrolSpawner.h"
#include "game/player/Player.h"
#include "game/shell/Global.h"
#include "tests/support/MissionWorld.h"

// Patrols as the eye meets them, with a knight that holds its fire. After a change to a section or a wave, try many:
//
//     KNIGHT_STAGING_PATROLS=40 build/game_tests --gtest_filter='PatrolStaging.*'
namespace patrol_staging_test {
namespace {

constexpr float kFrameTime = 1 / 15.f;  // seconds, as are the next three
constexpr float kLongestPatrol = 600;
constexpr float kLifeInTheYard = 20;
constexpr float kLifeOfAGiant = 7;  // it would force a duel
constexpr float kPlainSight = 130;  // metres from the camera
constexpr float kStomp = 12;        // metres
constexpr float kHull = 7;          // metres between the middles of knight and vehicle

LayerMask Scenery() { return LayerMask::Of(LayerHelper::GetSceneryLayer()) | LayerHelper::StaticEnvLayerMask(); }

bool IsInSight(Vec3 point) {
    const Vec3 eye = Global::GetMainCamera()->Object().Position(),
               pixel = Global::GetMainCamera()->WorldToScreen(point);
    if (pixel.z < 0 || pixel.x < 0 || pixel.y < 0 || pixel.x > Screen::Size().x || pixel.y > Screen::Size().y)
        return false;
    return glm::distance(eye, point) < kPlainSight && !Physics::RaycastBetween(eye, point, Scenery());
}

bool IsUnderfoot(Vec3 point) { return glm::distance(point, Game::GetWalker()->GetPosition()) < kStomp; }

class Eye {
public:
    void Look() {
        std::map<const AttackableObject*, Sighting> before = std::exchange(m_seen, {});
        for (const AttackableObject* unit : AttackableObjectManager::GetAllObjects()) {
            if (!unit->m_Spawner) continue;
            const auto last = before.extract(unit);
            LookAt(*unit, last && last.mapped().age <= unit->GetTimeAlive() ? &last.mapped() : nullptr);
        }
        for (const auto& [unit, last] : before)
            if (last.isLeaving && !IsUnderfoot(last.place) && IsInSight(last.place)) Note("vanishes in sight", last);
    }

    std::map<std::string, std::string> findings;  // what, and where it was first seen

private:
    struct Sighting {
        const Spawner* spawner;
        Vec3 place;
        float age;
        bool isLeaving;
    };

    void LookAt(const AttackableObject& unit, const Sighting* last) {
        const Spawner& spawner = *unit.m_Spawner;
        if (unit.As<AttackableOldDropPod>()) return;
        const bool inYard = unit.UnitID.ends_with("Yard") || unit.UnitID.ends_with("Champion");
        const Vec3 place = unit.GetPosition() + Math::kUp * (unit.ApproxHeight / 2);
        const Sighting& now =
            m_seen[&unit] = {&spawner, place, unit.GetTimeAlive(), !inYard || spawner.Object().Name() == "Circuit"};
        if (!last) {
            if (spawner.Object().Name() != "Troops" && IsInSight(place)) Note("appears in sight", now);
        } else if (const auto* soldier = unit.As<AttackableSmallHumanoid>()) {
            if (inYard && soldier->GetMovementState() == AttackableSmallHumanoid::EMovementState::Holding &&
                now.age > kLifeInTheYard / 2 && !IsInSight(place))
                Note("holds out of sight", now);
            if (Physics::RaycastBetween(last->place, place, LayerHelper::StaticEnvLayerMask()))
                Note("walks through a wall", now);
        } else {
            if (glm::distance(place, Game::GetWalker()->GetCentre()) < kHull) Note("runs into the knight", now);
            const Vec3 low = Math::kUp * (0.5f - unit.ApproxHeight / 2), aside = unit.Object().Right() * 2.f;
            for (float side : {-1.f, 0.f, 1.f})
                if (const auto hit = Physics::RaycastBetween(last->place + low + aside * side,
                                                             place + low + aside * side, Scenery()))
                    Note("drives through " + hit->collider->Object().Parent()->Name(), now);
        }
    }

    void Note(const std::string& what, const Sighting& sighting) {
        const std::string who = sighting.spawner->Object().Path();
        const SceneObject* stage = &sighting.spawner->Object();
        while (stage->Name() != "Stage") stage = stage->Parent();
        findings.try_emplace(fmt::format("{} {}", who.substr(who.find("Section/") + 8), what),
                             FormatValue(glm::round(sighting.place - stage->Position())));
    }

    std::map<const AttackableObject*, Sighting> m_seen;
};

void FellTheOld() {
    std::vector<AttackableObject*> old;
    for (AttackableObject* unit : AttackableObjectManager::GetAllObjects())
        if (unit->m_Spawner &&
            unit->GetTimeAlive() > (unit->As<AttackableLargeEnemy>() ? kLifeOfAGiant : kLifeInTheYard))
            old.push_back(unit);
    for (AttackableObject* unit : old) unit->DespawnNow();
}

TEST(PatrolStaging, NobodyComesOrGoesInPlainSightHidesOrDrivesThroughThings) {
    const char* setting = std::getenv("KNIGHT_STAGING_PATROLS");
    MissionWorld mission;
    std::map<std::string, std::string> findings;
    for (int seed = 1; seed <= (setting ? std::atoi(setting) : 3); ++seed) {
        mission.Do(fmt::format("patrol {} RS HB02", seed));
        Eye eye;
        for (float played = 0; mission.Host().IsInActiveState(); played += kFrameTime) {
            ASSERT_LT(played, kLongestPatrol) << "patrol " << seed;
            mission.Knight().AddHP(mission.Knight().GetInitialHP());
            mission.GetEngine().Step(kFrameTime);
            eye.Look();
            FellTheOld();
        }
        findings.merge(eye.findings);
    }
    for (const auto& [what, where] : findings) ADD_FAILURE() << what << ", at " << where << " of its stage";
}

}  // namespace
}  // namespace patrol_staging_test
