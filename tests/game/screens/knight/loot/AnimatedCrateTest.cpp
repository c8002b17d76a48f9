/*
 * Plays pooled crates frame by frame in a small test world and checks how each type opens, how its
 * inner light behaves and what a reused crate still shows. The fixture loads an inactive crate as
 * the pool's source, and the tests draw their crates from it. A crate is given its type with Init
 * before Play, then world.Step moves it on until its opening progress reaches 1. Game time is
 * stopped throughout, so the opening has to advance without it.
 */
#include "game/screens/knight/loot/AnimatedCrate.h"

#include "engine/core/Time.h"
#include "engine/effects/ParticleEmitter.h"
#include "engine/render/Material.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/gamedata/rewards/RewardSystem.h"
#include "tests/support/ItemWorld.h"
#include "tests/support/TestGame.h"

namespace {

struct Crates : TestGame {
    Crates() {
        ZRPoolManager::Init();
        world.Load(
            R"(<object name="Source"><template src="loot/AnimatedCrate" name="Crate" active="false"/></object>)");
        world.Load(R"(<template src="audio/Audio"/>)");
        Time::SetScale(0);
    }
    AnimatedCrate& Take() { return *ZRPoolManager::AllocFromPool(world.Find("Source/Crate")).Get<AnimatedCrate>(); }
    // Seconds until it is open, and the most particles that flew.
    std::pair<float, int> Open(AnimatedCrate& crate, CrateModelType type) {
        crate.Init(type);
        crate.Play();
        std::pair<float, int> seen{0, 0};
        // Time is counted in steps of 1/60 s, so a crate that opens on its 90th step reports 1.5.
        // The 10-second cap ends the loop for one that never opens.
        for (; crate.GetOpeningProgress() < 1 && seen.first < 10; seen.first += 1 / 60.f) {
            world.Step();
            int particles = 0;
            for (const auto* emitter : crate.Object().FindChild("Effects")->GetAllBelow<ParticleEmitter>())
                particles += emitter->ParticleCount();
            // Keeps the peak of live particles in a single frame, not a running total.
            seen.second = std::max(seen.second, particles);
        }
        return seen;
    }
    static int IconsOf(const AnimatedCrate& crate) {
        int shown = 0;
        for (const SceneObject* icon : crate.Object().FindChild("Contents/Icons")->Children())
            shown += icon->IsActive();
        return shown;
    }
};

TEST_F(Crates, TheRarerOneOpensLongerAndBrighterWhileTheGameStandsStill) {
    using enum CrateModelType;
    // Starting from zero means even White must take some time and show a particle.
    std::pair<float, int> last{0, 0};
    for (const CrateModelType type : {White, Green, Blue, Purple, Orange, Red}) {
        const auto seen = Open(Take(), type);
        EXPECT_GT(seen.first, last.first) << EnumName(type);
        EXPECT_GT(seen.second, last.second) << EnumName(type);
        last = seen;
    }
}

TEST_F(Crates, TheLightInsideStaysOnBetweenHeavesInsteadOfFlashing) {
    constexpr float kLit = 0.5f;
    for (const CrateModelType type : EnumValues<CrateModelType>()) {
        AnimatedCrate& crate = Take();
        crate.Init(type);
        crate.Play();
        world.Step();
        // The first loop waits for the light to come on, the second for it to drop or the crate to
        // open. A dip before the end, or a light that never came on, leaves it unlit and fails.
        const SceneObject& light = *crate.Object().FindChild("Body/Leak");
        const auto isLit = [&] { return light.LocalScale().x > kLit; };
        while (!isLit() && crate.GetOpeningProgress() < 1) world.Step();
        while (isLit() && crate.GetOpeningProgress() < 1) world.Step();
        EXPECT_TRUE(isLit()) << EnumName(type);
    }
}

TEST_F(Crates, OneThatIsUsedAgainShowsNothingOfItsLastContents) {
    AnimatedCrate& crate = Take();
    Open(crate, CrateModelType::Red);
    crate.SetContentsWargear(*MakeItem(ItemSubType::Helm, 3));
    EXPECT_EQ(IconsOf(crate), 2);
    // Taken while the crate is still Red, to compare by identity after it becomes White.
    const auto paint = crate.Object().FindChild("Body/LidL")->Get<MeshRenderer>()->SharedMaterial(1);

    ZRPoolManager::ReturnToPool(crate.Object());
    // The checks below mean something only if the pool hands back the same crate.
    ASSERT_EQ(&Take(), &crate);
    crate.Init(CrateModelType::White);
    EXPECT_EQ(IconsOf(crate), 0);
    for (const char* parent : {"Body/Decor", "Effects"})
        for (const SceneObject* child : crate.Object().FindChild(parent)->Children()) EXPECT_FALSE(child->IsActive());
    EXPECT_EQ(crate.Object().FindChild("Body/LidL")->Get<MeshRenderer>()->SharedMaterial(1), paint)
        << "repainted, not copied";
    crate.SetContentsReward(RewardInstance("Gone", 0, 1, 1));
    EXPECT_EQ(IconsOf(crate), 0);
}

}  // namespace
