/*
 * Checks how effects on worn items turn into the percentages that the rest of the game reads from
 * the ItemEffects singleton. Items are worn through an ItemWorld, triggers and elapsed time are
 * fed in by hand, and the strength is read back after each step. Effect values on items count in
 * hundredths of a percent, so 1000 means 0.1.
 */
#include "game/items/ItemEffects.h"

#include <gtest/gtest.h>

#include <map>

#include "engine/core/SharedRandom.h"
#include "game/foundation/runtime/ZRRandom.h"
#include "tests/support/ItemWorld.h"

namespace {

ItemPtr ItemWithEffect(ItemSubType subType, EItemEffectType effect, float value) {
    return MakeItem(subType, {.m_fEffectValue = value, .m_eEffectType = effect});
}

// Far more often than any effect needs to fire.
void RaiseOften(EItemEffectTrigger trigger) {
    // Firing is a matter of chance, so one trigger would prove nothing either way.
    for (int i = 0; i < 500; ++i) ItemEffects::GetInstance().OnTriggerEvent(trigger);
}

}  // namespace

TEST(ItemEffects, ATriggeredEffectPoolsRunsAndRests) {
    ItemWorld world;
    world.Give(ItemWithEffect(ItemSubType::Helm, EItemEffectType::DamageIncrease, 1000));
    world.Give(ItemWithEffect(ItemSubType::Legs, EItemEffectType::DamageIncrease, 500));
    ItemEffects& effects = ItemEffects::GetInstance();
    const auto strength = [&] { return effects.GetItemEffectPercentage(EItemEffectType::DamageIncrease); };

    // A damage effect listens for kills, so no number of blocks starts it.
    RaiseOften(EItemEffectTrigger::OnBlock);
    EXPECT_EQ(strength(), 0);
    RaiseOften(EItemEffectTrigger::OnKill);
    effects.Process(2.5f);
    // The two items pool to (1000 + 500) / 10000, and 500 triggers do not stack it any higher.
    EXPECT_FLOAT_EQ(strength(), 0.15f);
    // The run is over after three seconds in all.
    effects.Process(0.5f);
    EXPECT_EQ(strength(), 0);
    effects.Process(5.5f);
    // With 5.5 seconds of rest behind it, the effect still refuses to start. Half a second more
    // makes it ready.
    RaiseOften(EItemEffectTrigger::OnKill);
    EXPECT_EQ(strength(), 0);
    effects.Process(0.5f);
    RaiseOften(EItemEffectTrigger::OnKill);
    EXPECT_FLOAT_EQ(strength(), 0.15f);
}

TEST(ItemEffects, ALiveryAddsToAnEffectThatIsAlwaysOn) {
    ItemWorld world;
    ItemEffects& effects = ItemEffects::GetInstance();
    world.Give(ItemWithEffect(ItemSubType::Helm, EItemEffectType::BonusDamageVsZovov, 2000));
    // This effect needs no trigger and does not run out, however much time passes.
    effects.Process(100);
    EXPECT_FLOAT_EQ(effects.GetItemEffectPercentage(EItemEffectType::BonusDamageVsZovov), 0.2f);

    world.knight.ApplySpecialLivery("LP49");
    // The livery's share is read with the worn items, so the totals are worked out again here. Its
    // bonus is in whole percent, hence the division by 100 below.
    effects.RecalcStats(world.knight.GetEquippedItems());
    EXPECT_FLOAT_EQ(effects.GetItemEffectPercentage(EItemEffectType::BonusDamageVsZovov),
                    0.2f + WargearDatabase::GetInstance()->GetLivery("LP49")->m_bonusStatPercentage / 100);
}

TEST(ItemEffects, ASeedFixesThePickWhichFollowsTheRarities) {
    TestWorld world;
    const ItemEffects& effects = ItemEffects::GetInstance();
    std::map<EItemEffectType, int> picks;
    for (uint32_t seed = 1; seed <= 8700; ++seed) {
        const ZRRandom source(seed);
        const EItemEffectType picked = effects.GetRandomEffect(&source);
        // The source is const and cannot advance, so asking twice has to give the same pick.
        ASSERT_EQ(effects.GetRandomEffect(&source), picked);
        ++picks[picked];
    }
    ASSERT_EQ(picks.size(), 9u);
    // The rarities add up to 8.7, so 8700 seeds give each effect about 1000 picks per point of
    // rarity. The seeds are fixed, so the counts do not vary between runs.
    for (const auto& [type, count] : picks) EXPECT_NEAR(count, effects.GetEffect(type)->GetStatRarity() * 1000, 120);
}
