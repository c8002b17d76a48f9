#include <gmock/gmock.h>

#include "game/gamedata/records/GameDataPatrol.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/gamedata/records/GameDataStatTracker.h"
#include "game/items/Inventory.h"
#include "game/items/InventoryItem.h"
#include "game/items/knight/KnightState.h"
#include "game/items/look/WargearManager.h"
#include "game/liveops/quests/QuestSystem.h"
#include "game/mission/score/ScoreData.h"
#include "game/shell/Global.h"
#include "tests/support/ItemWorld.h"
#include "tests/support/Shop.h"
#include "tests/support/TestGame.h"

namespace {

struct MissionSelectionTest : TestGame {
    static std::shared_ptr<GameDataPeriodicChallengeBase> Event(std::string id, std::string environment,
                                                                int level = 20) {
        const auto data = std::make_shared<PeriodicChallengeData>();
        data->m_challengeID = data->m_ChallengeDef.SpecialType = id;
        data->m_ChallengeDef.RetryCosts = {0};
        data->m_ChallengeState.Environment = environment;
        data->m_ChallengeKnight.UsePlayerKnight = id == "Multiplayer";
        data->m_ChallengeKnight.Level = level;
        const auto event = std::make_shared<GameDataPeriodicChallengeBase>();
        event->Init(data);
        event->RefreshPeriodicChallengeData(data);
        return event;
    }
    static bool PlaysOwnKnight() {
        return Hub().GetActiveKnightState() == Hub().GetMainKnightState() && !Hub().IsLoadoutSwapActive() &&
               Hub().GetQuestSystem().IsActive();
    }
};

TEST_F(MissionSelectionTest, ThePrologueLendsAVeteranKnight) {
    const size_t ownItems = Hub().GetInventory().GetAllItems().size();
    Hub().BeginPrologue();
    EXPECT_EQ(Hub().GetSelectedChallenge(), Level("FD01").GetChallenge("Story"));
    EXPECT_EQ(WargearManagers::Get(KnightInstance::Player).GetKnightState()->m_currentSpecialLivery, "LP7");
    EXPECT_FALSE(Hub().GetQuestSystem().IsActive());
    EXPECT_EQ(Hub().GetActiveKnightState()->m_level, 40);
    for (const KnightStateSlot& slot : Hub().GetActiveKnightState()->GetSlots()) {
        ASSERT_TRUE(slot.m_item);
        EXPECT_EQ(slot.m_item->GetLevel(), 40);
    }
    EXPECT_TRUE(Hub().GetActiveKnightState()->IsFullyLiveried());
    Profile().RecalcStats();
    EXPECT_GT(Profile().GetGearScore(), 10 * Profile().GetPlayerKnightGearScore());

    Hub().EndLoadoutSwapState();
    EXPECT_TRUE(PlaysOwnKnight());
    EXPECT_EQ(WargearManagers::Get(KnightInstance::Player).GetKnightState(), Hub().GetMainKnightState());
    EXPECT_EQ(Hub().GetInventory().GetAllItems().size(), ownItems);
}

TEST_F(MissionSelectionTest, AnEventBorrowsTheLevelAndGivesItBack) {
    Tuning().EnemyLevelOffset = -2;
    Profile().SetStructuralIntegrity(0);
    ASSERT_TRUE(Hub().BeginPeriodicChallenge(Event("DailyChallenge", "[HBPatrol]")));
    Hub().BeginPeriodicChallenge(Event("DailyChallenge", "[DMPatrol]", 50));
    GameDataChallenge& challenge = *Level("DC01").GetChallenge(0);
    EXPECT_EQ(Hub().GetSelectedChallenge(), &challenge);
    EXPECT_TRUE(Hub().GetQuestSystem().IsActive()) << "some quests are about events";
    EXPECT_EQ(challenge.GetEnemyLevel(), 18);
    EXPECT_EQ(Level("DC01").GetImage(), "harrowbeck_loading");
    EXPECT_EQ(Global::GetNextScene(), "[HBPatrol]");
    EXPECT_EQ(Hub().GetStatTracker().GetValue("DailyChallengesEntered"), 2);
    EXPECT_TRUE(Profile().IsStructuralIntegrityAboveMinimumAllowed());

    Hub().SetSelectedChallenge(Level("RS04").GetChallenge(0));
    Hub().EndLoadoutSwapState();
    EXPECT_EQ(challenge.GetEnemyLevel(), 1);
    EXPECT_EQ(Level("RS04").GetChallenge(0)->GetEnemyLevel(), 4);
    EXPECT_TRUE(PlaysOwnKnight());
}

TEST_F(MissionSelectionTest, OnlyAMissingLevelStopsAnEvent) {
    EXPECT_FALSE(Hub().BeginPeriodicChallenge(Event("Multiplayer", "Nowhere")));
    EXPECT_TRUE(PlaysOwnKnight());

    Tuning().MultiplayerValues.MultiplayerValuesEnemyLevelOffset = -5;
    for (const auto& [forced, chosen] : {std::pair{"V1_Tutorial", "V1_Tutorial"}, {"Missing", "V1"}}) {
        ASSERT_TRUE(Hub().BeginPeriodicChallenge(Event("Multiplayer", "MP01"), forced));
        EXPECT_TRUE(Hub().IsMultiplayerActive());
        EXPECT_EQ(Hub().GetSelectedChallenge()->GetID(), chosen);
        EXPECT_EQ(Hub().GetSelectedChallenge()->GetEnemyLevel(), 1);
        Hub().EndLoadoutSwapState();
    }
}

TEST_F(MissionSelectionTest, LootDropsPastACheckpointWhileThereIsRoom) {
    Reach("RS01");
    Hub().SetSelectedChallenge(Level("RS01").GetChallenge(0));
    EXPECT_FALSE(Hub().AreLootDropsAllowed());
    ScoreData::GetInstance().OnCheckpointReached("Main", 1);
    EXPECT_TRUE(Hub().AreLootDropsAllowed());
    Hub().BeginPeriodicChallenge(Event("DailyChallenge", "[RSPatrol]"));
    EXPECT_FALSE(Hub().AreLootDropsAllowed() || Hub().IsReviveAllowed());
    Hub().EndLoadoutSwapState();
    Tuning().InventoryLimits = {.Low = 1, .Mid = 2, .Hard = 3, .SuperHard = 98, .UltraHard = 99};
    for (int i = 0; i < 4; ++i) Hub().GetInventory().AddItem(MakeItem(ItemSubType::Helm, 1));
    Hub().GetInventory().UpdateLimitStatus();
    EXPECT_FALSE(Hub().AreLootDropsAllowed());
}

TEST_F(MissionSelectionTest, ScrapPaysAtLeastOneOre) {
    for (float rate : {2.f, 0.f}) {
        Tuning().ScrapS = rate;
        const ItemPtr item = MakeItem(ItemSubType::Helm, 10);
        Hub().GetInventory().AddItem(item);
        const int before = Profile().GetCurrency(ECurrencyType::Soft);
        ECurrencyType currency = ECurrencyType::Count;
        const int paid = Hub().ScrapItemForCurrency(item, currency);
        EXPECT_EQ(paid, rate > 0 ? 100 : 1);
        EXPECT_EQ(Profile().GetCurrency(currency), before + paid);
        EXPECT_THAT(Hub().GetInventory().GetAllItems(), testing::Not(testing::Contains(item)));
    }
}

TEST_F(MissionSelectionTest, PatrolSlotsOpenByProgressAndLoyaltyAndSayWhyNot) {
    // For each slot: open, or locked by progression 1 or 2, or by VIP level 2 (v) or 3 (V).
    const auto slots = [] {
        GameDataUnlocking::UpdatePatrolUnlocking();
        std::string marks;
        for (const GameDataLevel* slot : Hub().GetLevelsOf(Hub().GetPatrols()))
            marks += slot->GetUnlocked() ? 'o' : "-12vV"[static_cast<int>(slot->GetPatrol()->GetLockedReason())];
        return marks;
    };
    Tuning().Patrols.FirstProgressionPatrolSlotLevelID = "RS04";
    EXPECT_EQ(slots(), "-----");
    EXPECT_EQ(Hub().SuggestPatrolMission(), -1);
    Reach("RS04");
    EXPECT_EQ(slots(), "o12vV");
    Profile().AddVIPTokens(-1);
    EXPECT_EQ(slots(), "o12vV");
    Win("RS04");
    EXPECT_EQ(slots(), "oo2vV");
    Profile().AddVIPTokens(Tuning().VIPBens[2].UnlockAt + 1);
    EXPECT_EQ(slots(), "ooo2V");
    HoldMonthlyPass();
    EXPECT_EQ(slots(), "ooooo");
    HoldMonthlyPass(false);
    EXPECT_EQ(slots(), "ooooo");

    GameDataUnlocking::ApplyFakeMissionResults(Hub().GetLevelIndexByID("PL01"), 0);
    EXPECT_EQ(Hub().GetNumAvailablePatrols(), 4);
    EXPECT_EQ(Hub().SuggestMission(true, true), Hub().GetLevelIndexByID("PL02"));
}

TEST_F(MissionSelectionTest, TheRecommendedLoadoutMeetsWhatEachChallengeOfTheCampaignAsks) {
    for (int chapter = 1; chapter < Hub().GetNumChapters(); ++chapter) {
        for (GameDataLevel* level : Hub().GetLevelsOf(Hub().GetChapter(chapter))) {
            Reach(level->GetID());
            Hub().SetSelectedLevel(level);
            for (const auto& challenge : level->GetChallenges()) {
                SCOPED_TRACE(level->GetID() + " " + challenge->GetID());
                Hub().SetSelectedChallenge(challenge.get());
                Hub().ForceEquipRecommendedItemsForCurrentChallenge();
                const GameDataLevelEntryConditions& conditions = challenge->GetEntryConditions();
                EXPECT_EQ(Profile().GetCurrentLevel(), challenge->GetEnemyLevel());
                EXPECT_GE(Profile().GetGearScore(), conditions.GetRequiredGearScore());
                for (const ItemSlot slot : kWornSlots) {
                    const ItemPtr item = Hub().GetMainKnightState()->GetEquippedItem(slot);
                    ASSERT_EQ(item != nullptr, slot != ItemSlot::Weapon_Carapace || chapter > 1) << EnumName(slot);
                    if (!item) continue;
                    EXPECT_EQ(item->GetLevel(), challenge->GetEnemyLevel()) << EnumName(slot);
                    const ItemSlotCondition* asked = conditions.GetLowestSlotCondition(slot);
                    if (!asked) continue;
                    EXPECT_EQ(item->GetSubType(), asked->m_subType);
                    EXPECT_GE(item->CalcGearScore(), asked->m_gearScore) << EnumName(slot);
                }
            }
        }
    }
}

}  // namespace
