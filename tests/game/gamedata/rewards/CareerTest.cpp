#include <fmt/format.h>

#include "engine/assets/Assets.h"
#include "engine/core/SharedRandom.h"
#include "engine/math/Math.h"
#include "game/gamedata/records/GameDataPatrol.h"
#include "game/gamedata/records/ScoreDefs.h"
#include "game/gamedata/rewards/FreeSupplyDropManager.h"
#include "game/gamedata/rewards/LootDef.h"
#include "game/gamedata/rewards/LootDrops.h"
#include "game/gamedata/rewards/SupplyDrop.h"
#include "game/gamedata/rewards/SupplyDropsData.h"
#include "game/gamedata/rewards/SupplyRun.h"
#include "game/items/knight/WargearDatabase.h"
#include "game/mission/ScoreData.h"
#include "game/online/ServerSettingsInterface.h"
#include "tests/game/gamedata/rewards/RewardGame.h"

namespace {

// The balance of the game's data: a player who pays nothing plays four missions each morning and evening, wins them
// all, takes what is free, and spends gold on supply crates of middling price.
struct Career : RewardGame {
    static constexpr float kMissionSeconds = 150;
    static constexpr float kKillXP = 100;  // of a whole mission at level 1
    static constexpr std::pair<const char*, int> kKills[] = {
        {"loot/Infantry", 45}, {"loot/Vehicle", 8}, {"loot/Champion", 1}};

    void StartGame() {
        Hub();
        ServerSettingsInterface::Set("FreeSupplyDrops.UncommonTimeSpan", "08:00:00");
        ServerSettingsInterface::Set("FreeSupplyDrops.RareTimeSpan", "1.00:00:00");
        ServerSettingsInterface::Set("FreeSupplyDrops.EpicTimeSpan", "4.00:00:00");
        world.Load(R"(<object name="Free"><FreeSupplyDropManager/></object>)");
        world.Step(2);
    }

    // Something new that is within reach, else a patrol, else the hardest that is within reach once more.
    static GameDataChallenge& ChooseMission() {
        GameDataChallenge* patrol = nullptr;
        GameDataChallenge* replay = Level("RS01").GetChallenge(0);
        for (const auto& level : Hub().GetLevels()) {
            if (level->GetPatrol()) {
                if (level->IsReadyPatrol()) patrol = level->GetPatrol();
                continue;
            }
            for (const auto& challenge : level->GetChallenges()) {
                const bool withinReach = challenge->GetEnemyLevel() <= Profile().GetCurrentLevel() + 2;
                if (!challenge->GetUnlocked() || challenge->IsPeriodicChallenge() || !withinReach) continue;
                if (challenge->GetBestStars() == 0) return *challenge;
                if (challenge->GetEnemyLevel() > replay->GetEnemyLevel()) replay = challenge.get();
            }
        }
        return patrol ? *patrol : *replay;
    }

    void PlayMission(GameDataChallenge& challenge) {
        GameDataPatrol* patrol = challenge.GetLevel().GetPatrol();
        if (patrol && patrol->NeedsRefresh()) patrol->Refresh();
        if (patrol) patrol->SetAppropriateEnemyLevel();
        const int level = challenge.GetEnemyLevel();
        const EChallengeType type = challenge.GetChallengeType();
        Hub().SetSelectedChallenge(&challenge);
        WargearDatabase::UpdateItemSubTypeUnlocking(false);
        ScoreData::GetInstance().m_checkpointIndex = 1;

        LootDrops::GetInstance().OnLevelStart(challenge);
        for (const auto& [enemy, count] : kKills)
            for (int i = 0; i < count; ++i)
                Hub().GetInventory().AddItem(LootDrops::GetInstance().DoLootRoll(*Assets::Load<LootDef>(enemy), level));
        Profile().Process(kMissionSeconds);
        Pass(TimeSpan::FromSeconds(kMissionSeconds));

        const int stars = patrol ? 1 : GameDataChallenge::kMaxStars;
        const int newStars = patrol ? 1 : stars - challenge.GetBestStars();
        Rewards().CreateRewardInstance("Mission_RepeatableReward", EnumName(type), level)->Open();
        if (patrol)
            Rewards().CreateRewardInstance("Patrol_Reward", "Patrol", level)->Open();
        else
            Profile().AddCurrency(challenge.CalcCurrencyRewardForStars(newStars, stars), ECurrencyType::Soft);
        if (SharedRandom::Value() < challenge.GetBonusItemDropChance()) {
            challenge.GetBonusItem()->Award(ItemCrateType::Bonus);
            if (!patrol) challenge.IncBonusItemLootedCount();
        }
        GainXP(kKillXP * GameDataLevelling::GetEnemyScalingData(level).fKillXPScale +
               static_cast<float>(Hub().GetScoreDefs().CalculateMissionStarXP(type, newStars, stars, level)));

        if (patrol)
            patrol->UpdatePatrolResult(true);
        else
            challenge.UpdateHighScore(1000, stars);
        GameDataUnlocking::UpdateChapterAndLevelUnlocking();
        GameDataUnlocking::UpdateChallengeUnlocking();
        GameDataUnlocking::UpdatePatrolUnlocking();
    }

    static void GainXP(float xp) {
        const int before = Profile().GetCurrentLevel();
        Profile().AddXPAndCheckForLevelUp(Math::TruncateToInt((1 - static_cast<float>(before) / 100) * 0.5f * xp));
        for (int level = before + 1; level <= Profile().GetCurrentLevel(); ++level) {
            const RewardPtr own = Rewards().CreateRewardInstance("LevelUpGold", std::to_string(level), level);
            (own ? own : Rewards().CreateRewardInstance("LevelUpGold", "Default", level))->Open();
        }
    }

    void FetchSupplies() {
        if (Hub().IsFeatureUnlocked(FeatureAccess::SupplyRun) && SupplyRun::CanReset(SingleCrateScreen::SupplyRun)) {
            SupplyRun::Reset(SingleCrateScreen::SupplyRun);
            RewardList offer;
            for (int position = 0; position < 6; ++position)
                offer.push_back(SupplyRun::GetReward(position, SupplyRun::kOwnSeed, SingleCrateScreen::SupplyRun));
            offer.at(SupplyRun::GetRandomRewardIndex_SupplyRun(offer))->Award(ItemCrateType::Bonus);
            SupplyRun::SetNextFreeSalvage();
        }
        const std::vector<const PremiumCrate*> onSale = SupplyDrop::GetAvailableCrates();
        for (const PremiumCrate* crate : onSale) {
            const bool gift = !SupplyDrop::IsFTUECompleted() && SupplyDrop::IsFirstPremiumCrateFree(*crate);
            if (!gift && FreeSupplyDropManager::Instance()->ClaimFreeSupplyDrop(
                             static_cast<SupplyDropType>(crate->ItemQuality)) != 0)
                continue;
            SupplyDrop::AwardRewards(*crate, 0, true);
            Profile().SetPurchasedFirstPremiumCrate();
            ++freeDrops;
        }
        const PremiumCrate* wanted = onSale.empty() ? nullptr : onSale[onSale.size() / 2];
        if (wanted && Profile().GetCurrency(ECurrencyType::Hard) >= wanted->PremiumPacks.at(0).Cost) {
            Profile().SubtractCurrency(wanted->PremiumPacks[0].Cost, ECurrencyType::Hard);
            SupplyDrop::AwardRewards(*wanted, 0, false);
            ++boughtDrops;
        }
        world.Step();
    }

    void CountAndClearCrates() {
        OpenAllPending();
        for (const ItemPtr& crate : Hub().GetInventory().GetAllCrates()) {
            ++crates.at(static_cast<size_t>(crate->GetQuality()));
            Hub().GetInventory().RemoveItem(crate);
        }
        Hub().GetInventory().UpdateLimitStatus();
    }

    std::array<int, 6> crates{};  // by quality
    int freeDrops = 0;
    int boughtDrops = 0;
};

TEST_F(Career, NothingStallsAndNothingExplodes) {
    constexpr int kPeriods = 8;
    constexpr int kSittings = 10;  // in a period, of four missions each
    StartGame();
    Win("FD01");
    fmt::print("missions level  crafts  gold stars patrols   free bought  crates by quality\n");
    for (int period = 1; period <= kPeriods; ++period) {
        SCOPED_TRACE(period);
        const int levelBefore = Profile().GetCurrentLevel();
        const int oreBefore = Profile().GetCurrency(ECurrencyType::Soft);
        for (int sitting = 0; sitting < kSittings; ++sitting) {
            for (int mission = 0; mission < 4; ++mission) PlayMission(ChooseMission());
            FetchSupplies();
            CountAndClearCrates();
            Pass(TimeSpan::FromHours(12));
        }
        SaveAndRestart();
        StartGame();

        // What the period's ore would have paid for at the forge.
        const float crafts = static_cast<float>(Profile().GetCurrency(ECurrencyType::Soft) - oreBefore) /
                             Tuning().CrBase.SCG.at(Profile().GetCurrentLevel() - 1);
        fmt::print("{:8} {:5} {:7.0f} {:5} {:5} {:7} {:6} {:6}  {}\n", period * kSittings * 4,
                   Profile().GetCurrentLevel(), crafts, Profile().GetCurrency(ECurrencyType::Hard),
                   GameDataUnlocking::GetCurrentTotalStars(), Profile().GetNumPatrolMedals(), freeDrops, boughtDrops,
                   fmt::join(crates, " "));
        EXPECT_GT(Profile().GetCurrentLevel(), levelBefore);
        EXPECT_GT(crafts, 15);
        EXPECT_LT(crafts, 120);
    }
    EXPECT_LT(Profile().GetCurrentLevel(), GameDataLevelling::GetPlayerLevelCap());
    for (int chapter = 1; chapter < Hub().GetNumChapters(); ++chapter)
        EXPECT_EQ(GameDataUnlocking::GetCurrentStarsInChapter(chapter),
                  GameDataUnlocking::GetMaxPossibleStarsInChapter(chapter));
    EXPECT_TRUE(Hub().IsFeatureUnlocked(FeatureAccess::Multiplayer));
    EXPECT_GT(freeDrops, kPeriods * kSittings);
    EXPECT_GT(boughtDrops, 0);
    EXPECT_GT(crates[2], crates[3]);
    EXPECT_GT(crates[3], 5 * crates[4]);
    EXPECT_GT(crates[4], 0);
}

}  // namespace
