/*
 * Checks the small runtime helpers one by one: random numbers, weighted choice, maths, splines,
 * per-frame work, layers, object search, stream copying and object pools. Many expectations are
 * exact values, so a change of algorithm shows up even where the new results look just as
 * reasonable. Tests that depend on frames or scene objects build their own world and step it by
 * hand. The pool tests share a fixture that registers a probe component and initialises the pool
 * manager before anything is taken.
 */
#include <gmock/gmock.h>

#include <sstream>
#include <thread>

#include "engine/core/Time.h"
#include "engine/data/ClassRegistry.h"
#include "engine/scene/Template.h"
#include "game/foundation/runtime/LayerHelper.h"
#include "game/foundation/runtime/RealTime.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/runtime/ZRCatmullRomSpline.h"
#include "game/foundation/runtime/ZRExtensionMethods.h"
#include "game/foundation/runtime/ZRGameUpdate.h"
#include "game/foundation/runtime/ZRMath.h"
#include "game/foundation/runtime/ZRPool.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/foundation/runtime/ZRPoolable.h"
#include "game/foundation/runtime/ZRProbability.h"
#include "game/foundation/runtime/ZRRandom.h"
#include "tests/support/TestWorld.h"

namespace runtime_test {

using testing::ElementsAre;

TEST(ZRRandom, DrawsTheSequenceThatSavedSeedsRelyOn) {
    ZRRandom plain(1);
    for (const uint32_t expected : {279470273u, 1196210100u, 1795977874u}) EXPECT_EQ(plain.Next(), expected);
    EXPECT_EQ(ZRRandom(1).Range(0, 1000), 273);
    // Swapped bounds are not put in order. From the same first draw, Range(0, 6) gives 4 and
    // Range(6, 0) gives 6 + 4 = 10, which lies outside both bounds.
    EXPECT_EQ(ZRRandom(1).Range(0, 6), 4);
    EXPECT_EQ(ZRRandom(1).Range(6, 0), 10);
    // The first draw as a fraction of the 32-bit range: 279470273 / 4294967296 is about 0.0650692.
    EXPECT_NEAR(ZRRandom(1).Range(0.f, 1.f), 0.0650692f, 1e-7f);

    ZRRandom mixed(123456, true);
    // Draws from a copy, so mixed itself does not advance and the five numbers below are still its
    // first. Mixing turns the seed 123456 into the same state as the plain seed 339234866.
    EXPECT_EQ(ZRRandom(mixed).Next(), ZRRandom(339234866).Next());
    for (const int expected : {5, 6, 4, 8, 3}) EXPECT_EQ(mixed.Range(0, 10), expected);

    ZRRandom empty(1);
    // An empty range returns its bound but still uses up a draw, so the next number is the second
    // of the sequence for seed 1. Skipping that draw would shift everything that follows.
    EXPECT_EQ(empty.Range(5, 5), 5);
    EXPECT_EQ(empty.Next(), 1196210100u);
}

TEST(ZRProbability, ChoosesByWeightAndAlwaysChoosesWhenItCan) {
    TestWorld world;
    int chosen[4] = {};
    for (int i = 0; i < 5000; ++i) ++chosen[ZRProbability::Random(std::array{0.7f, 0.1f, 0.f, 0.2f})];
    // Of 5000 draws, 0.7 should take 3500 and 0.1 should take 500. The margins are more than four
    // standard deviations wide (about 32 and 21), so chance alone hardly ever fails the test.
    EXPECT_NEAR(chosen[0], 3500, 150);
    EXPECT_NEAR(chosen[1], 500, 100);
    EXPECT_EQ(chosen[2], 0);

    // So small that every draw lies above the sum.
    for (int i = 0; i < 50; ++i) EXPECT_EQ(ZRProbability::Random(std::array{1e-20f, 0.f}), 0);
    EXPECT_EQ(ZRProbability::Random(std::span<const float>()), -1);
}

TEST(ZRMath, RoundsCountsAsAPlayerLikesThem) {
    // The step grows with the count: 123 moves by 2 to 125, while 12345 moves by 95 to 12250.
    const std::pair<float, int> cases[] = {{9.6f, 10}, {37, 36},   {39, 40},     {123, 125},
                                           {201, 200}, {225, 220}, {4975, 5000}, {12345, 12250}};
    for (const auto& [count, nice] : cases) EXPECT_EQ(ZRMath::RoundToNiceFriendlyInt(count), nice) << count;
}

TEST(ZRMath, BearsWrapsAndEmptyRanges) {
    EXPECT_FLOAT_EQ(ZRMath::XZAngleBetweenVectors({1, 0, 0}, {0, 0, 1}), 90);
    // The two directions lie 0.001 radians to either side of the negative x axis, where the angle
    // jumps from 180 to -180. The result must be the small gap of 0.002 radians, about 0.115
    // degrees, and not nearly 360.
    EXPECT_NEAR(ZRMath::XZAngleBetweenVectors({-1, 0, 0.001f}, {-1, 0, -0.001f}), 0.115f, 0.01f);
    EXPECT_EQ(ZRMath::BounceIn(1), 1);
    // An empty range acts as a step instead of dividing by zero: a value below it gives 0, a value
    // on it gives 1.
    EXPECT_EQ(ZRMath::UnLerp(2, 2, 1), 0);
    EXPECT_EQ(ZRMath::UnLerp(2, 2, 2), 1);
    EXPECT_EQ(MathUtil::ConvertRangeFloat(15, 0, 10, 0, 100), 100);
    // With an empty source range the start of the target range comes back; the line before shows
    // that values past the end are clamped.
    EXPECT_EQ(MathUtil::ConvertRangeFloat(15, 3, 3, 7, 100), 7);

    const Vec3 points[] = {{0, 0, 0}, {10, 0, 0}, {5, 4, 0}, {5, -1, 3}};
    const Vec4 sphere = ZRMath::ComputeBoundingSphere(points);
    for (const Vec3& point : points) EXPECT_LE(glm::distance(point, Vec3(sphere)), sphere.w + 1e-3f);
    // Two of the points are 10 apart, so no sphere can be smaller than radius 5. The bound keeps
    // the result reasonably tight, as a huge sphere would pass the containment check too.
    EXPECT_LT(sphere.w, 6.5f);
}

TEST(ZRCatmullRomSpline, PassesThroughItsInnerPointsEvenWhereSomeCoincide) {
    ZRCatmullRomSpline spline;
    spline.InitCatmullRom({-1, 0, 0}, {0, 0, 0}, {1, 1, 0}, {2, 1, 0});
    // For y the points are 0, 0, 1, 1, so at t = 0.25 the curve gives 0.5 * (t + 3t² - 2t³) = 0.5
    // * 0.40625 = 0.203125.
    EXPECT_EQ(spline.Eval(0.25f), Vec3(0.25f, 0.203125f, 0));
    // Coinciding points make a knot interval of zero length, which centripetal spacing would
    // otherwise divide by. First the outer pair coincides, then the inner pair, where the whole
    // segment shrinks to one point.
    spline.InitCentripetalCR({0, 0, 0}, {0, 0, 0}, {4, 0, 3}, {9, 1, 3});
    EXPECT_LT(glm::distance(spline.Eval(1), Vec3(4, 0, 3)), 1e-5f);
    spline.InitCentripetalCR({0, 0, 0}, {1, 0, 0}, {1, 0, 0}, {2, 0, 0});
    EXPECT_NEAR(spline.Eval(0.5f).x, 1, 1e-5f);
}

TEST(ZRGameUpdate, RunsHandedOverWorkOnceAndBeforeItsHandlers) {
    TestWorld world;
    world.Load("<object><ZRGameUpdate/></object>");
    std::string order;
    Subscription handler;
    // Joined at once, so the work from the other thread is queued before b.
    std::thread([&] { ZRGameUpdate::RunOnMainThread([&] { order += 'a'; }); }).join();
    ZRGameUpdate::RunOnMainThread([&] {
        order += 'b';
        handler = ZRGameUpdate::OnUpdate().Listen([&] { order += 'h'; });
        ZRGameUpdate::RunOnMainThread([&] { order += 'c'; });
    });
    world.Step(3);
    // The first frame runs a and b, then the handler that b has just added. Work queued while the
    // queue is being run waits for the next frame, so c comes in the second, again before the
    // handler; the third has only the handler.
    EXPECT_EQ(order, "abhchh");
}

TEST(ZRGameUpdate, ADelayRunsOutInRealTimeAndOnlyOnceItIsExceeded) {
    TestWorld world;
    world.Load("<object><ZRGameUpdate/></object>");
    Time::SetScale(0);
    EXPECT_EQ(RealTime::deltaTime(), 0);
    std::vector<float> ranAt;
    ZRGameUpdate::In(1, [&] { ranAt.push_back(RealTime::time()); });
    for (int frame = 0; frame < 8; ++frame) world.GetEngine().Step(0.25f);
    // After four frames exactly one second has passed, which is not yet more than the delay, so
    // the call comes in the fifth.
    EXPECT_THAT(ranAt, ElementsAre(1.25f));
    EXPECT_EQ(RealTime::deltaTime(), 0.25f);
}

TEST(LayerHelper, EachSideShootsAtItsOwnLayers) {
    TestWorld world;
    // Must stand before the masks are asked for: the player's layer reads 0 until then and has its
    // real value afterwards, as the last line shows.
    EXPECT_EQ(LayerHelper::GetPlayerLayer(), 0);
    const std::pair<AttackSource, const char*> cases[] = {
        {AttackSource::Player, "Default|Hitbox - Scenery|Hitbox - SmallHumanoid|Hitbox - Vehicle"},
        {AttackSource::Environment, "Default|Hitbox - SmallHumanoid|Hitbox - Vehicle"},
        {AttackSource::NPCKnight, "Default|Hitbox - Player|Hitbox - Scenery|Hitbox - Vehicle"},
    };
    for (const auto& [source, layers] : cases)
        EXPECT_EQ(FormatValue(LayerHelper::GetLayerMaskForAttack(source)), layers);
    EXPECT_EQ(Layers::Name(LayerHelper::GetPlayerLayer()), "Hitbox - Player");
}

TEST(SceneUtil, SearchesEachChildsTreeBeforeTheNextChild) {
    TestWorld world;
    SceneObject& root = world.Load(R"(
        <object name="Muzzle"><object name="Arm"><object name="LeftMuzzle"/></object><object name="Muzzle"/></object>)");
    // A partial match finds LeftMuzzle deep in the first child before the second child, whose name
    // fits exactly. The root is called Muzzle too, but neither search returns it.
    EXPECT_EQ(SceneUtil::FindChildObjectRecursive(root, "Muzzle", true)->Name(), "LeftMuzzle");
    EXPECT_EQ(SceneUtil::FindChildObjectRecursive(root, "Muzzle", false), &root.Child(1));
}

TEST(ZRExtensionMethods, CopiesStreamsAndLeavesTheSourceWhereItWas) {
    std::istringstream source(std::string(600, 'a') + "rest");
    source.seekg(600);
    std::ostringstream rest, all;
    ZRExtensionMethods::CopyTo(source, all, CopyFlags::All);
    // Yields only the four characters after position 600, which works because the full copy before
    // it has put the read position back.
    ZRExtensionMethods::CopyTo(source, rest, CopyFlags::FromCurrentPos);
    EXPECT_EQ(all.str(), source.str());
    EXPECT_EQ(rest.str(), "rest");
    char small[8];
    // The four characters left would fit into eight bytes, so it is the length of the whole stream
    // that is measured here.
    EXPECT_THROW(ZRExtensionMethods::CopyTo(source, small), std::length_error);
    EXPECT_TRUE(StringExtensionMethods::Contains("Рыцарь", "РЫЦ", StringComparison::OrdinalIgnoreCase));
}

// A probe that notes its path at the moment it is taken, which shows whether naming and parenting
// are done before the callback runs, and counts its returns.
struct Shell : ZRPoolable {
    static void Describe(Fields<Shell>& f) { f.Base<ZRPoolable>(); }
    void OnAllocFromPool() override { takenAt.push_back(Object().Path()); }
    void OnReturnToPool() override { ++returns; }
    std::vector<std::string> takenAt;
    int returns = 0;
};

struct Pools : testing::Test {
    Pools() {
        ClassRegistry::Add<Shell>("Shell");
        world.AddFile("templates/Shell.template", "<object><Shell/></object>");
        shell = Template::Find("Shell");
        ZRPoolManager::Init();
    }
    SceneObject& Take() {
        return ZRPoolManager::AllocFromPool(*shell, ZRPoolManager::EObjectType::Projectile, {1, 2, 3}, {});
    }

    TestWorld world;
    SceneObject* shell;
};

TEST_F(Pools, HandOutFirstWhatCameBackFirst) {
    SceneObject& first = Take();
    SceneObject& second = Take();
    EXPECT_THAT(second.Get<Shell>()->takenAt, ElementsAre("/[PoolManager]/[Active Projectiles]/Shell [Inst #1]"));
    EXPECT_EQ(second.Position(), Vec3(1, 2, 3));

    // second is handed back twice. Its callback count reaches 2, yet the pool holds two free
    // objects and not three, so one instance cannot be given to two takers.
    for (SceneObject* instance : {&second, &first, &second}) ZRPoolManager::ReturnToPool(*instance);
    EXPECT_EQ(second.Get<Shell>()->returns, 2);
    EXPECT_EQ(ZRPoolManager::GetPool(*shell)->GetFreeCount(), 2);
    // Filling up to three adds a new instance behind the two that were returned, so those still
    // come out first, in the order of their return.
    ZRPoolManager::InitPool(*shell, 3);
    EXPECT_EQ(&Take(), &second);
    EXPECT_EQ(&Take(), &first);
    EXPECT_EQ(Take().Name(), "Shell [Inst #2]");
    EXPECT_TRUE(first.IsActiveInHierarchy());
}

TEST_F(Pools, KeepTemplatesOfOneNameApart) {
    world.AddFile("templates/heavy/Shell.template", "<object tag='heavy'><Shell/></object>");
    // Leaves a free plain shell behind. A pool looked up by name alone would hand it out for the
    // heavy template.
    ZRPoolManager::ReturnToPool(Take());
    EXPECT_EQ(ZRPoolManager::AllocFromPool(*Template::Find("heavy/Shell")).Tag(), "heavy");
    EXPECT_THAT(world.TakeWarnings(), ElementsAre(testing::HasSubstr("also named Shell")));

    // An object that never came from a pool is accepted by its name and joins the free shell
    // returned above, which makes two.
    ZRPoolManager::ReturnToPool(world.Load("<object name='Shell'><Shell/></object>"));
    EXPECT_EQ(ZRPoolManager::GetPool(*shell)->GetFreeCount(), 2);
}

TEST_F(Pools, DestroyWhatHasNoPlaceToGoBackTo) {
    const Ref<SceneObject> orphan = &Take();
    const Ref<SceneObject> plain = &SceneObject::Create("Rock");
    ZRPoolManager::RemovePool(*shell);
    // Taking again after the removal sets up a new pool for the template, but the orphan belonged
    // to the old one and is destroyed all the same.
    const Ref<SceneObject> inUse = &Take();
    ZRPoolManager::ReturnToPool(*orphan);
    ZRPoolManager::ReturnToPool(*plain);
    world.Step();
    EXPECT_TRUE(!orphan && !plain && inUse);

    // Initialising again destroys even the objects still in use and starts the numbering over at
    // 0.
    ZRPoolManager::Init();
    world.Step();
    EXPECT_FALSE(inUse);
    EXPECT_EQ(Take().Name(), "Shell [Inst #0]");
}

}  // namespace runtime_test
