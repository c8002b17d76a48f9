#include "engine/data/ClassRegistry.h"
#include "engine/physics/Physics.h"
#include "engine/render/DrawCall.h"
#include "engine/render/Graphics.h"
#include "engine/render/MeshRenderer.h"
#include "game/combat/AttackDef.h"
#include "game/combat/shots/BulletDef.h"
#include "game/combat/shots/BulletManager.h"
#include "game/combat/shots/Missiles.h"
#include "game/combat/shots/ProjectileBeam.h"
#include "game/combat/shots/ProjectileBomb.h"
#include "game/combat/shots/ProjectileLaser.h"
#include "game/combat/shots/ProjectileLumeCannon.h"
#include "game/combat/shots/ProjectileRocket.h"
#include "game/combat/shots/TubeTrail.h"
#include "game/items/PlayerStats.h"
#include "game/player/PlayerShield.h"
#include "tests/game/combat/Battleground.h"
#include "tests/support/WalkerStage.h"

namespace shot_test {
namespace {

std::shared_ptr<AttackDef> Attack(float damage, AttackType type = AttackType::APC) {
    auto def = std::make_shared<AttackDef>();
    def->Source = AttackSource::Enemy;
    def->Type = type;
    def->Damage = damage;
    return def;
}

// A shipped shot, but with an attack of ten.
template <class T = Projectile>
T& Round(std::string_view name) {
    T& shot = *Battleground::Take(fmt::format("combat/shots/{}", name)).Get<T>();
    shot.AttackDef = Attack(10);
    return shot;
}

void FireAt(Projectile& shot, AttackableObject& shooter, Vec3 from, const AttackableObject& target, int attackID = 0) {
    const Vec3 at = target.GetCentre();
    if (auto* missile = shot.As<MissileBase>())
        return missile->Launch(shooter, target.GetRef(), {from, glm::normalize(at - from), shooter.Faction, attackID});
    shot.Launch(shooter, {.vFrom = from, .vAt = at, .sourceFaction = shooter.Faction, .iNPCAttackID = attackID});
}

// Remembers the last attack on it.
struct Butt : AttackableObject {
    static void Describe(Fields<Butt>& f) { f.Base<AttackableObject>(); }
    void ApplyArmorBuff(AttackInfo& attack) override { last = attack; }
    void OnKilled(const AttackInfo* attack) override { last = *attack; }
    std::optional<AttackInfo> last;
};

bool IsOut(const Projectile& shot) { return shot.Object().IsActive(); }

struct Shots : Battleground {
    void Fire(Projectile& shot, const AttackableObject& target) { FireAt(shot, shooter, kMuzzle, target); }
    Shot At(Vec3 point) const { return {.vFrom = kMuzzle, .vAt = point, .sourceFaction = shooter.Faction}; }
    void BuildWall(float z) {
        world.Load(fmt::format(R"(<object name="Wall" position="0 0 {}"><BoxCollider size="60 60 1"/></object>)", z));
    }

    static constexpr Vec3 kMuzzle{0, 1, 0};
    AttackableObject& shooter = AddUnit({0, 0, -5}, R"(Faction="Duskwarden" Friendly="true" UnitID="Ally")");
};

TEST_F(Shots, EveryKindStrikesOnceAndGoesBackByItself) {
    for (const char* name : {"Rocket", "TankShell", "Grenade", "Bomb", "CurvedMissile", "StraightMissile",
                             "HomingMissile", "WeavingMissile", "TubeMissile", "TubeHomingMissile", "Beam"}) {
        AttackableObject& target = AddUnit({6, 0, 40}, R"(Faction="Zovov")");
        Projectile& shot = Round(name);
        Fire(shot, target);
        EXPECT_TRUE(world.PlayUntil([&] { return !IsOut(shot); })) << name;
        EXPECT_EQ(Lost(target), 10) << name;
        EXPECT_EQ(target.TargetID(), "Ally") << name;
        target.Object().DestroyNow();
    }
}

TEST_F(Shots, OneWithNothingToShowStillStrikes) {
    for (const char* kind :
         {"ProjectileRocket", "ProjectileMissile", "ProjectileHomingMissile", "TubeProjectile", "TubeHomingMissile",
          "ProjectileBomb", "ProjectileBeam", "ProjectileLaser", "ProjectileLumeCannon"}) {
        AttackableObject& target = AddUnit({0, 0, 4});
        Projectile& shot = *world.Load(fmt::format(R"(<object name="{0}"><{0}/></object>)", kind)).Get<Projectile>();
        shot.AttackDef = Attack(100);
        if (auto* bomb = shot.As<ProjectileBomb>()) bomb->TargetHeightAdjust = 0;
        Fire(shot, target);
        EXPECT_TRUE(world.PlayUntil([&] { return target.IsDead(); }, 3)) << kind;
        shot.Object().DestroyNow();
        target.Object().DestroyNow();
    }
}

TEST_F(Shots, EveryHitKnowsWhereItCameFrom) {
    ClassRegistry::Add<Butt>("Butt");
    Butt& butt = *world
                      .Load(R"(<object name="Butt" layer="Hitbox - Vehicle" position="6 0 30">
        <Butt Armor="test/Hundred" Faction="Zovov" ApproxHeight="2"/><BoxCollider center="0 1 0" size="3"/></object>)")
                      .Get<Butt>();
    const auto source = [&] {
        EXPECT_TRUE(world.PlayUntil([&] { return butt.last.has_value(); }));
        return std::exchange(butt.last, {}).value_or(AttackInfo()).SourcePos;
    };
    for (const char* name : {"Rocket", "Bomb", "HomingMissile", "Beam", "Lightning"}) {
        Fire(Round(name), butt);
        EXPECT_EQ(source(), kMuzzle) << name;
    }
    BulletManager::Launch(nullptr, kMuzzle, butt.GetCentre(), shooter, 0, false, shooter.Faction);
    EXPECT_EQ(source(), kMuzzle);
    Apply(Blast({8, 0, 28}, 1, 5));
    EXPECT_EQ(source(), Vec3(8, 0, 28));

    butt.Kill(AttackType::Large, AttackSource::Environment);
    EXPECT_EQ(butt.last->HitPos, butt.GetCentre());
    EXPECT_EQ(source(), butt.GetCentre());
}

TEST_F(Shots, AMissileIsLittleSoonerAtSixtyFramesASecondThanAtThirty) {
    for (const char* name : {"CurvedMissile", "StraightMissile", "HomingMissile", "WeavingMissile"}) {
        const auto flightTime = [&](float frameLength) {
            Time::SetScale(frameLength * 60);
            AttackableObject& target = AddUnit({6, 0, 70});
            const double start = Time::Now();
            Fire(Round(name), target);
            EXPECT_TRUE(world.PlayUntil([&] { return Lost(target) > 0; })) << name;
            target.Object().DestroyNow();
            return Time::Now() - start;
        };
        EXPECT_GT(flightTime(1 / 60.f) / flightTime(1 / 30.f), 0.8f) << name;
    }
}

TEST_F(Shots, OnlyHomingMissilesFlyThroughScenery) {
    BuildWall(20);
    for (const auto& [name, lost] :
         {std::pair("Rocket", 0), {"StraightMissile", 0}, {"Beam", 0}, {"HomingMissile", 10}}) {
        AttackableObject& target = AddUnit({0, 0, 40});
        Fire(Round(name), target);
        world.Play(2);
        EXPECT_EQ(Lost(target), lost) << name;
        target.Object().DestroyNow();
    }
}

TEST_F(Shots, AHomingMissileDoesNotFlyThroughItsTarget) {
    SceneObject& cover = world.Load(R"(<object name="Cover"><BoxCollider size="9 9 0.1"/></object>)");
    for (const float speed : {0.f, 25.f}) {  // close behind cover, and coming to meet it
        cover.SetActive(speed == 0);
        for (float distance = 30; distance < 31; distance += 0.2f) {
            cover.SetPosition({0, 0, distance - 1.1f});
            AttackableObject& target = AddUnit({0, 0, distance});
            Projectile& missile = Round("HomingMissile");
            Fire(missile, target);
            world.PlayUntil([&] {
                target.Object().SetPosition(target.GetPosition() - Vec3(0, 0, speed / 60));
                return Lost(target) > 0 || missile.Object().Position().z > target.GetPosition().z;
            });
            EXPECT_EQ(Lost(target), 10) << distance << " m away at " << speed << " m/s";
            target.Object().DestroyNow();
        }
    }
}

TEST_F(Shots, ARocketPassesItsOwnLauncherAndCarriesWhatItWasGiven) {
    AttackableObject& ulvek = AddUnit({0, 0, 3});
    AttackableObject& zovov = AddUnit({0, 0, 20}, R"(Faction="Zovov")");
    ulvek.SetLevel(10);
    Projectile& rocket = Round("Rocket");
    rocket.AttackDef->NPCDamageModifier = 0.5f;
    rocket.Launch(ulvek, {.vFrom = kMuzzle, .vAt = zovov.GetCentre(), .bModifyDamage = true, .fDamageBuffFactor = 3});
    world.Play(1);
    EXPECT_NEAR(Lost(zovov), 15 * GameDataLevelling::GetEnemyScalingData(10).fDamageScale, 1e-3);
    EXPECT_EQ(InUse("ExplosionSmall"), 1);
}

TEST_F(Shots, OneFromABodyPartPassesTheRestOfItsUnitButNoOther) {
    const AttackableObject& giant = AddUnit({0, 0, 3}, "", R"(<object name="Rack"><AttackableObject/></object>)");
    AttackableObject& rack = *giant.Object().FindChild("Rack")->Get<AttackableObject>();
    for (const char* name : {"Rocket", "HomingMissile"}) {
        AttackableObject& target = AddUnit({0, 0, 40}, R"(Faction="Zovov")");
        FireAt(Round(name), rack, kMuzzle, target);
        world.Play(2);
        EXPECT_EQ(Lost(target), 10) << name;

        AttackableObject& comrade = AddUnit({0, 0, 10});
        FireAt(Round(name), rack, kMuzzle, target);
        world.Play(2);
        EXPECT_EQ(Lost(target), 10) << name;
        comrade.Object().DestroyNow();
        target.Object().DestroyNow();
    }
}

TEST_F(Shots, ARocketEndsOutOfSightOrAfterThreeSeconds) {
    for (const auto& [aim, flies] : {std::pair(Vec3(0, 2, 99), 3.f), {Vec3(0, 99, 0), 1.05f}}) {
        Projectile& rocket = Round("Rocket");
        rocket.Launch(shooter, At(aim));
        const double start = Time::Now();
        world.PlayUntil([&] { return rocket.GetState() == Projectile::EState::Dead; });
        EXPECT_NEAR(Time::Now() - start, flies, 0.1f);
    }
}

TEST_F(Shots, AMissileNeverTurnsBackAndStandsStillInAPause) {
    Projectile& missile = Round("StraightMissile");
    missile.Launch(shooter, At({3, 2, 15}));
    world.Play(0.2f);
    Time::SetScale(0);
    world.Step(300);
    Time::SetScale(1);
    world.Play(0.8f);
    EXPECT_NEAR(missile.Object().Position().z, 52, 5);
}

TEST_F(Shots, AHomingMissileFollowsOneLifeOnly) {
    AttackableObject& target = AddUnit({0, 0, 60});
    Projectile& missile = Round("HomingMissile");
    Fire(missile, target);
    target.Object().SetPosition({20, 0, 60});
    world.Play(0.6f);
    const Vec3 heading = missile.Object().Forward();
    EXPECT_GT(heading.x, 0.25f);

    target.Object().SetActive(false);
    Projectile& late = Round("HomingMissile");
    Fire(late, target);
    EXPECT_FALSE(IsOut(late));
    world.Step();
    target.Object().SetPosition({-20, 0, 60});
    target.Object().SetActive(true);
    world.Play(0.6f);
    EXPECT_LT(Math::Angle(missile.Object().Forward(), heading), 0.1f);
}

TEST_F(Shots, AnArcLeadsItsTargetAndBearsOddSettings) {
    const auto arc = Projectile::GetVelocityForShot({}, {0, 0, 20}, {2, 0, 0}, 10, -3, 5, 0.35f);
    const float t = arc.flightTime;
    EXPECT_NEAR(arc.velocity.y * arc.velocity.y / 20, 12, 1e-3);
    EXPECT_LT(glm::distance(arc.velocity * t - Vec3(0, 5 * t * t, 0), Vec3(2 * t, -3, 20)), 1e-3);
    EXPECT_FLOAT_EQ(Projectile::GetVelocityForShot({}, {0, 20, 1}, {}, 10, 0, 5, 0).flightTime, 2);  // at its top
    EXPECT_EQ(Projectile::GetVelocityForShot({}, {0, 0, 20}, {}, 0, 0, 5, 0).velocity, Vec3());
    EXPECT_EQ(Projectile::GetVelocityForShot({}, {0, 0, 20}, {}, 10, 0, 0, 0).velocity, Vec3());
}

TEST_F(Shots, ABombWithoutGravityDoesNotHangInTheAir) {
    auto& bomb = Round<ProjectileBomb>("Bomb");
    bomb.Gravity = 0;
    bomb.Launch(shooter, At({0, 0, 30}));
    world.Step();
    EXPECT_EQ(bomb.Object().Position(), kMuzzle);
    EXPECT_TRUE(world.PlayUntil([&] { return !IsOut(bomb); }, 2.1f));
}

TEST_F(Shots, ABombThatIsShotDownHurtsNobodyAndGoesBackAtOnce) {
    AttackableObject& target = AddUnit({0, 0, 30}, R"(Faction="Zovov")");
    Projectile& bomb = Round("Bomb");
    Fire(bomb, target);
    world.Play(1);
    EXPECT_TRUE(Hears("BombWhistle"));
    Hit(*bomb.Object().Get<AttackableObject>(), 20);
    EXPECT_FALSE(IsOut(bomb) || Hears("BombWhistle"));
    EXPECT_EQ(InUse("ExplosionAir"), 1);
    EXPECT_EQ(ScoreData::GetInstance().GetScore(), 0);
    world.Play(3);
    EXPECT_EQ(Lost(target), 0);
}

TEST_F(Shots, ABombPassesItsOwnSideAndIsNoTargetOnceItHasHit) {
    AttackableObject& ulvek = AddUnit({0, 0, 30});
    Projectile& bomb = Round("Bomb");
    bomb.AttackDef->DamageType = AttackDamageType::AOE;  // of another side than the bomb's own, yet it must not kill it
    bomb.AttackDef->AoEPercentage = 5;
    bomb.AttackDef->BlastRadius = 0.5f;
    const AttackableRef carried = bomb.Object().Get<AttackableObject>()->GetRef();
    const auto stopsRays = [&] {
        return Physics::Raycast({bomb.Object().Position() + Vec3(0, 1.5f, 5), -Math::kForward}, 3.9f).has_value();
    };
    Fire(bomb, ulvek);
    world.PlayUntil([&] { return bomb.GetState() == Projectile::EState::Dead; });
    EXPECT_EQ(Lost(ulvek), 0);
    EXPECT_FALSE(carried->IsValid() || stopsRays());
    EXPECT_EQ(InUse("ExplosionAir"), 0);

    world.Play(2.1f);
    ASSERT_EQ(&Round("Bomb"), &bomb);
    Fire(bomb, ulvek);
    EXPECT_TRUE(carried->IsValid() && stopsRays());
}

TEST_F(Shots, ALaserHurtsAlikeInEveryFrameUntilItIsStopped) {
    AttackableObject& target = AddUnit({0, 0, 30});
    auto& laser = Round<ProjectileLaser>("Laser");
    laser.AttackDef = Attack(10, AttackType::ScorvaGun);
    laser.TunedFrameRate = 0;
    Fire(laser, target);
    world.Step(4);
    EXPECT_EQ(Lost(target), 20);
    EXPECT_NEAR(laser.MainObject->LocalScale().x, 29, 0.01f);
    Time::SetScale(0);
    world.Step(4);
    Time::SetScale(1);
    laser.StopFiring();
    world.Step(4);
    EXPECT_EQ(Lost(target), 20);
}

TEST_F(Shots, TheEnemysBeamsHurtAsMuchInASecondAtAnyFrameRate) {
    AttackableObject& target = AddUnit({0, 0, 30});
    for (const char* path : {"combat/shots/Laser", "Player/Shots/KnightGravityBeam"}) {
        for (const float frameRate : {30, 60, 144}) {
            world.SetFrameRate(frameRate);
            target.m_fCurrentHP = target.m_fInitialHP;
            auto& laser = *Take(path).Get<ProjectileLaser>();
            laser.AttackDef = Attack(1);
            Fire(laser, target);
            world.Play(1);
            laser.StopFiring();
            EXPECT_NEAR(Lost(target), 30, 0.1f) << path << " at " << frameRate;
        }
    }
}

TEST_F(Shots, ALumeBeamTicksAlikeAndEndsWithItsUnit) {
    AttackableObject& target = AddUnit({0, 0, 5});
    auto& beam = Round<ProjectileLumeCannon>("LumeCannon");
    beam.AttackDef = Attack(10, AttackType::ScorvaGun);
    beam.TimePerTick = 0.2f;
    Fire(beam, target);
    world.Play(0.55f);
    EXPECT_EQ(Lost(target), 15);
    shooter.Kill(AttackType::Large, AttackSource::Enemy);
    world.Play(0.4f);
    EXPECT_EQ(Lost(target), 15);
    EXPECT_FALSE(IsOut(beam));
}

TEST_F(Shots, LightningLeapsOnceToEachEnemyInReachAtFullStrength) {
    Profile().GetStats().m_fCannonBlastRadius = 8;
    AttackableObject& struck = AddUnit({0, 0, 20});
    const std::pair<AttackableObject&, float> others[] = {{AddUnit({4, 0, 20}), 10},
                                                          {AddUnit({-4, 0, 20}), 10},
                                                          {AddUnit({0, 0, 25}, R"(Faction="Zovov")"), 10},
                                                          {AddUnit({12, 0, 20}), 0},
                                                          {AddUnit({3, 0, 17}, R"(Faction="DestructibleObject")"), 0}};
    auto& beam = Round<ProjectileLumeCannon>("Lightning");
    beam.ArcAttackDef = Attack(20, AttackType::ScorvaGun);
    Fire(beam, struck);
    world.Play(0.3f);
    EXPECT_EQ(InUse("Arc"), 3);
    world.Play(1);
    EXPECT_EQ(InUse("Arc"), 0);
    EXPECT_EQ(Lost(struck), 10);
    for (const auto& [unit, lost] : others) EXPECT_EQ(Lost(unit), lost) << unit.GetPosition().x;
}

TEST_F(Shots, ATubeDropsRingsAndShowsOnlyTheNewest) {
    SceneObject& root = world.Load(R"(<object name="Tube"><MeshRenderer/><object name="Front"/>
        <TubeTrail m_frontOfTrailTransform="Front" m_meshRenderer="." m_tubeFadingOutSegments="2"/></object>)");
    for (int step = 0; step < 20; ++step) {  // a ring at every second
        root.Child(0).SetLocalPosition({0, 0, 1.1f * step});
        world.Step();
    }
    const auto mesh = [&] { return root.Get<MeshRenderer>()->GetMesh(); };
    ASSERT_EQ(mesh()->Data().vertices.size(), 10u * 6);
    EXPECT_EQ(mesh()->Data().indices.size(), 9u * 6 * 6);
    for (const auto& [ring, u] : {std::pair(2, 0.f), {3, 0.5f}, {4, 1.f}})
        EXPECT_EQ(mesh()->Data().vertices[ring * 6].uv.x, u);

    root.Get<TubeTrail>()->m_sideCount = 3;
    world.Step();
    EXPECT_EQ(mesh()->Data().vertices.size(), 10u * 3);
    root.Get<TubeTrail>()->ClearIntersections = true;
    world.Step();
    EXPECT_EQ(mesh(), nullptr);
}

TEST_F(Shots, ABulletHurtsWhatItMeetsAndATracerOnlyShowsTheWay) {
    AttackableObject& target = AddUnit({0, 0, 20});
    BulletManager::Launch(Assets::Load<BulletDef>("bullets/Tracer"), kMuzzle, {0, 1, 40}, shooter, 0, false,
                          shooter.Faction);
    const size_t drawn = Graphics::Drawn().size();
    world.Step(10);
    EXPECT_EQ(Graphics::Drawn().size(), drawn + 1);
    world.Step(5);
    EXPECT_EQ(BulletManager::GetInstance()->GetBulletCount(), 0);
    EXPECT_EQ(Lost(target), 0);

    BulletManager::Launch(nullptr, kMuzzle, {0, 1, 40}, shooter, 0, false, shooter.Faction);
    BulletManager::Launch(nullptr, kMuzzle, {0, 90, 0}, shooter, 0, false, shooter.Faction);
    world.Play(0.4f);
    EXPECT_EQ(Lost(target), BulletManager::GetInstance()->DefaultDef->AttackDefiniton->Damage);
    EXPECT_EQ(InUse("BulletSpark"), 1);
    world.Play(0.5f);
    EXPECT_EQ(BulletManager::GetInstance()->GetBulletCount(), 0);

    BulletManager::GetInstance()->DestroyNow();
    BulletManager::Launch(nullptr, kMuzzle, {0, 1, 40}, shooter, 0, false, shooter.Faction);
}

TEST_F(Shots, ABulletHitsWhatComesToMeetIt) {
    for (float distance = 30; distance < 31; distance += 0.1f) {
        AttackableObject& target = AddUnit({0, 0, distance});
        BulletManager::Launch(nullptr, kMuzzle, {0, 1, 40}, shooter, 0, false, shooter.Faction);
        for (int frame = 0; frame < 30; ++frame, world.Step())
            target.Object().SetPosition(target.GetPosition() - Vec3(0, 0, 25 / 60.f));
        EXPECT_GT(Lost(target), 0) << distance;
        target.Object().DestroyNow();
    }
}

TEST_F(Shots, AFallingBombGoesOffAtItsFirstContact) {
    AttackableObject& near = AddUnit({2.5f, 0, 20}, R"(Faction="Zovov")");
    const Ref<SceneObject> bomb = &world.Load(R"(<object name="Bomb" position="0 2 20"><SphereCollider/><RigidBody/>
        <RigidbodyBomb m_ExplosionTemplate="@vehicles/wrecks/UlvekHauler" m_AOEExplosionOnKilled="true"/></object>)");
    world.Play(1);
    EXPECT_FALSE(bomb);
    EXPECT_EQ(Lost(near), Assets::Load<AttackDef>("attacks/VehicleBlast")->Damage);
}

// At ten frames a second a shot's step reaches from before the shield into the walker.
struct ShotsAtTheWalker : testing::Test {
    float LostTo(Projectile& shot, int attackID) {
        const float before = stage.Walker().GetHP();
        shot.AttackDef->Blockable = true;
        FireAt(shot, foe, {0, 5, 40}, stage.Walker(), attackID);
        stage.Play(3.5f);
        return before - stage.Walker().GetHP();
    }
    void Block(int attackID) { stage.Walker().GetShield()->BlockNPCAttackID(attackID); }

    WalkerStage stage{10};
    Dummy& foe = stage.AddDummy({20, 0, 60});
};

TEST_F(ShotsAtTheWalker, WhatTheShieldLetsThroughStillHits) {
    for (const char* name : {"Rocket", "StraightMissile", "HomingMissile", "Bomb", "Beam"}) {
        Projectile& shot = Round(name);
        if (auto* missile = shot.As<MissileBase>()) missile->BaseSpeed = 130;
        if (auto* beam = shot.As<ProjectileBeam>()) beam->Speed = 500;
        EXPECT_NEAR(LostTo(shot, 1), 10, 1e-3) << name;
    }
}

TEST_F(ShotsAtTheWalker, AnEnemyKnightsShellCanBeBlocked) {
    Projectile& shell = Round("TankShell");
    shell.AttackDef->Source = AttackSource::NPCKnight;
    Block(2);
    EXPECT_NEAR(LostTo(shell, 2), 10 * TestGame::Profile().GetShieldBlockDamageScale(1), 1e-3);
}

TEST_F(ShotsAtTheWalker, OnlyALumeBeamThatWasBlockedMeetsTheShield) {
    Block(2);
    for (const auto& [attackID, share] : {std::pair(1, 1.f), {2, TestGame::Profile().GetShieldBlockDamageScale(1)}}) {
        auto& beam = Round<ProjectileLumeCannon>("LumeCannon");
        beam.OneDamageTickOnly = true;
        EXPECT_NEAR(LostTo(beam, attackID), 10 * share, 1e-3);
    }
}

TEST_F(ShotsAtTheWalker, ABlastHurtsItOnceWhetherItStrikesShieldWalkerOrGround) {
    Player& walker = stage.Walker();
    for (AttackableObject* struck : std::initializer_list<AttackableObject*>{walker.GetShield(), &walker, nullptr}) {
        AttackInfo blast = Battleground::Blast(walker.GetCentre(), 10, 12);
        blast.Source = AttackSource::Enemy;
        blast.SourceFaction = FactionType::Ulvek;
        const float before = walker.GetHP();
        AttackableObjectManager::ApplyDamage(blast, struck);
        EXPECT_NEAR(before - walker.GetHP(), 10, 1e-3);
    }
}

}  // namespace
}  // namespace shot_test
