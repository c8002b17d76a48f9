#include <pugixml.hpp>

#include "engine/platform/Preferences.h"
#include "game/foundation/data/ZRXmlResources.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/records/CodexData.h"
#include "game/gamedata/records/ScoreDefs.h"
#include "game/gamedata/records/UnlockDefs.h"
#include "game/items/knight/WargearDatabase.h"
#include "game/services/platform/AchievementManager.h"
#include "tests/support/Shop.h"
#include "tests/support/TestGame.h"

struct Definitions : TestGame {
    static UnlockDefs& Unlocks() { return Hub().GetUnlockDefs(); }
    static CodexData& Codex() {
        Hub();
        return *ZRXmlResources::Instance().Find<CodexData>("CodexData");
    }
    void UseResource(const std::string& name, const std::string& content) {
        world.AddFile("data/" + name + ".xml", "<ZRXmlResourceContainer><" + name + " ResourceName='" + name +
                                                   "' Type='" + name + "'>" + content + "</" + name +
                                                   "></ZRXmlResourceContainer>");
    }
    void UseUnlocks(const std::string& defs) {
        UseResource("UnlockDefs", "<UnlockDefList>" + defs + "</UnlockDefList>");
    }
};

TEST_F(Definitions, AnUnlockStatesTheFirstThingThatStandsInItsWay) {
    Profile().SetCurrentLevel(5);
    Profile().AddVIPTokens(Tuning().VIPBens[1].UnlockAt);
    Profile().RefreshVIPLevel();

    using enum UnlockState;
    const struct {
        void (*ask)(UnlockDef&);
        UnlockState state;
        std::string text;
    } cases[] = {
        {[](UnlockDef& d) { d.m_level = 5; }, Unlocked, "[NOT LOCKED!]"},
        {[](UnlockDef& d) { d.m_level = 6, d.m_softCurrency = 9; }, ProgressLocked, "level 6"},
        {[](UnlockDef& d) { d.m_softCurrency = 9, d.m_hardCurrency = 7; }, CurrencyLocked,
         GameText::GetCurrencyString(ECurrencyType::Hard, 7)},
        {[](UnlockDef& d) { d.m_special = "STR_OK"; }, ProgressLocked, "<#ff2020>OK"},
        {[](UnlockDef& d) { d.m_vip = 2; }, ProgressLocked, "VIP II"},
        {[](UnlockDef& d) { d.m_vip = 1, d.m_level = 9, d.m_hardCurrency = 7; }, Unlocked, "[NOT LOCKED!]"},
        {[](UnlockDef& d) { d.m_achievementID = "Achievement_Level6"; }, ProgressLocked,
         GameText::Get("STR_ACHI_NAME_45")},
        {[](UnlockDef& d) { d.m_achievementID = "Unknown"; }, Unlocked, "[NOT LOCKED!]"},
    };
    for (const auto& [ask, state, text] : cases) {
        UnlockDef def;
        ask(def);
        EXPECT_EQ(def.GetUnlockState(), state) << text;
        EXPECT_NE(def.GetLockedText().find(text), std::string::npos) << def.GetLockedText();
    }
    EXPECT_TRUE(Unlocks().GetUnlockDef("unknown").IsUnlocked());
    EXPECT_FALSE(Unlocks().IsDefUnlocked("unknown"));
}

TEST_F(Definitions, ALevelUpMakesAnUnlockUnseenAndALapsedPassTakesItsRewardBack) {
    UseUnlocks("<UnlockDef m_unlockId='paint' m_level='2'/><UnlockDef m_unlockId='pass' m_monthlyPassReward='true'/>");
    HoldMonthlyPass();
    Unlocks().RefreshUnlocksSeen();
    EXPECT_EQ(Unlocks().GetNumUnlocksUnseen(), 0);
    Profile().SetCurrentLevel(2);
    EXPECT_EQ(Unlocks().GetNumUnlocksUnseen(), 1);
    Hub().SaveGameNow();
    EXPECT_TRUE(Store().GetBool("UnlockDefs.pass"));

    HoldMonthlyPass(false);
    Hub().SaveGameNow();
    EXPECT_FALSE(Store().GetBool("UnlockDefs.pass", true));
    EXPECT_FALSE(Unlocks().IsDefUnlocked("pass"));
    EXPECT_EQ(Unlocks().GetNumUnlocksUnseen(), 1) << "only the paint is new";
}

TEST_F(Definitions, TheRepairRunsOnceOnADeviceAndSparesWhatWasBoughtOrWon) {
    UseUnlocks(
        "<UnlockDef m_unlockId='unearned' m_level='9'/><UnlockDef m_unlockId='bought' m_softCurrency='5'/>"
        "<UnlockDef m_unlockId='won' m_special='STR_OK'/>");
    for (const bool newDevice : {true, false}) {
        Unlocks().UnlockAll();
        Hub().SaveGameNow();
        if (newDevice) Preferences::SetString(UnlockDefs::m_oneTimeUnlocksResetKey, "False");
        Hub().LoadGame();
        EXPECT_EQ(Unlocks().IsDefUnlocked("unearned"), !newDevice);
        EXPECT_EQ(Store().GetBool("UnlockDefs.unearned"), !newDevice);
        EXPECT_TRUE(Unlocks().IsDefUnlocked("bought") && Unlocks().IsDefUnlocked("won"));
    }
}

TEST_F(Definitions, EveryLockedLookOfTheCatalogueHasItsDefinitionAndTexts) {
    const WargearDatabase& catalogue = *WargearDatabase::GetInstance();
    const auto check = [](const auto& entries) {
        for (const auto& entry : entries)
            EXPECT_EQ(Unlocks().GetUnlockDef(entry.m_unlockId).m_unlockId, entry.m_unlockId);
    };
    check(catalogue.GetLiveries());
    check(catalogue.GetEmblems());
    for (const WargearLiveryData& livery : catalogue.GetLiveries())
        check(livery.m_patternMaps), check(livery.m_patternLayouts);
    for (const WargearColorUsage usage : EnumValues<WargearColorUsage>()) check(catalogue.GetPalette(usage));
    for (UnlockDef* def : Unlocks().GetAllLockedDefs()) {
        const std::string text = def->GetLongProgressLockedText("It");
        EXPECT_NE(text, "[MISSING!]") << def->m_unlockId;
        if (def->GetUnlockState() == UnlockState::CurrencyLocked) continue;  // its price says the rest
        EXPECT_FALSE(text.starts_with('[')) << def->m_unlockId << " does not say how it is unlocked: " << text;
    }
    for (const UnlockDef& def : Unlocks().UnlockDefList())
        EXPECT_TRUE(def.m_achievementID.empty() ||
                    AchievementManager::GetInstance().GetAchievement(def.m_achievementID))
            << def.m_unlockId;
}

TEST_F(Definitions, ACodexPageOpensByItsOwnLevelAndTheFirstAlways) {
    UseResource("CodexData", R"(<CodexEntryList><CodexEntry UnlockAt="HB02"/>
        <CodexEntry UnlockAt="HB02"><CodexEntryList><CodexEntry UnlockAt="FD01"/></CodexEntryList></CodexEntry>
        <CodexEntry/></CodexEntryList>)");
    Win("FD01", 1);
    Codex().UpdateUnlocking();
    std::string opened;
    for (const CodexEntry* entry : Codex().GetLinearList()) opened += entry->Unlocked ? '+' : '-';
    EXPECT_EQ(opened, "+-++");

    Codex().GetLinearList()[2]->Seen = true;
    Hub().SaveGameNow();
    EXPECT_EQ(Store().GetInt("Codex.Seen.Flags0"), 4);
    Codex().GetLinearList()[2]->Seen = false;
    Hub().LoadGame();
    EXPECT_TRUE(Codex().GetLinearList()[2]->Seen);
    CodexData().UpdateUnlocking();  // an empty one has no first page
}

TEST_F(Definitions, TheCampaignUncoversTheWholeCodex) {
    Codex().UpdateUnlocking();
    EXPECT_LT(Codex().GetNumUnlocked(), Codex().GetNumEntries());
    Reach("HB02");
    Win("HB02");
    Codex().UpdateUnlocking();
    EXPECT_EQ(Codex().GetNumUnlocked(), Codex().GetNumEntries());
}

TEST_F(Definitions, EachStarPaysItsExperienceOnce) {
    UseResource("ScoreDefs", R"(<ScoreDefList><ScoreDef m_ID="Tank" m_xp="6"/></ScoreDefList><ChallengeXPDefs>
        <ChallengeXPDef m_xp="800" m_star1Weight="0.125" m_star2Weight="0.25" m_star3Weight="0.5"/></ChallengeXPDefs>)");
    const ScoreDefs& defs = Hub().GetScoreDefs();
    EXPECT_EQ(defs.Get("Tank")->m_xp, 6);
    EXPECT_EQ(defs.Get("Cow"), nullptr);
    for (const auto& [newStars, totalStars, level, xp] :
         {std::array{3, 3, 1, 700}, {2, 3, 1, 600}, {0, 3, 1, 0}, {1, 1, 0, 100}, {1, 1, 2, 107}})
        EXPECT_EQ(defs.CalculateMissionStarXP(EChallengeType::Challenge, newStars, totalStars, level), xp);
    EXPECT_EQ(defs.CalculateMissionStarXP(EChallengeType::Story, 3, 3, 1), 0);
    Hub().SetSelectedChallenge(Level("FD01").GetChallenge(0));
    EXPECT_EQ(defs.CalculateMissionStarXP(EChallengeType::Challenge, 3, 3, 1), 0);

    // But for an overkill mission, which pays the first star's share whatever was won.
    pugi::xml_document document;
    document.load_string("<Challenge ID='Rout' Name='STR_OK' ShortDesc='STR_OK' SpecialMission='Overkill'/>");
    GameDataChallenge overkill(Level("RS01"), document.first_child());
    Hub().SetSelectedChallenge(&overkill);
    for (const auto& [newStars, totalStars] : {std::pair{3, 3}, {0, 3}, {0, 0}})
        EXPECT_EQ(defs.CalculateMissionStarXP(EChallengeType::Challenge, newStars, totalStars, 1), 100);
    Hub().SetSelectedChallenge(nullptr);
}
