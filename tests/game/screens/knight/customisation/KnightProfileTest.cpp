/*
 * Checks the profile page of a knight, from the counted career to the labels on the screen.
 * Statistics are gathered from the saved game, written to JSON and read back, and a profile is
 * built from a server's reply together with a knight's state and those statistics. The fake back
 * end fixes who is the local player and who is a friend, which decides where a profile takes its
 * data from. The last tests fill the panels and read positions and texts from the scene.
 */
#include "game/screens/knight/customisation/KnightProfile.h"

#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/records/GameDataStatTracker.h"
#include "game/items/ItemEffects.h"
#include "game/screens/knight/customisation/KnightProfilePanels.h"
#include "game/ui/screens/UINavButton.h"
#include "tests/support/FakeBackEnd.h"
#include "tests/support/ItemWorld.h"
#include "tests/support/TestGame.h"

namespace {

struct ProfileBackEnd : FakeBackEnd {
    // One friend is known, under the id "friend". The name contains markup, so a test can see that
    // it is handed on unchanged.
    ProfileBackEnd() { GetFriends().GetFriends() = {{.strUID = "friend", .strDisplayName = "Odo <b>"}}; }
    // A reply whose playerId is "me" is taken as the local player's own.
    std::string NakamaUserID() const override { return "me"; }
};

struct Profiles : TestGame {
    // The knight's state is empty and so, by default, are the statistics. Whatever else a profile
    // shows must come from the reply or from the running game.
    static KnightProfile Make(std::string_view reply, const KnightProfileStats& stats = {}) {
        return KnightProfile(std::make_shared<KnightState>(), stats, *NData::Parse(reply));
    }
    std::string Shown(std::string_view path) { return world.Get<TextLabel>(path).Text(); }

    // As a member it is made after the game of the base class and destroyed before it, so it can
    // rely on the game throughout.
    ProfileBackEnd server;
};

}  // namespace

TEST_F(Profiles, ACareerIsCountedAndArrivesAsItWasSent) {
    Reach("RS02");
    Level("RS02").GetChallenges()[0]->UpdateHighScore(1250, 2);
    Hub().GetStatTracker().Increment("KillUlvekGrunt", 8);
    Hub().GetStatTracker().Increment("ulvek_boss_kills", 1);
    Hub().GetStatTracker().Increment("KillZovovTank", 3);
    Hub().GetStatTracker().Increment("PlayerDeaths", 2);
    KnightProfileStats sent;
    sent.PopulateForLocalPlayer();
    // Grunts and bosses are tracked under different keys and both count here: 8 + 1 = 9.
    EXPECT_EQ(sent.m_NumUlveksKilled, 9);
    EXPECT_EQ(sent.m_NumZovovKilled, 3);
    EXPECT_EQ(sent.m_NumDeaths, 2);
    // A lower bound, since reaching the mission may have left scores of its own.
    EXPECT_GE(sent.m_TotalScore, 1250);
    EXPECT_GT(sent.m_NumMissionsCompleted, 0);
    EXPECT_GT(sent.m_TotalMissions, sent.m_NumMissionsCompleted);

    NRequestData request;
    sent.Serialise(request);
    // Position 0 means that the object begins with this very key, so the order in which the fields
    // are written matters.
    EXPECT_EQ(request.ToJson().find("{\"patrolMedals\":"), 0);
    KnightProfileStats received;
    // Reading expects the values one level down, under BaseData, while writing gives the bare
    // object. That is why the text is wrapped here.
    received.Deserialise(*NData::Parse("{\"BaseData\":" + request.ToJson() + "}"));
    EXPECT_EQ(received.m_TotalScore, sent.m_TotalScore);
    EXPECT_EQ(received.m_NumZovovKilled, 3);

    EXPECT_THROW(received.Deserialise(*NData::Parse(R"({"BaseData":"no object"})")), NData::ParseFailure);
    // A BaseData that is no object is refused with an exception, but missing values or values of
    // the wrong type read as zero. Even 1.5 is not rounded to a count.
    for (const char* damaged : {"{}", R"({"BaseData":{"deaths":"many","ulveksKilled":1.5}})"}) {
        received.Deserialise(*NData::Parse(damaged));
        EXPECT_EQ(received.m_NumDeaths + received.m_NumUlveksKilled + received.m_TotalScore, 0) << damaged;
    }
}

TEST_F(Profiles, OnesOwnShowsTheKnightOfTodayAndAFriendsShowsTheFriend) {
    Profile().SetKnightName("Gravewarden");
    // An empty state and empty statistics are passed in, yet the name and the missions are those
    // of the running game. For the local player the profile goes by today's data.
    const KnightProfile own = Make(R"({"playerId":"me"})", {});
    EXPECT_TRUE(own.IsLocalPlayer());
    EXPECT_EQ(own.GetKnightState()->m_knightName, "Gravewarden");
    EXPECT_GT(own.GetProfileStats().m_TotalMissions, 0);

    const KnightProfile friends = Make(R"({"playerId":"friend","playerDisplayName":"odo77"})");
    EXPECT_EQ(friends.GetAccountName(), "odo77");
    // The account name comes from the reply and the social name from the friends list, looked up
    // by playerId. An id that is not on the list gives an empty name.
    EXPECT_EQ(friends.GetSocialName(), "Odo <b>");
    EXPECT_EQ(Make(R"({"playerId":"other"})").GetSocialName(), "");
}

TEST_F(Profiles, LookingAtAnotherKnightLeavesOnesOwnEffectsAlone) {
    const auto armed = std::make_shared<KnightState>();
    const ItemPtr blade = MakeItem(ItemSubType::Rendblade, 20);
    const auto effect = EItemEffectType::DamageIncrease;
    blade->GetStats()->m_eEffectType = effect;
    // Large enough that the percentage would visibly change if the other knight's blade were left
    // counted among the player's effects.
    blade->GetStats()->m_fEffectValue = 500;
    armed->GetSlot(ItemSlot::Weapon_Melee).PopulateFromItem(blade);
    const float before = ItemEffects::GetInstance().GetItemEffectPercentage(effect);
    const KnightProfile profile(armed, {}, *NData::Parse(R"({"playerId":"other"})"));
    // The bound says little. What matters is that the other knight's figures have been worked out
    // before the effects are compared again.
    EXPECT_GT(profile.GetPlayerStats().m_fMeleeDamage, -1);
    EXPECT_EQ(ItemEffects::GetInstance().GetItemEffectPercentage(effect), before);
}

TEST_F(Profiles, TheDateOfTheLastVisitIsReadExactlyAndViewsAreCountedInEnglishAlone) {
    // Eight digits become a date by a slash after the second and the fourth. Seven digits, or a
    // date with dashes, give no text at all, and without numViews a valid visit counts as one
    // view.
    const KnightProfile seen = Make(R"({"lastOnline":"09032026","numViews":"12"})");
    EXPECT_EQ(seen.GetLastOnlineDate(), "09/03/2026");
    EXPECT_EQ(seen.GetLastOnlineString(), "Last online: 09/03/2026");
    EXPECT_EQ(seen.GetViewCountString(), "Profile Views: 12");
    EXPECT_EQ(Make(R"({"lastOnline":"01012026"})").GetViewCountString(), "Profile Views: 1");
    for (const char* none : {"{}", R"({"lastOnline":"9032026"})", R"({"lastOnline":"2026-03-09"})"}) {
        EXPECT_EQ(Make(none).GetLastOnlineString(), "") << none;
        EXPECT_EQ(Make(none).GetViewCountString(), "") << none;
    }
    GameText::Initialise();
    GameText::SetLanguage(ZRLanguage::de_DE);
    // The profile was made before the language changed, so the text must be chosen when it is
    // asked for and not when the reply is read.
    EXPECT_EQ(seen.GetViewCountString(), "");
    EXPECT_NE(seen.GetLastOnlineString(), "");
}

TEST_F(Profiles, TheStatisticsStandBelowEachOtherAndARefillLeavesNoneBehind) {
    auto& panel = *world.Load(R"(<template src="customisation/ProfileStats"/>)").Get<KnightProfileStatsPanel>();
    // Searches anew on each call, so it finds the rows as they are after the refill.
    const auto linesShown = [&] { return panel.Object().GetAllBelow<KnightProfileStatsRow>(); };
    KnightProfileStats stats;
    stats.m_NumUlveksKilled = 8475;
    stats.m_NumMissionsCompleted = 3;
    stats.m_TotalMissions = 40;
    PlayerStats knight;
    knight.m_fCritChance = 0.125f;
    panel.PopulateStatsPanel(&knight, &stats);
    EXPECT_TRUE(panel.Object().FindChild("Tip")->IsActive());  // the first time
    // The second filling has to replace the first: 14 rows must remain and not 28.
    panel.PopulateStatsPanel(&knight, &stats);
    world.Step();

    // An assertion, because the values are read by index further down and a shorter list would be
    // read past its end.
    ASSERT_EQ(linesShown().size(), 14);
    std::vector<std::string> values;
    // Each row must lie lower than the one before, and y grows upwards. The first row is only
    // required to lie below 1.
    float lastTop = 1;
    for (const KnightProfileStatsRow* line : linesShown()) {
        const SceneObject* value = line->Object().FindChild("Value");
        // A row without a value, such as the first, is noted as "-" so that the indices below
        // still match the rows on the page.
        values.push_back(value ? value->Get<TextLabel>()->Text() : "-");
        EXPECT_LT(line->Object().LocalPosition().y, lastTop);
        lastTop = line->Object().LocalPosition().y;
    }
    EXPECT_EQ(values[0], "-");
    EXPECT_EQ(values[3], "12.5%");
    EXPECT_EQ(values[6], "3 / 40");
    EXPECT_EQ(values[11], "8,475");
}

TEST_F(Profiles, ASlotShowsItsItemAndWhetherItIsPicked) {
    auto& slot = *world
                      .Load(R"(<object name="Slot">
          <Image/><UINavButton/><KnightProfileItemSlotButton m_slot="Helm" m_icon="Icon" m_frame="Frame" m_gearScore="Score" m_button="."/>
          <object name="Icon"><Image/></object><object name="Frame"><Image/></object><object name="Score"><TextLabel/></object>
        </object>)")
                      .Get<KnightProfileItemSlotButton>();
    // The second argument is the slot that is picked on the page. It matches this button's own
    // slot here and differs in the next call, which also passes no item and so must hide the
    // score.
    slot.Refresh(MakeItem(ItemSubType::Helm, 10), ItemSlot::Helm);
    EXPECT_TRUE(world.Get<UINavButton>("Slot").IsSelected());
    EXPECT_NE(Shown("Slot/Score").find("50"), std::string::npos);
    slot.Refresh(nullptr, ItemSlot::Chest);
    EXPECT_FALSE(world.Get<UINavButton>("Slot").IsSelected());
    EXPECT_FALSE(world.Find("Slot/Score").IsActive());
}
