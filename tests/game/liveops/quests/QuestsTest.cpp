#include <fmt/format.h>

#include <algorithm>
#include <map>

#include "game/combat/AttackInfo.h"
#include "game/combat/AttackableDestructibleBodyPart.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/records/GameDataSettings.h"
#include "game/gamedata/rewards/RewardSystem.h"
#include "game/items/Inventory.h"
#include "game/items/PlayerStats.h"
#include "game/liveops/quests/ProgressQuests.h"
#include "game/liveops/quests/QuestSystem.h"
#include "game/liveops/quests/QuestsData.h"
#include "tests/support/ItemWorld.h"
#include "tests/support/TestGame.h"

namespace {

struct Quests : TestGame {
    static QuestSystem& System() { return Hub().GetQuestSystem(); }
    static QuestSlot& Slot(EQuestSlot kind) {
        return **std::ranges::find(System().GetQuestSlots(), kind, &QuestSlot::GetQuestSlotType);
    }
    static std::string Held(EQuestSlot kind) {
        return Slot(kind).GetQuest() ? Slot(kind).GetQuest()->GetQuestDefID() : "none";
    }
    static void Finish(EQuestSlot kind) {
        Slot(kind).CheatSkip();
        System().Process();
    }
    static int Received() {
        return Hub().GetRewardSystem().GetNumPendingRewards() + Hub().GetInventory().GetNumCrates();
    }
    // A player whose four slots are open.
    static void OpenAllSlots() {
        Reach("HB01");
        Profile().SetCurrentLevel(20);
        Profile().AddVIPTokens(1);
        System().Process();
    }
    static void SetClock(DateTime utc) { Pass(utc - DateTime::UtcNow()); }

    // Takes the place of the shipped ones; before the hub is built.
    void UseQuests(std::string_view definitions) {
        world.AddFile("data/QuestsData.xml",
                      fmt::format(R"(<ZRXmlResourceContainer><QuestsData ResourceName="QuestsData" Type="QuestsData">
                                     <QuestDefs>{}</QuestDefs></QuestsData></ZRXmlResourceContainer>)",
                                  definitions));
    }
};

TEST_F(Quests, EachShippedOneReadsWellPaysAndHasItsSlot) {
    Reach("HB02");
    std::map<EQuestSlot, int> count;
    for (const auto& definition : QuestsData::Get().QuestDefs) {
        SCOPED_TRACE(definition->GetQuestDefID());
        const std::string& after = definition->GetSettings().UnlockAt;
        EXPECT_TRUE(after.empty() || Hub().GetLevelByID(after)) << after;
        int slots = 0;
        for (const EQuestSlot slot : EnumValues<EQuestSlot>()) {
            if (!definition->IsQuestValidForSlot(slot)) continue;
            ++slots;
            ++count[slot];
            const auto quest = definition->Instantiate(slot);
            EXPECT_TRUE(quest->IsQuestValidOnLoad());
            for (const std::string& text :
                 {quest->GetFormattedDescription(), quest->GetFormattedProgress(), quest->GetGoToString()}) {
                EXPECT_FALSE(text.empty());
                EXPECT_EQ(text.find('['), text.npos) << text;
                EXPECT_EQ(text.find('{'), text.npos) << text;
            }
            if (slot == EQuestSlot::Progress) {
                EXPECT_TRUE(quest->GetSettings().OnceEver);
                const auto* missions = dynamic_cast<const QuestTypeMission*>(quest.get());
                EXPECT_TRUE(!missions || missions->CountMissions()) << "one it names may be won before the quest comes";
                EXPECT_TRUE(
                    Hub().GetRewardSystem().GetRewardInstance("Quest_Progress", quest->GetRewardID(), 5, 0, false));
            }
        }
        EXPECT_EQ(slots, definition->GetQuestDefID() == "weekly_levels" ? 0 : 1);
    }
    EXPECT_GE(count[EQuestSlot::Progress], 12);
    EXPECT_EQ(count[EQuestSlot::Daily], 10);
    EXPECT_EQ(count[EQuestSlot::Weekly], 10);
    EXPECT_EQ(count[EQuestSlot::VIP], 4);
}

TEST_F(Quests, TheSlotsOpenByLevelAndProgressComesInItsOrder) {
    Reach("RS02");
    System().Process();
    EXPECT_EQ(Held(EQuestSlot::Progress), "none") << "quests open with the next mission";
    Reach("RS03");
    System().Process();
    EXPECT_EQ(Held(EQuestSlot::Progress), "progress_first_craft");
    EXPECT_EQ(System().GetNumActiveQuests(), 1);
    for (const auto& [level, id] : {std::pair{5, "STR_LEVELUPREWARD_QUESTSLOT_DAILY"},
                                    {10, "STR_LEVELUPREWARD_QUESTSLOT_VIP"},
                                    {15, "STR_LEVELUPREWARD_QUESTSLOT_WEEKLY"},
                                    {3, ""}})
        EXPECT_EQ(System().GetQuestSlotUnlockStringId(level), id);

    const int before = Received();
    Finish(EQuestSlot::Progress);
    EXPECT_EQ(System().GetNumCompletedQuests(), 1);
    Slot(EQuestSlot::Progress).CollectReward();
    Slot(EQuestSlot::Progress).CollectReward();
    EXPECT_EQ(Received(), before + 1);
    System().Process();
    EXPECT_EQ(Held(EQuestSlot::Progress), "progress_level_4");
}

TEST_F(Quests, DaysAndWeeksEndAtMidnight) {
    SetClock({2026, 6, 6, 23, 59});  // a Saturday
    OpenAllSlots();
    const std::string daily = Held(EQuestSlot::Daily), weekly = Held(EQuestSlot::Weekly);
    EXPECT_EQ(Slot(EQuestSlot::Daily).GetTimerString(), "0:01:00");
    Pass({0, 1, 1});
    System().Process();
    EXPECT_NE(Slot(EQuestSlot::Daily).GetTimerString(), "0:00:00") << "an unfinished quest makes room";
    EXPECT_EQ(Held(EQuestSlot::Weekly), weekly);

    // On the Sunday: done, but collected a day late.
    Finish(EQuestSlot::Daily);
    const std::string finished = Held(EQuestSlot::Daily);
    Pass({24, 0, 0});
    System().Process();
    EXPECT_EQ(Held(EQuestSlot::Daily), finished);
    Slot(EQuestSlot::Daily).CollectReward();
    System().Process();
    EXPECT_NE(Held(EQuestSlot::Daily), "none");
    EXPECT_TRUE(Slot(EQuestSlot::Weekly).GetQuest());

    // Collected in time: the next comes at midnight.
    Finish(EQuestSlot::Daily);
    Slot(EQuestSlot::Daily).CollectReward();
    System().Process();
    EXPECT_EQ(Held(EQuestSlot::Daily), "none");
    EXPECT_TRUE(Slot(EQuestSlot::Daily).GetNoQuestMessage().starts_with("The next quest comes in "));
    EXPECT_EQ(Slot(EQuestSlot::Progress).GetTimerString(), "-:--:--");

    // A week that begins on a Sunday lasts eight days.
    SetClock({2026, 6, 14, 12});
    Slot(EQuestSlot::Weekly).CreateQuest();
    Pass({7, 11, 59, 0});
    System().Process();
    EXPECT_EQ(Slot(EQuestSlot::Weekly).GetTimerString(), "0:01:00");
}

TEST_F(Quests, ALockedSlotKeepsItsQuestForThePlayerWhoComesBackToIt) {
    OpenAllSlots();
    const std::string held = Held(EQuestSlot::VIP);
    ASSERT_NE(held, "none");
    // The monthly pass is not known while the game loads.
    Profile().SetCurrentLevel(1);
    SaveAndRestart();
    SaveAndRestart();
    EXPECT_EQ(Held(EQuestSlot::VIP), held);
    EXPECT_TRUE(Slot(EQuestSlot::VIP).GetReward());
}

TEST_F(Quests, ProgressRewardAndWhatIsSpentAreSavedAndFollowTheCopyThatIsLoaded) {
    UseQuests(R"(
        <QuestTypeMission Type="QuestTypeMission" MissionID="RS02" RewardID="Ore"><Settings ID="once" Weight="1" OnceEver="true" SlotProgress="true"/></QuestTypeMission>
        <QuestTypeKill Type="QuestTypeKill" MinCount="30" MaxCount="30"><Settings ID="hunt" Weight="1" SlotDaily="true"/><Type>Vehicle</Type></QuestTypeKill>)");
    OpenAllSlots();
    for (int i = 0; i < 7; ++i) System().HandleQuestEvent(EQuestEvent::Kill, EQuestKill::Vehicle);
    Hub().SaveGameNow();
    const std::string earlier = *Store().ConvertKeyValueDataToMemoryStream();
    const int reward = Slot(EQuestSlot::Daily).GetReward()->RandomSeed();

    SaveAndRestart();
    Hub().LoadGame();
    EXPECT_EQ(Held(EQuestSlot::Progress), "once") << "its mission is open by the second load";
    EXPECT_EQ(Slot(EQuestSlot::Daily).GetQuest()->GetFormattedProgress(), "7 / 30");
    EXPECT_EQ(Slot(EQuestSlot::Daily).GetReward()->RandomSeed(), reward);

    Finish(EQuestSlot::Progress);
    Slot(EQuestSlot::Progress).CollectReward();
    SaveAndRestart();
    System().Process();
    EXPECT_EQ(Held(EQuestSlot::Progress), "none");

    // The cloud's copy knows nothing of that.
    Store().LoadMemoryStreamIntoCloudData(earlier);
    Hub().OnSetUseCloudData(true);
    System().Process();
    EXPECT_EQ(Held(EQuestSlot::Progress), "once");
}

TEST_F(Quests, WhatTheCampaignOrTheRewardsNoLongerHaveDoesNoHarm) {
    UseQuests(R"(
        <QuestTypeMission Type="QuestTypeMission" MissionID="Gone"><Settings ID="gone" Weight="1" SlotDaily="true"/></QuestTypeMission>
        <QuestTypeEventCounter Type="QuestTypeEventCounter" RewardID="Gone"><Settings ID="unpaid" Weight="1" SlotProgress="true"/></QuestTypeEventCounter>)");
    OpenAllSlots();
    EXPECT_EQ(Held(EQuestSlot::Daily), "gone");
    EXPECT_EQ(Slot(EQuestSlot::Daily).GetQuest()->GetProgressBarValue(), 0);
    Finish(EQuestSlot::Progress);
    Slot(EQuestSlot::Progress).CollectReward();
    EXPECT_EQ(Received(), 0);
    SaveAndRestart();
    EXPECT_EQ(Held(EQuestSlot::Daily), "none");
}

TEST_F(Quests, ATaskThatIsNoLongerGivenOutStaysWithWhoeverHasIt) {
    OpenAllSlots();
    const QuestTypeBase* levels = System().GetQuestDef("weekly_levels");
    ASSERT_TRUE(levels);
    Slot(EQuestSlot::Weekly).TakeQuest(levels->Instantiate(EQuestSlot::Weekly));
    Finish(EQuestSlot::Weekly);
    SaveAndRestart();
    EXPECT_EQ(Held(EQuestSlot::Weekly), "weekly_levels");
    EXPECT_TRUE(Slot(EQuestSlot::Weekly).IsCompleted() && Slot(EQuestSlot::Weekly).GetReward());
}

TEST_F(Quests, WhoeverHasInvitedEveryoneIsNotAskedTo) {
    Reach("HB02");
    const QuestTypeBase* invitation = System().GetQuestDef("weekly_invite");
    ASSERT_TRUE(invitation && invitation->IsQuestValid());
    Hub().GetSettings().RewardedInvitedFBFriendID.assign(Tuning().SocialValues.MaxRewardedFBInvite, "friend");
    EXPECT_FALSE(invitation->IsQuestValid());
}

TEST_F(Quests, AQuestThatWasDoneInTheLastFrameIsNotLost) {
    OpenAllSlots();
    Slot(EQuestSlot::Progress).TakeQuest(System().GetQuestDef("progress_paint")->Instantiate(EQuestSlot::Progress));
    System().HandleQuestEvent(EQuestEvent::Complete, EQuestAct::PaintKnight);
    SaveAndRestart();
    EXPECT_TRUE(Slot(EQuestSlot::Progress).IsCompleted());
}

TEST_F(Quests, WhatIsDrawnOrDoneInTheHangarHoldsWhenTheGameIsClosedRightAfter) {
    OpenAllSlots();
    const auto reopen = [] {
        Hub().SaveGameIfRequired();
        Hub().LoadGame();
    };
    Hub().SaveGameNow();
    Pass({24, 0, 0});
    System().Process();
    const int reward = Slot(EQuestSlot::Daily).GetReward()->RandomSeed();
    reopen();
    System().Process();
    EXPECT_EQ(Slot(EQuestSlot::Daily).GetReward()->RandomSeed(), reward);
    Finish(EQuestSlot::Daily);
    reopen();
    EXPECT_TRUE(Slot(EQuestSlot::Daily).IsCompleted());
}

TEST_F(Quests, EachKindCountsWhatIsItsOwn) {
    UseQuests(R"(
        <QuestTypeKill Type="QuestTypeKill"><Settings ID="soldiers"/><Type>SmallHumanoid</Type></QuestTypeKill>
        <QuestTypeKillFaction Type="QuestTypeKillFaction" Faction="Ulvek"><Settings ID="ulveks"/></QuestTypeKillFaction>
        <QuestTypeKillFaction Type="QuestTypeKillFaction" Faction="Zovov"><Settings ID="zovov"/></QuestTypeKillFaction>
        <QuestTypeKillWithSpecificWeapon Type="QuestTypeKillWithSpecificWeapon" WeaponSubType="BattleCannon"><Settings ID="cannon"/></QuestTypeKillWithSpecificWeapon>
        <QuestTypeCrafting Type="QuestTypeCrafting" CraftingType="SpecificSubType" ItemSubType="Helm" ItemQuality="Artifact" MinGearscore="20"><Settings ID="helms"/></QuestTypeCrafting>
        <QuestTypeEventCounter Type="QuestTypeEventCounter" QuestEvent="OpenCrate"><Settings ID="crates"/></QuestTypeEventCounter>
        <QuestTypeMission Type="QuestTypeMission" QuestEvent="PatrolMission" MinMissions="1" MaxMissions="1"><Settings ID="patrol"/></QuestTypeMission>
        <QuestTypeMission Type="QuestTypeMission" MissionID="RS01" Stars="3"><Settings ID="stars"/></QuestTypeMission>
        <QuestTypeComplete Type="QuestTypeComplete" Complete="LearnCodex" TargetID="STR_CODEX_TITHE"><Settings ID="codex"/></QuestTypeComplete>
        <QuestTypeComplete Type="QuestTypeComplete" Complete="PeriodicChallengeTop" TargetValue="3"><Settings ID="top"/></QuestTypeComplete>)");
    using enum EQuestEvent;
    Hub();
    Profile().GetStats().m_cannonSubtype = ItemSubType::BattleCannon;
    Profile().GetStats().m_gunSubtype = ItemSubType::Brennet;
    Win("RS01", 3);
    AttackableObject ulvek, zovov, other, barrel;  // on no scene object, as a drop pod's unborn squad
    ulvek.ScoreDefID = "UlvekGrunt";
    zovov.ScoreDefID = "ZivarIzezod";
    other.ScoreDefID = "ulvekish";
    barrel.Faction = FactionType::DestructibleObject;
    AttackableDestructibleBodyPart turret;
    AttackInfo cannon, gun, enemys;
    cannon.Slot = enemys.Slot = ItemSlot::Weapon_Cannon;
    gun.Slot = ItemSlot::Weapon_Gun;
    enemys.Source = AttackSource::Enemy;
    const ItemPtr helm = MakeItem(ItemSubType::Helm, 20, ItemQuality::Mythical);
    const ItemPtr plainHelm = MakeItem(ItemSubType::Helm, 20, ItemQuality::Common);
    const ItemPtr boots = MakeItem(ItemSubType::Legs, 20, ItemQuality::Mythical);
    const struct {
        const char* quest;
        EQuestEvent event;
        QuestEventParam param1, param2;
        bool counts;
    } cases[] = {
        {"soldiers", Kill, EQuestKill::SmallHumanoid, {}, true},
        {"soldiers", Kill, EQuestKill::Vehicle, {}, false},
        {"soldiers", Kill, &ulvek, &gun, false},
        {"ulveks", Kill, &ulvek, &enemys, true},
        {"ulveks", Kill, &other, &gun, false},
        {"zovov", Kill, &zovov, &gun, true},
        {"zovov", Kill, &ulvek, &gun, false},
        {"ulveks", Kill, EQuestKill::SmallHumanoid, {}, false},
        {"cannon", Kill, &ulvek, &cannon, true},
        {"cannon", Kill, &barrel, &cannon, false},
        {"cannon", Kill, &turret, &cannon, false},
        {"cannon", Kill, &ulvek, &gun, false},
        {"cannon", Kill, &ulvek, &enemys, false},
        {"cannon", Kill, &ulvek, static_cast<const AttackInfo*>(nullptr), false},
        {"helms", CraftItem, helm.get(), {}, true},
        {"helms", CraftItem, plainHelm.get(), {}, false},
        {"helms", CraftItem, boots.get(), {}, false},
        {"crates", OpenCrate, {}, {}, true},
        {"crates", Massacre, {}, {}, false},
        {"patrol", PatrolMission, {}, {}, true},
        {"patrol", Mission, {}, {}, false},
        {"stars", Mission, {}, {}, true},
        {"stars", MissionChallenge, {}, {}, false},
        {"codex", Complete, EQuestAct::LearnCodex, std::string_view("STR_CODEX_TITHE"), true},
        {"codex", Complete, EQuestAct::LearnCodex, std::string_view("STR_CODEX_WORLD"), false},
        {"codex", Complete, EQuestAct::PaintKnight, {}, false},
        {"top", Complete, EQuestAct::PeriodicChallengeTop, 3, true},
        {"top", Complete, EQuestAct::PeriodicChallengeTop, 2, false},
    };
    for (const auto& c : cases) {
        const auto quest = System().GetQuestDef(c.quest)->Instantiate(EQuestSlot::Daily);
        EXPECT_FALSE(quest->IsCompleted());
        quest->HandleQuestEvent(c.event, c.param1, c.param2);
        EXPECT_EQ(quest->IsCompleted(), c.counts) << c.quest << " " << EnumName(c.event);
    }
}

TEST_F(Quests, TargetsFollowTheLevelAndExperienceStartsAnewAfterAFall) {
    UseQuests(R"(
        <QuestTypeKill Type="QuestTypeKill" MinCount="10" MaxCount="20"><Settings ID="half" Weight="1" DailyScale="0.5" SlotDaily="true"/><Type>Vehicle</Type></QuestTypeKill>
        <QuestTypeProgressCounter Type="QuestTypeProgressCounter" Counter="LevelRelative" MinCount="5" MaxCount="5"><Settings ID="levels" Weight="1" SlotWeekly="true"/></QuestTypeProgressCounter>
        <QuestTypeProgressCounter Type="QuestTypeProgressCounter" Counter="XPRelativeWithoutDying" MinCount="100" MaxCount="100"><Settings ID="unfallen" Weight="1" SlotVIP="true"/></QuestTypeProgressCounter>)");
    Reach("HB01");
    Profile().SetCurrentLevel(30);
    for (int i = 0; i < 30; ++i) {
        const int target = System().GetQuestDef("half")->Instantiate(EQuestSlot::Daily)->GetTargetCount();
        EXPECT_TRUE(target == 7 || target == 8) << target;
    }
    Profile().SetCurrentLevel(59);
    EXPECT_EQ(System().GetQuestDef("levels")->Instantiate(EQuestSlot::Weekly)->GetTargetCount(), 60);

    Profile().SetCurrentLevel(20);
    Profile().AddVIPTokens(1);
    System().Process();
    Profile().SetCurrentXP(Profile().GetCurrentXP() + 40);
    System().Process();
    EXPECT_EQ(Slot(EQuestSlot::VIP).GetQuest()->GetFormattedProgress(), "40 / 100");
    System().OnDeath();
    System().Process();
    EXPECT_EQ(Slot(EQuestSlot::VIP).GetQuest()->GetFormattedProgress(), "0 / 100");

    SaveAndRestart();
    EXPECT_EQ(Held(EQuestSlot::VIP), "unfallen");
    Profile().SetCurrentLevel(GameDataLevelling::GetPlayerLevelCap());
    System().OnDeath();
    SaveAndRestart();
    EXPECT_EQ(Held(EQuestSlot::VIP), "none") << "no more experience comes in";
}

TEST_F(Quests, TheyRestDuringThePrologue) {
    OpenAllSlots();
    Hub().BeginPrologue();
    Finish(EQuestSlot::Daily);
    EXPECT_FALSE(Slot(EQuestSlot::Daily).IsCompleted());
    Hub().EndLoadoutSwapState();
    System().Process();
    EXPECT_TRUE(Slot(EQuestSlot::Daily).IsCompleted());
}

}  // namespace
