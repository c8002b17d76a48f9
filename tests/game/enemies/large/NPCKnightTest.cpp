/*
 * Plays the knight enemy on a stage and checks how he behaves as a match opponent and as an enemy
 * of the story. One test runs a whole duel from a scene file through typed commands; the others
 * spawn a knight directly, give him orders or hits, play on and read the outcome. They share one
 * knight state, which is both registered as the opponent's wargear and handed to the match data,
 * so edits to it show up in the knight spawned afterwards. A match has to be begun, and the gear
 * changed, before that spawn.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/assets/Assets.h"
#include "engine/effects/ParticleEmitter.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "game/combat/ArmorDef.h"
#include "game/combat/shots/BulletDef.h"
#include "game/enemies/NPCWeapon.h"
#include "game/enemies/large/BehaviourHandlerNPCKnightWeaponBase.h"
#include "game/enemies/large/NPCKnight.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataMultiplayer.h"
#include "game/items/Inventory.h"
#include "game/items/InventoryItem.h"
#include "game/items/ItemStats.h"
#include "game/items/generation/ItemGenerator.h"
#include "game/items/knight/KnightState.h"
#include "game/items/look/WargearManager.h"
#include "game/mission/host/Game.h"
#include "game/mission/scripting/WaypointCommand.h"
#include "game/player/effects/GunBarrelHeatGlow.h"
#include "game/player/effects/ShellEjector.h"
#include "game/presentation/cameras/CameraManager.h"
#include "game/presentation/rendering/PerformanceManager.h"
#include "tests/support/DuelStage.h"
#include "tests/support/Match.h"
#include "tests/support/MissionWorld.h"

namespace npc_knight_test {

// The prologue's knight, which has a weapon in every slot.
std::shared_ptr<KnightState> ChooseRival() {
    // Registers the state with the opponent's wargear manager as well as returning it, so the gear
    // is in place even in a test that never begins a match.
    const auto rival = std::make_shared<KnightState>();
    GameData::GetInstance().GetInventory().LoadDefaultInventory("prologue", rival.get());
    WargearManagers::Get(KnightInstance::Opponent).SetKnightState(rival);
    return rival;
}

void BeginMatchAgainst(const std::shared_ptr<KnightState>& rival) {
    EnterMatch();
    GameData::GetInstance().GetMultiplayerData().SetCurrentOpponent(
        std::make_shared<MultiplayerOpponentData>(MultiplayerOpponentData{.KnightLevel = 1, .m_knightState = rival}));
}

// Bases are built before members, so the duel stage already stands when the rival is chosen. Each
// test gets a new fixture and with it a fresh rival.
class NPCKnightTest : public testing::Test, protected DuelStage {
protected:
    void BeginMatch() { BeginMatchAgainst(rival); }
    static bool HasHotBarrel(const AttackableLargeEnemy& knight) {
        // One enabled glow is enough, and a knight without glows counts as cold. The renderer is
        // used unchecked, so a glow has to sit on an object that has one.
        return std::ranges::any_of(knight.Object().GetAllBelow<GunBarrelHeatGlow>(), [](const auto* glow) {
            return glow->Object().template Get<Renderer>()->IsEnabled();
        });
    }

    std::shared_ptr<KnightState> rival = ChooseRival();
};

TEST(Match, TheHostsOpponentWalksUpFiringForcesAJoustAndIsGoneWhenItLoses) {
    MissionWorld mission;
    BeginMatchAgainst(ChooseRival());
    // The player pauses at the first point of the spline, which also spawns the rival. He then
    // fires his secondary weapon from 5 along his path, is told of the coming joust at 12 and
    // forces it at 24.
    mission.AddFile("scenes/Lists.scene", R"(<scene><template src="mission/Field"/><object name="Gameplay">
        <GameplayRoot StartGameSpline="Main"/>
        <object name="Main"><GameSpline>
          <point at="0 0 0"><LevelAction_PlayerSpeed to="Pause"/><LevelAction_Spawn m_Spawner="^Rival"/></point><point at="0 0 400"/>
        </GameSpline></object>
        <object name="Rival" position="0 0 75" rotation="0 180 0"><Spawner m_iSpawnerFlags="NPCKnight">
          <point at="0 0 0"/><point at="0 0 5" do="SecondaryWeapon 1"/><point at="0 0 12" do="MP_MeleeStartingSoon"/>
          <point at="0 0 24"><command do="Melee ForceInitiate" bCommandObjParam2="true"/></point><point at="0 0 200"/>
        </Spawner></object></object></scene>)");
    mission.Do("scene Lists \n deploy \n wait duel");
    NPCKnight& opponent = *mission.Host().GetNPCKnight();
    EXPECT_EQ(mission.Knight().GetMeleeOpponent(), &opponent);
    // Read as soon as the duel begins, so the lost hit points come from the shots fired on his way
    // up.
    EXPECT_LT(mission.Knight().GetHP(), mission.Knight().GetInitialHP());

    // With one hit point left, a single successful strike decides the duel.
    DuelStage::SetHitPoints(opponent, 1);
    mission.Do("wait duel moment 0.02 \n tap 640 300 \n wait no duel");
    EXPECT_TRUE(opponent.IsDead());
    EXPECT_TRUE(mission.PlayUntil([&] { return !opponent.IsRunning(); }, 5));

    // The fight is seen from behind him, and his victory from before him.
    mission.Do("wait 2");
    const SceneObject& winner = mission.Knight().Object();
    const Vec3 eye = CameraManager::GetInstance()->GetMainCamera()->Object().Position();
    // A positive dot product puts the eye on the side the winner faces; a camera still behind him
    // would give a negative one.
    EXPECT_GT(glm::dot(eye - winner.Position(), winner.Forward()), 0);
    mission.Do("expect log none warning");
}

TEST_F(NPCKnightTest, AKnightOfTheStoryDoesNotWearTheLastOpponentsGear) {
    // No match is begun here, though the fixture has registered a rival. The knight must keep the
    // two weapons of his own template and leave the opponent's wargear alone.
    const AttackableLargeEnemy& knight = Spawn("ZovovKnight");
    EXPECT_NE(WargearManagers::Get(KnightInstance::Opponent).GetKnightRoot(), &knight.Object());
    EXPECT_EQ(knight.Object().GetAllBelow<NPCWeapon>().size(), 2u);
}

TEST_F(NPCKnightTest, InAMatchEveryFamilyFiresItsOwnersThreeWeaponsInEachLife) {
    BeginMatch();
    // Enough hit points to live through fifteen volleys, three weapons for each of five knights.
    SetHitPoints(Walker(), 1e7f);
    using enum KnightModel::MeshType;
    // The first family comes twice in a row, so its template is spawned again right after its
    // first knight has been despawned.
    for (const auto family : {ZerazoduRadove, ZerazoduRadove, VezidIverod, OstrevanKnight, VardrethKnight}) {
        // The mesh is changed in the shared state before the spawn, so the gear and the template
        // path name the same family.
        rival->m_knightMesh = family;
        AttackableLargeEnemy& knight = Spawn(KnightModel::GetNPCTemplatePath(family));
        for (const char* order : {"PrimaryWeapon 1", "SecondaryWeapon 1", "TertiaryWeapon 1"}) {
            const float before = Walker().GetHP();
            Order(knight, order);
            EXPECT_TRUE(PlayUntil([&] { return Walker().GetHP() < before; }))
                << knight.Object().Name() << ": " << order;
            if (std::string_view(order).starts_with("Secondary")) {
                EXPECT_TRUE(HasHotBarrel(knight)) << knight.Object().Name();
            }
            // Lets the weapon finish before the next order, since the hit points read then must
            // not fall through leftover shots.
            Play(4);
        }
        EXPECT_EQ(knight.Object().Get<BehaviourHandlerNPCKnightCannon>()->Weapon, knight.m_PrimaryWeapon);
        EXPECT_TRUE(knight.m_MeleeIndicatorAttach->IsWithin(*knight.Object().FindDescendant("LeftHand")));
        knight.DespawnNow();
    }
}

TEST_F(NPCKnightTest, InAMatchItsGunsKeepTheirOwnBullets) {
    BeginMatch();
    const AttackableLargeEnemy& knight = Spawn("Player/NPC_Knight");
    Play(0.1f);
    int guns = 0;
    for (const NPCWeapon* weapon : knight.Object().GetAllBelow<NPCWeapon>()) {
        // Weapons without a bullet are passed over, which is why the count below has to prove that
        // at least one gun was compared.
        if (!weapon->BulletDefinition) continue;
        ++guns;
        EXPECT_NE(weapon->BulletDefinition, Assets::Load<BulletDef>("bullets/Vehicle")) << weapon->Object().Name();
    }
    EXPECT_GT(guns, 0);
}

TEST_F(NPCKnightTest, WhoeverFallsInMidBurstThrowsOutNoMoreCases) {
    PerformanceManager::SetPerformanceLevel(EPerformanceLevel::High);
    // The cannon slot is refilled before the spawn, because the knight is equipped from this
    // state.
    rival->GetSlot(ItemSlot::Weapon_Cannon).m_item = GameData::GetInstance().GetItemGenerator().GenerateItem(
        ItemSlot::Weapon_Cannon, ItemQuality::Common, 1, ItemSubType::GatlingCannon, nullptr, 0, true, 0);
    BeginMatch();
    AttackableLargeEnemy& knight = Spawn("Player/NPC_Knight");
    const auto throwsCases = [&] {
        return std::ranges::any_of(knight.Object().GetAllBelow<ShellEjector>(), [](const ShellEjector* ejector) {
            const auto* cases = ejector->Object().Get<ParticleEmitter>();
            return cases && cases->emitting;
        });
    };
    Order(knight, "PrimaryWeapon 1");
    // Cases must be seen flying first, or their absence after the kill would prove nothing.
    ASSERT_TRUE(PlayUntil(throwsCases));
    knight.Kill(AttackType::Large, AttackSource::Environment);
    Step();
    // He is still running one step after his death, so the cases stop because he fell and not
    // because he is gone.
    EXPECT_TRUE(knight.IsRunning());
    EXPECT_FALSE(throwsCases());
}

TEST_F(NPCKnightTest, InAMatchResistanceLowersTheDamageAndAForcedJoustBeginsAtOnce) {
    BeginMatch();
    rival->GetEquippedItem(ItemSlot::Helm)->GetStats()->m_fMultiplayerOpponentDmgResistance = 500;
    const float factor = rival->CalcMultiplayerDamageTakenFactor();
    // Guards the test itself: with a factor near 1 the damage check below would pass even if
    // resistance were ignored.
    ASSERT_LT(factor, 0.95f);
    AttackableLargeEnemy& knight = Spawn("Player/NPC_Knight");
    Shoot(knight, 100);
    // Both reductions multiply. With an armour entry of 0.5 and a factor of 0.8, for instance, a
    // shot of 100 would cost 40 hit points.
    const float throughArmour = 100 * knight.Armor->Resistances[static_cast<size_t>(AttackType::BattleCannon)];
    EXPECT_NEAR(knight.GetInitialHP() - knight.GetHP(), throughArmour * factor, 0.01);

    WaypointCommand joust(EWPCommand::Melee, static_cast<float>(EWPCommandMelee::ForceInitiate));
    joust.bCommandObjParam2 = true;
    knight.ProcessCommand(joust);
    Step();
    EXPECT_TRUE(knight.IsInMelee());
    EXPECT_FALSE(Duel().IsInNormalMelee());
    TapAt(0.01f);
    EXPECT_EQ(Duel().GetActionState(), MeleePlayer::EMeleeActionState::Success)
        << "without more fury it does not strike first";
}

}  // namespace npc_knight_test
