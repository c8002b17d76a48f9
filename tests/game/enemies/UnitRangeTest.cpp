#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "engine/assets/Assets.h"
#include "engine/render/Material.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Shader.h"
#include "engine/scene/Scenes.h"
#include "engine/session/Session.h"
#include "game/enemies/NPCWeapon.h"
#include "game/enemies/large/Wreckage.h"
#include "game/mission/scripting/Spawner.h"
#include "game/player/Player.h"
#include "game/sample/UnitRange.h"
#include "tests/support/MissionWorld.h"

// The real game, with knight and HUD, and every kind of unit through a whole life.
TEST(UnitRange, EveryUnitMovesFiresIsShotDownAndGoesBackToItsPool) {
    MissionWorld mission;
    mission.Do("rate 30 \n scene UnitRange \n deploy \n wait 0.5");
    UnitRange& range = *UnitRange::GetInstance();

    constexpr std::string_view kFolder = "Templates/Spawnables/";
    for (const std::string& path : Assets::ListFiles(".template")) {
        if (!path.starts_with(kFolder)) continue;
        const std::string kind = path.substr(kFolder.size());
        SCOPED_TRACE(kind);
        ASSERT_TRUE(range.Show(kind)) << "it has no lane";
        ASSERT_TRUE(mission.PlayUntil([&] { return range.GetStar(); }));
        AttackableObject& unit = *range.GetStar();
        ASSERT_EQ(unit.DisplayName, "STR_UNIT_" + kind);

        const std::vector<NPCWeapon*> weapons = unit.Object().GetAllBelow<NPCWeapon>();
        const Vec3 start = unit.GetPosition();
        int shots = 0;
        std::vector<Subscription> listening;
        for (NPCWeapon* weapon : weapons) listening.push_back(weapon->OnShoot.Listen([&] { ++shots; }));
        const auto hasPerformed = [&] {
            return weapons.empty() || (shots > 0 && glm::distance(unit.GetPosition(), start) > 5);
        };
        EXPECT_TRUE(mission.PlayUntil(hasPerformed, 14)) << shots << " shots";

        mission.Do("key L");
        EXPECT_TRUE(mission.PlayUntil([&] { return unit.IsDead(); }));
        EXPECT_TRUE(mission.PlayUntil([&] { return !unit.IsRunning(); }, 15));
    }
}

TEST(UnitRange, EachOpponentOfAMatchIsDressedFiresThreeWeaponsDrawsItsBladeJoustsAndFliesApartInItsLivery) {
    MissionWorld mission;
    mission.Do("rate 30 \n scene UnitRange \n deploy \n wait 0.5");
    UnitRange& range = *UnitRange::GetInstance();

    for (const char* kind : {"NPC_Knight", "NPC_VezidIverod", "NPC_OstrevanKnight", "NPC_VardrethKnight"}) {
        SCOPED_TRACE(kind);
        mission.MoveKnight({});
        ASSERT_TRUE(range.Show(kind));
        ASSERT_TRUE(mission.PlayUntil([&] { return range.GetStar(); }));
        AttackableObject& unit = *range.GetStar();
        const SceneObject& blade = *unit.Object().FindDescendant("Drawn");
        EXPECT_FALSE(blade.IsActive());

        std::set<const NPCWeapon*> fired;
        std::vector<Subscription> listening;
        for (NPCWeapon* weapon : unit.Object().GetAllBelow<NPCWeapon>())
            listening.push_back(weapon->OnShoot.Listen([&fired, weapon] { fired.insert(weapon); }));
        EXPECT_TRUE(mission.PlayUntil([&] { return fired.size() == 3; })) << fired.size();

        mission.Do("key J \n wait duel");
        EXPECT_TRUE(blade.IsActive());
        mission.Do("wait no duel \n key L");
        ASSERT_TRUE(mission.PlayUntil([&] { return unit.IsDead(); }));
        const auto& torso = *unit.Object().FindDescendant("Torso")->Get<MeshRenderer>();
        const auto mesh = torso.GetMesh();
        const auto livery = torso.SharedMaterial()->MainTexture();
        ASSERT_TRUE(mission.PlayUntil([&] { return !unit.IsRunning(); }, 8));
        const auto pieces = Scenes::Find<Wreckage>()->Object().GetAllBelow<MeshRenderer>();
        const auto piece = std::ranges::find(pieces, mesh, &MeshRenderer::GetMesh);
        ASSERT_NE(piece, pieces.end());
        EXPECT_EQ((*piece)->SharedMaterial()->MainTexture(), livery);
        EXPECT_TRUE((*piece)->SharedMaterial()->GetShader()->Name().ends_with("_Dissolve")) << "or it would not fade";
    }
}
