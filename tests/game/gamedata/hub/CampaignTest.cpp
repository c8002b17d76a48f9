#include <fmt/format.h>
#include <gmock/gmock.h>

#include <pugixml.hpp>
#include <set>

#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameDataChapter.h"
#include "game/gamedata/hub/TextHash.h"
#include "game/items/knight/WargearDatabase.h"
#include "game/presentation/input/ForceTouchProcessor.h"
#include "tests/support/SmallCampaign.h"
#include "tests/support/TestGame.h"

namespace {

struct CampaignTest : TestGame {
    void UseCampaign(const std::string& elements) {
        world.AddFile("data/GameData.xml", R"(<GameData><Chapter ID="Start" Available="1"><Level ID="A"/></Chapter>
            <Level ID="A"><Challenge ID="Story"/></Level>)" +
                                               elements + "</GameData>");
    }
    static GameDataLevelEntryConditions Conditions(const std::string& attributes) {
        pugi::xml_document document;
        document.load_string(("<Conditions " + attributes + "/>").c_str());
        return GameDataLevelEntryConditions(document.first_child());
    }
    static int IndexOf(std::string_view id) { return Hub().GetLevelIndexByID(id); }
};

TEST_F(CampaignTest, TheShippedCampaignHangsTogether) {
    for (FeatureAccess feature : EnumValues<FeatureAccess>())
        EXPECT_GT(Hub().GetFeatureUnlockAt(feature), 0) << EnumName(feature);
    for (int i = 0; i < static_cast<int>(ItemSubType::Count); ++i)
        EXPECT_GE(Hub().GetItemSubTypeUnlocked(ItemSubType(i)), 0);
    for (const auto& level : Hub().GetLevels()) {
        EXPECT_TRUE(!level->GetEnabled() || level->GetPatrol() || !level->GetImage().empty())
            << "its loading screen is black: " << level->GetID();
        for (const auto& challenge : level->GetChallenges()) {
            EXPECT_NE(GameText::Get(challenge->GetChallengeIdStringLocalisationId()), "[MISSING!]") << level->GetID();
            EXPECT_LT(challenge->GetTwoStarScore(), challenge->GetThreeStarScore()) << level->GetID();
        }
    }
    for (int chapter = 1; chapter < Hub().GetNumAvailableChapters(); ++chapter)
        for (const std::string_view text : {"STR_CHAPTER_{}", "STR_CHAPTER_TITLE_{}", "STR_CHAPTER{}_SUMMARY"})
            EXPECT_NE(GameText::Get(fmt::format(fmt::runtime(text), chapter)), "[MISSING!]") << text << chapter;
    const CoreValues::PatrolsCV& patrols = CoreValues::Get().Patrols;
    const CoreValues::TutorialsCV& lessons = CoreValues::Get().Tutorials;
    std::vector<std::string> named = patrols.EnemyPatrolDamageModifierLevelCompleted;
    named.insert(named.end(), {patrols.FirstProgressionPatrolSlotLevelID, patrols.SecondProgressionPatrolSlotLevelID,
                               lessons.DynamicShieldSpawnLevelCap, lessons.DynamicCarapaceWeaponAllowFromLvlCompleted,
                               lessons.DynamicMeleeSpawnLevelCap, lessons.CutsceneAndMeleeWeaponLockoutInfoLevelCap,
                               lessons.StopShowingAmmoHintLevel});
    for (const std::string& id : named) EXPECT_TRUE(Hub().GetLevelByID(id)) << "CoreValues: " << id;
    EXPECT_EQ(Hub().GetChapterFromLevel(IndexOf("FD01")), -1);
    EXPECT_EQ(Hub().GetChapterFromLevel(IndexOf("HB01")), 1);
    EXPECT_EQ(Hub().GetChapterFromLevel(IndexOf("PL05")), 2);
    EXPECT_EQ(Level("RS01").GetChallenge("Kill")->GetFullGameplaySceneName(), "RS01 - Hunt");
}

// Or a mission would refuse the strongest weapon for being of another kind.
TEST_F(CampaignTest, AMissionThatAsksForAWeaponTakesEveryKindOfItsSlot) {
    for (const auto& level : Hub().GetLevels()) {
        for (const auto& challenge : level->GetChallenges()) {
            const GameDataLevelEntryConditions& conditions = challenge->GetEntryConditions();
            for (const WargearItemDef& def : WargearDatabase::GetItemDefs())
                EXPECT_TRUE(conditions.GetSlotConditions(def.slot).empty() ||
                            conditions.GetSubTypeCondition(def.subType))
                    << level->GetID() << " " << challenge->GetID() << " " << EnumName(def.subType);
        }
    }
}

TEST_F(CampaignTest, WhatTheDocumentLeavesOutHasItsDefault) {
    UseCampaign(R"(<Level ID="B" DevOnly="1" Env="RS_FD"><Challenge ID="Other" Type="periodic"/></Level>
        <Access Feature="Codex" UnlockAt="Nowhere"/><Access Feature="Quests" UnlockAt="B"/><Access Feature="Quests"/>)");
    GameDataChallenge& other = *Level("B").GetChallenge(0);
    EXPECT_EQ(world.TakeErrors().size(), 3u);  // the misspelt type, the level that isn't there, and the one left out
    EXPECT_TRUE(Level("A").GetChallenge(0)->IsStory());
    EXPECT_EQ(other.GetChallengeType(), EChallengeType::Challenge);
    EXPECT_EQ(other.GetThreeStarScore(), 1'000'000);
    EXPECT_EQ(other.GetPostFXConfigID(), "FD");
    other.UpdateHighScore(5, 3);
    EXPECT_EQ(Level("B").GetCurrentStars() + Level("B").GetMaxPossibleStars(), 0);

    EXPECT_TRUE(Hub().IsFeatureUnlocked(FeatureAccess::Crafting));
    EXPECT_EQ(Hub().GetFeatureUnlockAt(FeatureAccess::Codex), -1);
    EXPECT_EQ(Hub().GetFeatureUnlockAt(FeatureAccess::Quests), 1);
    EXPECT_FALSE(Hub().IsItemSubTypeUnlockedForCrafting(ItemSubType::PowerFist));
    Profile().SetHasEverOwnedAPowerFist();
    EXPECT_TRUE(Hub().IsItemSubTypeUnlockedForCrafting(ItemSubType::PowerFist));

    EXPECT_EQ(Hub().GetRandomLoadingTip() + Hub().GetRandomMultiplayerTipStrID(), "");
    EXPECT_EQ(Hub().GetPatrolEnvironment(0), nullptr);
    EXPECT_FALSE(Hub().CompletedObjectiveInEnv("RS"));
}

TEST_F(CampaignTest, ASlipInTheDocumentIsReportedAndEndsTheReading) {
    for (const char* slip :
         {R"(<Access Feature="NumOf" UnlockAt="A"/>)", R"(<Access ItemSubType="None" UnlockAt="A"/>)",
          R"(<LoadingTip StringID="X"/>)", "<MultiplayerTip/>", "<unclosed>"}) {
        world.Restart();
        UseCampaign(slip + std::string("<PatrolEnvironment/>"));
        EXPECT_EQ(Hub().GetPatrolEnvironment(0), nullptr) << slip;
        EXPECT_THAT(world.TakeErrors(), testing::Contains(testing::HasSubstr("GameData.xml:2"))) << slip;
    }
}

TEST_F(CampaignTest, ALevelThatAChapterMisspellsKeepsNoLaterOneShut) {
    UseCampaign(R"(<Chapter ID="Next" Available="1"><Level ID="B"/><Level ID="Misspelt"/><Level ID="C"/></Chapter>
        <Level ID="B"><Challenge ID="Story"/></Level><Level ID="C"><Challenge ID="Story"/></Level>)");
    Win("A");
    Win("B");
    EXPECT_TRUE(Level("C").GetUnlocked());
    EXPECT_THAT(world.TakeErrors(), testing::ElementsAre(testing::HasSubstr("GameData.xml:2")));
}

TEST_F(CampaignTest, TuningListsThatAreTooShortAreReportedAndFilled) {
    world.AddFile("data/CoreValues.xml",
                  R"(<ZRXmlResourceContainer><CoreValues ResourceName="CoreValues" Type="CoreValues">
        <SupplyRunChances><int>5</int><int>10</int></SupplyRunChances></CoreValues></ZRXmlResourceContainer>)");
    EXPECT_THAT(CoreValues::Get().SupplyRunChances, testing::ElementsAre(5, 10, 10, 10));
    EXPECT_EQ(CoreValues::Get().GetVIPBenefits(-1).PReg, 1);
    EXPECT_THAT(world.TakeErrors(), testing::Contains(testing::HasSubstr("SupplyRunChances needs 4")));
}

TEST_F(CampaignTest, AGearScoreThatNoArmourAsksForIsSpreadOverTheArmour) {
    using enum ItemSubType;
    const struct {
        const char* attributes;
        int total;
        std::vector<int> armour;
    } cases[] = {{R"(ArmourTotal="600" Brennet="100")", 600, {83, 83, 84, 83, 84, 83}},
                 {R"(ArmourTotal="600")", 600, {100, 100, 100, 100, 100, 100}},
                 {R"(ArmourTotal="600" Helm="50")", 50, {50}},
                 {R"(ArmourTotal="100" Brennet="200" Scorva="150")", 150, {}},
                 {"", 0, {}}};
    for (const auto& c : cases) {
        const GameDataLevelEntryConditions conditions = Conditions(c.attributes);
        std::vector<int> armour;
        for (ItemSubType piece : {Helm, Shield, Carapace, Pauldrons, Chest, Legs})
            if (const auto* condition = conditions.GetSubTypeCondition(piece)) armour.push_back(condition->m_gearScore);
        EXPECT_EQ(conditions.GetRequiredGearScore(), c.total) << c.attributes;
        EXPECT_EQ(armour, c.armour) << c.attributes;
    }
    const GameDataLevelEntryConditions twoGuns = Conditions(cases[3].attributes);
    EXPECT_EQ(twoGuns.GetSlotConditions(ItemSlot::Weapon_Gun).size(), 2u);
    EXPECT_EQ(twoGuns.GetSubTypeForAutoLoadout(ItemSlot::Weapon_Gun, Brennet), Scorva);
}

TEST_F(CampaignTest, TheBestResultIsKeptAndABonusGrowsRarer) {
    GameDataChallenge& story = *Level("RS01").GetChallenge(0);
    EXPECT_EQ(story.GetBestScoreString(), "-");
    EXPECT_TRUE(story.UpdateHighScore(12000, 1));
    EXPECT_FALSE(story.UpdateHighScore(9000, 3));
    EXPECT_EQ(story.GetBestScoreString(), "12,000");
    EXPECT_EQ(story.GetNewlyUnlockedStarCount(), 2);

    GameDataChallenge& prologue = *Level("FD01").GetChallenge(0);
    for (GameDataChallenge* challenge : {&story, &story, &prologue}) challenge->IncBonusItemLootedCount();
    EXPECT_EQ(story.ScaleBonusItemDropChance(0.3f), 0.3f / 1.5f / 1.5f);
    EXPECT_EQ(prologue.ScaleBonusItemDropChance(0.3f), 0);
}

TEST_F(CampaignTest, EachStarPaysItsShareOnce) {
    world.AddFile("data/RewardSystem.xml", R"(<RewardSystem>
        <RewardSet ID="Mission_StarReward">
            <Currency Source="Story" Type="Soft" Count="10"/><Currency Source="Challenge" Type="Hard" Count="10"/>
        </RewardSet>
        <RewardSet ID="FD01"><Currency Source="Story" Type="Hard" Count="1" Weight="0.3"/></RewardSet></RewardSystem>)");
    GameDataChallenge& story = *Level("RS01").GetChallenge(0);
    for (const auto& [star, ore] : {std::pair{0, 0}, {1, 2}, {2, 4}, {3, 4}, {4, 0}})
        EXPECT_EQ(story.GetCurrencyRewardForStar(star), ore) << star;
    EXPECT_EQ(story.CalcCurrencyRewardForStars(2, 3), 8);
    story.UpdateHighScore(1, 2);
    EXPECT_EQ(story.GetAvailableCurrencyReward(), 4);
    EXPECT_EQ(story.GetBonusItemDropChance(), 0);
    EXPECT_EQ(Level("RS01").GetChallenge(1)->GetAvailableCurrencyReward(), 0) << "stars pay ore only";

    const GameDataChallenge& prologue = *Level("FD01").GetChallenge(0);
    EXPECT_EQ(prologue.GetAvailableCurrencyReward(), 0);
    EXPECT_FLOAT_EQ(prologue.GetBonusItemDropChance(), 0.3f);
    Hub().BeginPrologue();
    EXPECT_EQ(prologue.GetBonusItem(), nullptr);
}

TEST_F(CampaignTest, RewardSeedsNeverChange) {
    EXPECT_EQ(TextHash("RS01.Story"), -986017159);
    EXPECT_EQ(TextHash("Åa\U0001F600z"), 755522395);
}

TEST_F(CampaignTest, TipsWaitForTheirLevelAndSubTipsAreNeverDrawn) {
    UseCampaign(R"(<Level ID="B"><Challenge ID="Story"/></Level>
        <LoadingTip StringID="STRL_TIP_GUN" UnlockAt="A"/><LoadingTip StringID="STRL_TIP_DUEL" UnlockAt="B"/>
        <LoadingTip StringID="STRL_TIP_GEAR" UnlockAt="A" SubTip="1" PencilTip="Pencil"/>)");
    const auto differentTips = [] {
        std::set<std::string> drawn;
        for (int i = 0; i < 50; ++i) drawn.insert(Hub().GetRandomLoadingTip());
        return drawn.size();
    };
    EXPECT_EQ(differentTips(), 1u);
    Level("B").UnlockChallenge(0);
    EXPECT_EQ(differentTips(), 2u);
    EXPECT_EQ(Hub().GetSubTipForOverride(GameDataLoadingTip::SubTipEnum::Pencil, "STRL_TIP_GEAR"), "Pencil");
    EXPECT_FALSE(Hub().GetSubTipForOverride(GameDataLoadingTip::SubTipEnum::ForceTouch, "STRL_TIP_GEAR"));
}

TEST_F(CampaignTest, ALevelsOwnTipIsWordedForThePencilOrThePressureScreen) {
    struct Screen : PressureDevice {
        explicit Screen(DeviceTypes type) : type(type) {}
        DeviceTypes DeviceType() const override { return type; }
        bool ForceTouchSupportedAndEnabled() const override { return true; }
        bool LastTouchWasPencil() const override { return type == DeviceTypes::PencilDevice; }
        DeviceTypes type;
    };
    world.Load(R"(<template src="input/DeviceInput"/>)");
    EXPECT_EQ(Level("RS01").GetTipOverride(), "STRL_TIP_FIRST_STEPS");
    for (const auto& [type, tip] : {std::pair{DeviceTypes::PencilDevice, "STRL_TIP_FIRST_STEPS_PENCIL"},
                                    {DeviceTypes::A3DTouchDevice, "STRL_TIP_FIRST_STEPS_PRESSURE"}}) {
        ForceTouchProcessor::Instance()->SetDevice(std::make_unique<Screen>(type));
        world.Step();
        EXPECT_EQ(Level("RS01").GetTipOverride(), tip);
        EXPECT_EQ(Level("RS02").GetTipOverride(), "STRL_TIP_SHIELD") << "it has one wording";
    }
}

TEST_F(CampaignTest, PatrolsGoWhereThePlayerHasBeenAndNoOtherPatrolIs) {
    Reach("HB02");
    Hub().GetPatrolEnvironment(-5)->SetUsed();
    for (int i = 0; i < 20; ++i)
        EXPECT_EQ(Hub().GetRandomUnusedPatrolEnvironment(true), Hub().GetPatrolEnvironmentFromEnvID("HB"));
    Hub().GetPatrolEnvironment(1)->SetUsed();
    EXPECT_EQ(Hub().GetRandomUnusedPatrolEnvironment(true), 0);
    EXPECT_GE(Hub().GetRandomUnusedPatrolEnvironment(false), 2);
    EXPECT_EQ(Hub().GetPostFXIDForPatrolEnv("[HBPatrol]"), "HB_Patrol");
    EXPECT_EQ(Hub().GetLoadingImgNameForPatrolEnv("Moon"), "shardmoor_loading");
}

TEST_F(CampaignTest, SuggestionsTakeTheFirstOfTheWeakest) {
    UseSmallCampaign(world);
    EXPECT_EQ(Hub().SuggestUnplayedMissionIndex(), IndexOf("FD01"));
    EXPECT_EQ(Hub().SuggestUnplayedMission(), nullptr);
    Win("FD01");
    Win("RS01", 2);
    Win("RS02", 1);
    EXPECT_EQ(Hub().SuggestUnplayedMission(), &Level("RS03"));
    EXPECT_EQ(Hub().SuggestMissionWithUnplayedObjective(), IndexOf("RS01"));
    Win("RS03", 1);
    Win("RS04", 1);
    EXPECT_EQ(Hub().SuggestMission(false, true), IndexOf("RS02"));
    EXPECT_EQ(Hub().SuggestMission(false, true, {false, false, false, true}), IndexOf("RS03"));
    EXPECT_EQ(Hub().SuggestMission(false, true, {false, true, false, false}), -1);
    EXPECT_EQ(Hub().SuggestMission(false, false), -1);
    EXPECT_EQ(Hub().SuggestChapterMission(1), nullptr);
    EXPECT_EQ(Hub().SuggestMissionWithPreferredItem(ItemSubType::Helm), IndexOf("RS01"));

    int challenge = 0;
    Win("RS01", 3, 1);
    EXPECT_EQ(Hub().SuggestBestMissionAndChallenge(true, challenge), IndexOf("RS02"));
    EXPECT_EQ(challenge, 1);
    for (const char* id : {"RS02", "RS03", "RS04"}) Win(id, 3, 1);
    EXPECT_EQ(Hub().SuggestBestMissionAndChallenge(false, challenge), -1);
    EXPECT_EQ(challenge, -1);
}

}  // namespace
