#include "engine/effects/ParticleEmitter.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Contact.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "game/combat/AttackDef.h"
#include "game/combat/effects/CharacterEffects.h"
#include "game/combat/effects/DecalManager.h"
#include "game/combat/effects/ExplosionDebris.h"
#include "game/combat/effects/Volumes.h"
#include "game/combat/scenery/AttackableSceneryItem.h"
#include "game/combat/scenery/AttackableSemiDestructibleScenery.h"
#include "game/combat/shots/Projectile.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/rendering/ZRPointLight.h"
#include "tests/game/combat/Battleground.h"
#include "tests/support/MissionWorld.h"
#include "tests/support/WalkerStage.h"

namespace effects_test {
namespace {

using CombatEffects = Battleground;

TEST_F(CombatEffects, AnExplosionThrowsDissolvesMarksAndGoesBack) {
    SceneObject& explosion = Take("combat/ExplosionMedium", {0, 0, 30});
    SceneObject& plate = *explosion.FindChild("Plate");
    const Vec3 packed = plate.LocalPosition();
    const auto dissolved = [&] { return plate.Get<Renderer>()->values.GetFloat("_DissolveAmount"); };
    EXPECT_TRUE(Hears("ExplosionMedium"));
    world.Play(0.3f);
    EXPECT_GT(plate.Position().y, 2.5f);
    EXPECT_GT(plate.GetBelow<ParticleEmitter>()->ParticleCount(), 0);
    EXPECT_LE(dissolved(), 0);
    EXPECT_TRUE(explosion.GetBelow<ZRPointLight>()->IsEnabled());
    EXPECT_EQ(DecalManager::GetInstance()->CountDecals("Scorch"), 1);

    EXPECT_TRUE(world.PlayUntil([&] { return !explosion.IsActive(); }, 4));
    EXPECT_EQ(dissolved(), 1);
    EXPECT_EQ(plate.LocalPosition(), packed);
}

TEST_F(CombatEffects, NoExplosionGoesBackWhileAPieceOfItIsStillToBeSeen) {
    for (const char* name : {"combat/ExplosionSmall", "combat/ExplosionLarge", "vehicles/wrecks/UlvekMortarTank"}) {
        SceneObject& explosion = Take(name, {0, 0, 30});
        ASSERT_TRUE(world.PlayUntil([&] { return !explosion.IsActive(); }, 10)) << name;
        for (const ExplosionDebrisElement& piece : explosion.Get<ExplosionDebris>()->m_Debris)
            EXPECT_EQ(piece.m_object->Get<Renderer>()->values.GetFloat("_DissolveAmount"), 1)
                << name << ": " << piece.m_object->Name();
    }
}

TEST_F(CombatEffects, AFireballSwellsAndFadesAndGoesBackWithItsParticles) {
    world.AddFile("templates/Flash.template", R"(<object name="Flash">
        <Fireball m_Sphere="Ball" m_Particles="." Duration="1"/><ParticleEmitter duration="1.2" life="0.1" rate="50"/>
        <object name="Ball"><MeshRenderer mesh="Sphere" material="Additive"/></object></object>)");
    SceneObject& ball = Take("Flash").Child(0);
    EXPECT_EQ(ball.LocalScale(), Vec3(8));
    world.Play(0.75f);
    EXPECT_NEAR(ball.LocalScale().x, 11, 0.1f);
    EXPECT_NEAR(ball.Get<Renderer>()->SharedMaterial()->MainColor().a, 0.0625f, 0.01f);
    world.Play(0.35f);
    EXPECT_TRUE(!ball.IsActive() && InUse("Flash") == 1);
    world.Play(0.4f);
    EXPECT_EQ(InUse("Flash"), 0);
}

TEST_F(CombatEffects, AFiguresExplosionLastsAsLongAsItsShell) {
    world.AddFile("templates/Pop.template", R"(<object name="Pop">
        <CharacterEffectExplosion m_subVolumes="." m_effectAudioID="Combat_ExplosionSmall"/><VolumeExplosion/></object>)");
    world
        .Load(R"(<object name="Figure"><CharacterEffects><Effects><item ID="Pop" Template="@Pop" WorldSpace="true"/>
                  </Effects></CharacterEffects></object>)")
        .Get<CharacterEffects>()
        ->Spawn("Pop");
    EXPECT_TRUE(Hears("ExplosionSmall"));
    world.Play(0.9f);
    EXPECT_EQ(InUse("Pop"), 1);
    world.Play(0.3f);
    EXPECT_EQ(InUse("Pop"), 0);
}

TEST_F(CombatEffects, AFiguresPlainEffectIsHeardAfterItHasGoneBack) {
    world.AddFile("templates/Thud.template",
                  R"(<object name="Thud"><CharacterEffect m_effectAudioID="Combat_ExplosionSmall"/></object>)");
    world
        .Load(
            R"(<object name="Figure"><CharacterEffects><Effects><item ID="Thud" Template="@Thud" WorldSpace="true"/></Effects>
                  </CharacterEffects></object>)")
        .Get<CharacterEffects>()
        ->Spawn("Thud");
    world.Step(3);
    EXPECT_TRUE(InUse("Thud") == 0 && Hears("ExplosionSmall"));
}

TEST_F(CombatEffects, AShortCircuitComesAgainUntilItsUnitIsDead) {
    AttackableObject& unit = AddUnit({}, "", R"(<DamageFX/>
        <template src="combat/DamageSparks" name="Sparks"><DamageFXElement RetriggerMin="1" RetriggerMax="1"/></template>)");
    const auto flashesIn = [&](int frames) {
        const auto& light = world.Get<ZRPointLight>("Sparks");
        int flashes = 0;
        for (bool lit = false; frames-- > 0; world.Step()) flashes += !std::exchange(lit, light.IsEnabled()) && lit;
        return flashes;
    };
    Hit(unit, 14);
    EXPECT_EQ(flashesIn(10), 0);
    Hit(unit, 2);
    EXPECT_EQ(flashesIn(150), 3);
    Hit(unit, 100);
    EXPECT_EQ(flashesIn(150), 0);
}

TEST_F(CombatEffects, EveryTrailOfASetGrowsInFullWhateverItsDelay) {
    std::string names, trails;
    for (int i = 0; i < 8; ++i) {
        names += fmt::format(" T{}", i);
        trails += fmt::format(R"(<object name="T{}"><MeshRenderer/></object>)", i);
    }
    SceneObject& set = world.Load(fmt::format(R"(<object name="Set">{}<VolumeTrails m_trails="{}" m_animationTime="0.2"
                                                 m_maxScale="10" m_maxStartDelay="2"/></object>)",
                                              trails, names));
    set.Get<VolumeTrails>()->Trigger();
    EXPECT_TRUE(world.PlayUntil([&] { return !set.Get<VolumeTrails>()->isPlaying; }, 3));
    for (const SceneObject* trail : set.Children()) {
        EXPECT_GT(trail->LocalScale().x, 9);
        EXPECT_EQ(trail->Get<Renderer>()->values.GetVector("_EffectParams"), Vec4(0, 1, 0, 0));
    }
}

TEST_F(CombatEffects, EffectsOfNoDurationEndAtOnceWithoutHarm) {
    world.AddFile("templates/Instant.template",
                  R"(<template src="combat/ExplosionMedium" name="Instant"><Fireball Duration="0"/>
        <change path="Shell"><VolumeExplosion m_expandTime="0"/></change><change path="Spikes"><VolumeTrails m_animationTime="0"/></change></template>)");
    SceneObject& explosion = Take("Instant");
    world.Step(2);
    EXPECT_EQ(explosion.GetBelow<ZRPointLight>()->LightData.fIntensity, 0);
    EXPECT_EQ(explosion.FindChild("Shell")->LocalScale(), Vec3(2));
    EXPECT_TRUE(world.PlayUntil([&] { return !explosion.IsActive(); }, 4));
}

TEST_F(CombatEffects, AMarkLiesWhollyOnItsSurfaceAndFadesInTime) {
    const auto& slab =
        *world.Load(R"(<object name="Slab" position="0 3 0"><BoxCollider size="6 1 6"/></object>)").Get<Collider>();
    EXPECT_TRUE(DecalManager::SpawnDecal("TestDecal", {0, 3.5f, 0}, Math::kUp, slab));
    EXPECT_FALSE(DecalManager::SpawnDecal("TestDecal", {2.9f, 3.5f, 0}, Math::kUp, slab));
    EXPECT_FALSE(DecalManager::SpawnDecal("Nothing", {0, 3.5f, 0}, Math::kUp, slab));
    EXPECT_FALSE(DecalManager::SpawnDecal("TestDecal", {20, 3, 0}, Math::kUp, 2.5f));
    EXPECT_TRUE(DecalManager::SpawnDecal("GroundBlood_Pool", {20, 2, 0}, Math::kUp, 2.5f));

    const Mesh& mesh = *world.Get<MeshRenderer>("Decals").GetMesh();
    world.Step();
    const auto built = mesh.SharedGeometry();
    ASSERT_EQ(built->vertices.size(), 8u);
    EXPECT_EQ(built->vertices[0].uv2.y, -1);
    EXPECT_GT(built->vertices[4].uv2.y, 0);  // it fades in
    world.Play(5.5f);
    EXPECT_EQ(mesh.SharedGeometry(), built);
    world.Play(6);
    EXPECT_TRUE(mesh.IsEmpty());
}

TEST_F(CombatEffects, DamageShowsBitByBitAndItsSmokeStopsWithTheUnit) {
    AttackableObject& unit = AddUnit({}, "", R"(<DamageFX/><MeshRenderer mesh="Cube" material="Unit"/>
        <template src="combat/DamageSmoke" name="Smoke"><DamageFXElement><Positions><item pos="1 2 3"/></Positions></DamageFXElement></template>
        <template src="combat/DamageFire" name="Fire"/>)");
    const auto level = [&] { return unit.Object().Get<Renderer>()->SharedMaterial()->GetFloat("_DamageLevel"); };
    const auto &smoke = world.Get<ParticleEmitter>("Smoke"), &fire = world.Get<ParticleEmitter>("Fire");
    Hit(unit, 50);
    world.Play(0.3f);
    EXPECT_NEAR(level(), 0.15f, 0.02f);
    world.Play(1);
    EXPECT_FLOAT_EQ(level(), 0.3f);
    EXPECT_TRUE(smoke.IsPlaying() && !fire.IsPlaying());
    EXPECT_EQ(smoke.Object().LocalPosition(), Vec3(1, 2, 3));
    Hit(unit, 20);
    EXPECT_TRUE(fire.IsPlaying());
    Hit(unit, 30);
    EXPECT_FALSE(smoke.IsPlaying() || fire.IsPlaying() || Hears("Burning"));
}

TEST_F(CombatEffects, AnObjectDisappearsAfterTheSameTimeInEachLife) {
    world.AddFile("templates/Husk.template",
                  R"(<object name="Husk"><Disappearing_PoolObject m_timeToLive="1"/></object>)");
    for (int life = 0; life < 2; ++life) {
        Take("Husk");
        world.Play(0.9f);
        EXPECT_EQ(InUse("Husk"), 1);
        world.Play(0.2f);
        EXPECT_EQ(InUse("Husk"), 0);
    }
}

TEST_F(CombatEffects, AForcedClipRunsWhileTheGameStandsStill) {
    world.AddFile("animations/Rise.clip", R"(<clip ease="Linear"><track position="0: 0; 2: 0 2 0"/></clip>)");
    Time::SetScale(0);
    const SceneObject& flag = world.Load(R"(<object name="Flag"><ClipPlayer clip="Rise" playAutomatically="false"/>
                                            <ForceAnimationUpdate m_Anim="." m_AnimName="Rise"/></object>)");
    world.Step(60);
    EXPECT_NEAR(flag.Position().y, 1, 0.05f);
}

TEST(FigureEffects, AreAttachedSwappedForAFistAndTakenBack) {
    WalkerStage stage;
    stage.world.AddFile("templates/Glint.template", R"(<object name="Glint"><ZRPointLight/>
        <CharacterEffectParticles Light="." Emitters="."/><ParticleEmitter duration="0.1" life="0.1" rate="50"/></object>)");
    SceneObject& figure =
        stage.world.Load(R"(<object name="Figure" position="5 0 9"><object name="Hand"/><CharacterEffects><Effects>
        <item ID="Cut" Template="@Glint" AttachPoint="Hand" AttachPos="0 1 0" Orient="X" SwapIDForPowerFist="Punch"/>
        <item ID="Punch" Template="@Glint" AttachPoint="Hand" WorldSpace="true"/>
        <item ID="Ping" SwapIDForPowerFist="Pong"/><item ID="Pong" SwapIDForPowerFist="Ping"/></Effects></CharacterEffects></object>)");
    CharacterEffects& effects = *figure.Get<CharacterEffects>();
    const SceneObject& hand = figure.Child(0);
    effects.Spawn("Cut");
    ASSERT_EQ(hand.ChildCount(), 1);
    EXPECT_LT(glm::distance(hand.Child(0).Position() + hand.Child(0).Up(), Vec3(6, 1, 9)), 1e-4);
    stage.Play(0.4f);  // its light outlasts its particles
    EXPECT_EQ(hand.ChildCount(), 1);
    stage.Play(0.2f);
    EXPECT_EQ(hand.ChildCount(), 0);

    stage.Arm(ItemSubType::PowerFist);
    EXPECT_EQ(effects.FindByID("Ping"), nullptr);
    effects.Spawn("Cut");
    EXPECT_EQ(hand.ChildCount(), 0);
    EXPECT_EQ(Battleground::InUse("Glint"), 1);
    effects.CleanUp();
    EXPECT_EQ(Battleground::InUse("Glint"), 0);
}

struct Breakables : Battleground {
    template <class T>
    T& Place(std::string_view name) {
        T& prop = *world.Load(fmt::format(R"(<template src="combat/scenery/{}" position="50 0 60"/>)", name)).Get<T>();
        world.Step(2);
        return prop;
    }
    static std::vector<std::string> Loose(const AttackableObject& wall) {
        std::vector<std::string> names;
        for (const SceneryChunk* chunk : wall.Object().GetAllBelow<SceneryChunk>(Hidden::Include))
            if (chunk->m_detached || chunk->m_destroyed) names.push_back(chunk->Object().Name());
        return names;
    }
    void Shoot(Vec3 at) {
        Projectile& rocket = *Take("combat/shots/Rocket").Get<Projectile>();
        rocket.AttackDef = Assets::Load<AttackDef>("attacks/Brennet");
        rocket.Launch(shooter, {.vFrom = at - Vec3(0, 0, 10), .vAt = at, .sourceFaction = shooter.Faction});
        world.Play(0.4f);
    }
    AttackableObject& shooter = AddUnit({}, R"(Faction="Duskwarden" Friendly="true")");
};

TEST_F(Breakables, AWallLosesTheBlocksThatAreHitTowardsTheShooter) {
    auto& wall = Place<AttackableSemiDestructibleScenery>("Wall");
    Shoot({46.7f, 3.6f, 60});  // meets the whole model
    ASSERT_EQ(Loose(wall).size(), 1u);
    const SceneObject& block = *wall.Object().FindDescendant(Loose(wall)[0]);
    EXPECT_NEAR(block.Position().x, 46.7f, 0.3f);
    EXPECT_LT(block.Position().z, 59.7f);

    Shoot({53.3f, 3.6f, 60});  // meets a block
    Shoot({55, 3.6f, 60});     // meets a pier
    EXPECT_EQ(Loose(wall).size(), 2u);
    world.Play(4);
    EXPECT_FALSE(block.IsActive());
    EXPECT_EQ(wall.m_chunksParent->GetAllBelow<SceneryChunk>().size(), 11u);

    world.Find("Camera").SetEuler({0, 180, 0});
    world.Step(3);
    EXPECT_EQ(wall.m_chunksParent->GetAllBelow<SceneryChunk>().size(), 1u);
}

TEST(BreakableWall, ItsBlocksStayWhileTheZoomShowsAnotherPlace) {
    MissionWorld mission;
    mission.Start({.objects = R"(<template src="combat/scenery/Wall" name="Wall" position="15 0 45"/>)"});
    auto& wall = mission.Get<AttackableSemiDestructibleScenery>("Wall");
    mission.HoldFire(wall, 1);
    mission.Do("mouse at 60 60 \n mouse Right 3");
    EXPECT_FALSE(Breakables::Loose(wall).empty());
    EXPECT_GT(wall.m_chunksParent->GetAllBelow<SceneryChunk>().size(), 1u);
}

TEST_F(Breakables, ABlockClattersAsHardAsItLandsAndNotAfterAFirstTouchAtRest) {
    auto& wall = Place<AttackableSemiDestructibleScenery>("Wall");
    wall.SetChunked(true);
    for (const auto& [block, firstSpeed, volume] : {std::tuple(1, 0.f, 0.f), {2, 8.f, 0.25f}}) {
        SceneryChunk& chunk = *wall.m_chunksParent->Child(block).Get<SceneryChunk>();
        wall.DestroyChunk(chunk, {});
        chunk.OnContact({.other = world.Get<Collider>("Ground"), .relativeVelocity = {0, firstSpeed, 0}});
        ZRAudio::GetInstance()->OnFrame(1);  // past the sound's own pause
        chunk.OnContact({.other = world.Get<Collider>("Ground"), .relativeVelocity = {0, 2, 0}});
        const std::vector<SoundSource*> sources = chunk.Object().GetAllBelow<SoundSource>();
        EXPECT_EQ(sources.empty() ? 0 : sources.back()->volume, volume);
    }
}

TEST_F(Breakables, AHitThatComesFromNowhereThrowsItsBlockStraightUp) {
    auto& wall = Place<AttackableSemiDestructibleScenery>("Wall");
    AttackInfo hit = PlayersHit(1);
    hit.HitPos = hit.SourcePos = wall.GetCentre();
    wall.OnAttacked(hit);
    EXPECT_THAT(Loose(wall), testing::IsEmpty());

    const SceneObject& block = wall.m_chunksParent->Child(1);
    hit.HitCollider = block.Get<MeshCollider>();
    wall.OnAttacked(hit);
    const Vec3 velocity = block.Get<RigidBody>()->Velocity();
    EXPECT_EQ(Vec2(velocity.x, velocity.z), Vec2());
    EXPECT_GT(velocity.y, 0);
}

TEST_F(Breakables, ANearMissBreaksAWall) {
    auto& wall = Place<AttackableSemiDestructibleScenery>("Wall");
    AttackInfo shell = Blast({51, 0, 57}, 10, 6);
    shell.HitCollider = &world.Get<Collider>("Ground");
    Apply(shell);
    EXPECT_FALSE(Loose(wall).empty());
}

TEST_F(Breakables, ACrateBurstsWhenKilledButAScriptLeavesItAlive) {
    auto& crate = Place<AttackableSceneryItem>("Crate");
    crate.Trigger(nullptr);
    EXPECT_TRUE(Hears("CrateBreak") && crate.GetRef()->IsValid());
    EXPECT_TRUE(!crate.m_SwapMesh->IsActive() && crate.m_LeaveBehindMesh->IsActive());

    auto& other = Place<AttackableSceneryItem>("Crate");
    Apply(Blast(other.GetCentre(), 50, 1), &other);
    world.Play(1.6f);
    EXPECT_GT(glm::distance(other.Object().FindDescendant("Front")->Position(), other.GetPosition()), 4);
    world.Play(3);
    EXPECT_FALSE(other.m_ChunksTemplate->IsActive());
}

TEST_F(Breakables, ATowerBlowsUpAndIsGoneAndAFuelBoxAtAnyTouch) {
    auto& tower = Place<AttackableObject>("GunTower");
    Hit(tower, 1000);
    EXPECT_FALSE(tower.Object().IsActive());
    EXPECT_EQ(InUse("Explosion"), 2);
    EXPECT_EQ(ScoreData::GetInstance().GetNumberKills(), 1);
    EXPECT_EQ(ScoreData::GetInstance().GetNumberMisses(), 0);

    auto& box = Place<AttackableObject>("FuelBox");
    AttackInfo nudge;
    nudge.SourceFaction = box.Faction;
    box.OnAttacked(nudge);
    EXPECT_EQ(InUse("Explosion"), 3);
}

}  // namespace
}  // namespace effects_test
