/*
 * Simulates a player's career over many sittings and checks that progress neither stalls nor runs
 * away. A sitting is four turns, a visit for free and bought supplies, and some work at the forge,
 * followed by twelve hours of waiting. A turn picks the next goal, lets the workshop equip the
 * knight for it, and plays that mission or a pastime by booking loot, experience and currency
 * directly. The workshop and the counters live in the fixture, so they run on through the restarts
 * between periods, while the game itself is saved and loaded.
 */
#include <fmt/ranges.h>

#include "engine/core/SharedRandom.h"
#include "engine/math/Math.h"
#include "engine/scene/SceneObject.h"
#include "game/combat/AttackableObject.h"
#include "game/gamedata/records/GameDataPatrol.h"
#include "game/gamedata/records/ScoreDefs.h"
#include "game/gamedata/rewards/FreeSupplyDropManager.h"
#include "game/gamedata/rewards/LootDef.h"
#include "game/gamedata/rewards/LootDrops.h"
#include "game/gamedata/rewards/SupplyDrop.h"
#include "game/gamedata/rewards/SupplyDropsData.h"
#include "game/gamedata/rewards/SupplyRun.h"
#include "game/mission/score/ScoreData.h"
#include "game/mission/scripting/Spawner.h"
#include "game/online/facade/ServerSettingsInterface.h"
#include "tests/game/gamedata/rewards/CareerWorkshop.h"
#include "tests/game/gamedata/rewards/RewardGame.h"

namespace {

// Within a sitting only the last loop of TakeTurn depends on this; everything else is the same for
// both players.
enum class Habit {
    Idle,  // goes to the forge when a mission asks for it, and once at the end of a sitting
    Keen,  // spends all ore there after every mission
};

// The balance of the game's data: a player who pays nothing plays four missions each morning and evening, wins all that
// the knight's gear lets it into, takes what is free, and spends gold on supply crates of middling price. No mission is
// fought: its length and its kills are about those of the automatic player.
struct Career : RewardGame, testing::WithParamInterface<Habit> {
    static constexpr int kMissionsASitting = 4;
    static constexpr float kMissionSeconds = 160, kPatrolSeconds = 255;
    // The unit is a spawnable's name, and PlayMission takes its loot and score from the object
    // found under it.
    struct Kills {
        const char* unit;
        int inAMission, inAPatrol;
    };
    // Adds up to 168 kills in a mission and 232 in a patrol.
    static constexpr Kills kKills[] = {{"UlvekGrunt", 150, 195},
                                       {"UlvekRocketeer", 8, 18},
                                       {"UlvekCaptain", 1, 2},
                                       {"UlvekWarbuggy", 8, 16},
                                       {"UlvekWalker", 1, 1}};

    // Needed after each restart as well as at the beginning. The intervals are set before the
    // manager that hands out the drops is loaded.
    void StartGame() {
        Hub();
        ServerSettingsInterface::Set("FreeSupplyDrops.UncommonTimeSpan", "8:0:0");
        ServerSettingsInterface::Set("FreeSupplyDrops.RareTimeSpan", "24:0:0");
        ServerSettingsInterface::Set("FreeSupplyDrops.EpicTimeSpan", "96:0:0");
        world.Load(R"(<object name="Free"><FreeSupplyDropManager/></object>)");
        world.Step(2);
    }

    // Of the missions that are open and not yet won, the one with the weakest enemies; none when there is no such.
    static GameDataChallenge* NextGoal() {
        GameDataChallenge* goal = nullptr;
        for (const auto& level : Hub().GetLevels())
            for (const auto& challenge : level->GetChallenges()) {
                if (challenge->IsPatrol() || challenge->IsPeriodicChallenge()) continue;
                if (!challenge->GetUnlocked() || challenge->GetBestStars() > 0) continue;
                // Strictly weaker, so among equals the first in the order of levels stays the
                // goal.
                if (!goal || challenge->GetEnemyLevel() < goal->GetEnemyLevel()) goal = challenge.get();
            }
        return goal;
    }

    // A patrol, or else the hardest that has been won.
    static GameDataChallenge& Pastime() {
        // The fallback, returned even when nothing has been won yet, so the result is always a
        // challenge.
        GameDataChallenge* replay = Level("RS01").GetChallenge(0);
        for (const auto& level : Hub().GetLevels()) {
            if (level->IsReadyPatrol()) return *level->GetPatrol();
            for (const auto& challenge : level->GetChallenges())
                if (!challenge->IsPatrol() && challenge->GetSpecialMissionType() == SpecialMissionType::None &&
                    challenge->GetBestStars() > 0 && challenge->GetEnemyLevel() > replay->GetEnemyLevel())
                    replay = challenge.get();
        }
        return *replay;
    }

    void TakeTurn(Habit habit) {
        GameDataChallenge* goal = NextGoal();
        // Repeats for as long as the workshop reports that it got something done.
        while (goal && workshop.WorkTowards(goal->GetEntryConditions())) {
        }
        const bool admitted = goal && CareerWorkshop::DressFor(goal->GetEntryConditions());
        ++missions;
        if (admitted) {
            int& longest = goal->IsStory() ? longestWaitForStory : longestWait;
            // Counts the missions between two first wins: if the last was mission 7 and this is
            // mission 10, the wait was 10 - 7 - 1 = 2. The exchange also records this mission as
            // the latest first win, for story and other missions alike.
            longest = std::max(longest, missions - std::exchange(lastFirstWin, missions) - 1);
        }
        PlayMission(admitted ? *goal : Pastime());

        // Crates first, so that scrapping already sees what was in them.
        workshop.OpenCrates();
        workshop.ScrapSurplus();
        // Nobody spends what is being saved for the next mission.
        while (habit == Habit::Keen && !IsSavingUp() && workshop.ImproveWeakest()) {
        }
    }

    // False when no goal is left, so the ore is free to spend once everything open has been won.
    static bool IsSavingUp() { return NextGoal() && !CareerWorkshop::DressFor(NextGoal()->GetEntryConditions()); }

    void PlayMission(GameDataChallenge& challenge) {
        // A level that has a patrol is treated as one from here on, whichever of its challenges
        // was passed in.
        GameDataPatrol* patrol = challenge.GetLevel().GetPatrol();
        if (patrol && patrol->NeedsRefresh()) patrol->Refresh();
        // Has to come before the enemy level is read, because loot, rewards and experience below
        // all use that number.
        if (patrol) patrol->SetAppropriateEnemyLevel();
        if (patrol) worstThreat = std::max(worstThreat, patrol->GetThreatLevel(true));
        const int level = challenge.GetEnemyLevel();
        const EChallengeType type = challenge.GetChallengeType();
        Hub().SetSelectedChallenge(&challenge);
        ScoreData::GetInstance().OnCheckpointReached("Main", 1);

        LootDrops::GetInstance().OnLevelStart(challenge);
        // Summed without regard to the enemies' level; the scale for that level is applied once,
        // in the call to GainXP.
        float killXP = 0;  // at level 1
        for (const Kills& kills : kKills) {
            const AttackableObject& unit = *Spawner::FindSpawnable(kills.unit)->Get<AttackableObject>();
            for (int i = 0; i < (patrol ? kills.inAPatrol : kills.inAMission); ++i) {
                Hub().GetInventory().AddItem(LootDrops::GetInstance().DoLootRoll(*unit.Loot, level));
                killXP += static_cast<float>(Hub().GetScoreDefs().Get(unit.ScoreDefID)->m_xp);
            }
        }
        const float seconds = patrol ? kPatrolSeconds : kMissionSeconds;
        Profile().Process(seconds);
        Pass(TimeSpan::FromSeconds(seconds));

        const int stars = patrol ? 1 : GameDataChallenge::kMaxStars;
        // Read before UpdateHighScore raises the best: a mission already won with full stars gives
        // 0 new ones.
        const int newStars = patrol ? 1 : stars - challenge.GetBestStars();
        Rewards().CreateRewardInstance("Mission_RepeatableReward", EnumName(type), level)->Open();
        if (patrol)
            Rewards().CreateRewardInstance("Patrol_Reward", "Patrol", level)->Open();
        else
            Profile().AddCurrency(challenge.CalcCurrencyRewardForStars(newStars, stars), ECurrencyType::Soft);
        if (SharedRandom::Value() < challenge.GetBonusItemDropChance()) {
            challenge.GetBonusItem()->Award(ItemCrateType::Bonus);
            // A patrol's looted count is left alone here.
            if (!patrol) challenge.IncBonusItemLootedCount();
        }
        GainXP(killXP * GameDataLevelling::GetEnemyScalingData(level).fKillXPScale +
               static_cast<float>(Hub().GetScoreDefs().CalculateMissionStarXP(type, newStars, stars, level)));

        if (patrol)
            patrol->UpdatePatrolResult(true);
        else
            challenge.UpdateHighScore(1000, stars);
        // Runs after the result is booked, since unlocking has to see the new stars. Levels come
        // before the challenges and patrols in them.
        GameDataUnlocking::UpdateChapterAndLevelUnlocking();
        GameDataUnlocking::UpdateChallengeUnlocking();
        GameDataUnlocking::UpdatePatrolUnlocking();
    }

    static void GainXP(float xp) {
        const int before = Profile().GetCurrentLevel();
        // The share falls with the level held before the gain: at level 20, 1000 points count as
        // 0.8 * 0.5 * 1000 = 400.
        Profile().AddXPAndCheckForLevelUp(Math::TruncateToInt((1 - static_cast<float>(before) / 100) * 0.5f * xp));
        // One gain may pass several levels, and each pays: from 3 to 5 there are rewards for 4 and
        // 5. A level without a reward of its own gets the default.
        for (int level = before + 1; level <= Profile().GetCurrentLevel(); ++level) {
            const RewardPtr own = Rewards().CreateRewardInstance("LevelUpGold", std::to_string(level), level);
            (own ? own : Rewards().CreateRewardInstance("LevelUpGold", "Default", level))->Open();
        }
    }

    void FetchSupplies() {
        if (Hub().IsFeatureUnlocked(FeatureAccess::SupplyRun) && SupplyRun::CanReset(SingleCrateScreen::SupplyRun)) {
            SupplyRun::Reset(SingleCrateScreen::SupplyRun);
            RewardList offer;
            // The whole offer of six is built first, because the winning index is drawn from the
            // list.
            for (int position = 0; position < 6; ++position)
                offer.push_back(SupplyRun::GetReward(position, SupplyRun::kOwnSeed, SingleCrateScreen::SupplyRun));
            offer.at(SupplyRun::GetRandomRewardIndex_SupplyRun(offer))->Award(ItemCrateType::Bonus);
            SupplyRun::SetNextFreeSalvage();
        }
        const std::vector<const PremiumCrate*> onSale = SupplyDrop::GetAvailableCrates();
        for (const PremiumCrate* crate : onSale) {
            // Asked anew for each crate, as the first one awarded may end the gift. A gift skips
            // the claim, so it does not use up a free drop; for other crates a claim that returns
            // anything but 0 means there is none to have yet.
            const bool gift = !SupplyDrop::IsFTUECompleted() && SupplyDrop::IsFirstPremiumCrateFree(*crate);
            if (!gift && FreeSupplyDropManager::Instance()->ClaimFreeSupplyDrop(
                             static_cast<SupplyDropType>(crate->ItemQuality)) != 0)
                continue;
            SupplyDrop::AwardRewards(*crate, 0, true);
            Profile().SetPurchasedFirstPremiumCrate();
            ++freeDrops;
        }
        // The middle of the list, rounded up: the third of five, and also the third of four. At
        // most one is bought in a sitting.
        const PremiumCrate* wanted = onSale.empty() ? nullptr : onSale[onSale.size() / 2];
        if (wanted && Profile().GetCurrency(ECurrencyType::Hard) >= wanted->PremiumPacks.at(0).Cost) {
            Profile().SubtractCurrency(wanted->PremiumPacks[0].Cost, ECurrencyType::Hard);
            SupplyDrop::AwardRewards(*wanted, 0, false);
            ++boughtDrops;
        }
        world.Step();
    }

    void PlaySitting(Habit habit) {
        for (int mission = 0; mission < kMissionsASitting; ++mission) TakeTurn(habit);
        FetchSupplies();
        // A second round, for what the supplies have just brought.
        workshop.OpenCrates();
        workshop.ScrapSurplus();
        if (!IsSavingUp()) workshop.ImproveWeakest();
        Pass(TimeSpan::FromHours(12));
    }

    // Ore in hand plus ore already spent, so the difference between two readings is income even if
    // all of it went to the forge: 100 + 900 and later 50 + 1450 make 500 earned.
    int OreEarned() const { return Profile().GetCurrency(ECurrencyType::Soft) + workshop.GetTally().oreSpent; }

    CareerWorkshop workshop;
    int missions = 0;
    int freeDrops = 0;
    int boughtDrops = 0;
    int lastFirstWin = 0;         // its number among the missions
    int longestWaitForStory = 0;  // missions in a row that were played because the next new one was out of reach
    int longestWait = 0;
    int worstThreat = 0;  // of a patrol, from 0 to 4
};

TEST_P(Career, NothingStallsAndNothingExplodes) {
    // Eight periods of ten sittings with four missions each are 320 missions in about forty days.
    constexpr int kPeriods = 8;
    constexpr int kSittings = 10;  // in a period
    SharedRandom::Seed(1);         // the bounds below leave room for any other
    StartGame();
    ASSERT_TRUE(world.TakeErrors().empty()) << "with damaged data the forge may be free, and the player never leave it";
    Win("FD01");
    const CareerWorkshop::Tally& tally = workshop.GetTally();
    std::string table = "missions level stars  gear  par income    ore  gold crafts upgrades scrapped drops  crates\n";
    for (int period = 1; period <= kPeriods; ++period) {
        SCOPED_TRACE(period);
        const int levelBefore = Profile().GetCurrentLevel();
        const int oreBefore = OreEarned();
        const int gearBefore = Profile().GetPlayerKnightGearScore();
        for (int sitting = 0; sitting < kSittings; ++sitting) PlaySitting(GetParam());
        // Play goes on from the saved game, so whatever a save fails to keep would show in the
        // next period's figures.
        SaveAndRestart();
        StartGame();

        // Par is a whole knight of Superior items at the player's level; income is in Common crafts a mission.
        const int level = Profile().GetCurrentLevel();
        const int gear = Profile().GetPlayerKnightGearScore();
        const int par =
            static_cast<int>(kWornSlots.size()) * InventoryItem::CalcGearScore(level, ItemQuality::Superior);
        // With 60000 ore earned, a craft at 1000 and 40 missions, the income is 1.5. The price is
        // that of the level reached at the end of the period, and the list starts at level 1.
        const float income = static_cast<float>(OreEarned() - oreBefore) / Tuning().CrBase.SCG.at(level - 1) /
                             (kSittings * kMissionsASitting);
        table += fmt::format("{:8} {:5} {:5} {:5} {:4} {:6.1f} {:6} {:5} {:6} {:8} {:8} {:3}+{}  {}\n", missions, level,
                             GameDataUnlocking::GetCurrentTotalStars(), gear, par, income,
                             Profile().GetCurrency(ECurrencyType::Soft), Profile().GetCurrency(ECurrencyType::Hard),
                             tally.crafts, tally.upgrades, tally.scrapped, freeDrops, boughtDrops,
                             fmt::join(tally.crates, " "));
        EXPECT_GT(level, levelBefore);
        EXPECT_GT(gear, gearBefore);
        // Gear must stay between par and twice par in each period: with a par of 700, from 701 to
        // 1399.
        EXPECT_GT(gear, par);
        EXPECT_LT(gear, par * 2);
        EXPECT_GT(income, 1);
        EXPECT_LT(income, 3);
    }
    fmt::print("{}campaign won after {} missions; longest wait {} for a story mission, {} for another\n", table,
               lastFirstWin, longestWaitForStory, longestWait);

    EXPECT_LE(longestWaitForStory, 2);
    EXPECT_LE(longestWait, 20);
    EXPECT_LE(worstThreat, 2);
    // Chapter 0 is left out; in the others no star may be missing, which takes a win with full
    // stars in each mission that counts.
    for (int chapter = 1; chapter < Hub().GetNumChapters(); ++chapter)
        EXPECT_EQ(GameDataUnlocking::GetCurrentStarsInChapter(chapter),
                  GameDataUnlocking::GetMaxPossibleStarsInChapter(chapter));
    EXPECT_TRUE(Hub().IsFeatureUnlocked(FeatureAccess::Multiplayer));
    EXPECT_LT(Profile().GetCurrentLevel(), GameDataLevelling::GetPlayerLevelCap());
    // More than 80 in all, so on average above one free drop a sitting.
    EXPECT_GT(freeDrops, kPeriods * kSittings);
    EXPECT_GT(boughtDrops, 0);
    EXPECT_LT(tally.scrapped, 7 * missions) << "the hold fills faster than anybody would care to empty it";
    // Crates must get scarcer towards the higher indices, with the last step the steepest.
    EXPECT_GT(tally.crates[2], tally.crates[3]);
    EXPECT_GT(tally.crates[3], 3 * tally.crates[4]);
}

// The names become part of the test names, so they must be different and made of letters, digits
// or underscores.
INSTANTIATE_TEST_SUITE_P(Players, Career, testing::Values(Habit::Idle, Habit::Keen),
                         [](const auto& info) { return info.param == Habit::Idle ? "Idle" : "Keen"; });

}  // namespace
