#include <fmt/ranges.h>

#include <array>
#include <cmath>
#include <map>
#include <set>

#include "engine/core/Strings.h"
#include "engine/core/WallClock.h"
#include "game/foundation/data/Invariant.h"
#include "game/foundation/runtime/ZRRandom.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "tests/game/online/server/GameServerWorld.h"
#include "tests/support/SavesInMemory.h"

namespace {

// How often somebody plays, and how well.
struct Habit {
    const char* name;
    float chanceOfDay;
    int runsADay;     // of each event
    int matchesADay;  // of the season
    float skill;      // 1 is usual
    float victories;  // share of the matches, against the middle opponent
};

constexpr Habit kHabits[] = {
    {"now and then", 0.5f, 1, 1, 1, 0.55f},
    {"every evening", 1, 2, 3, 1, 0.6f},
    {"to win", 1, 5, 6, 1.1f, 0.75f},
};

constexpr int kDays = 90;
constexpr int kTiers = 7;

// Ninety days of events, matches and the calendar, through the calls that the game makes, with restarts in between.
// The rows that it prints stand in docs/game-server.md.
class GameServerCareer : private SavesInMemory, public GameServerWorld, public testing::WithParamInterface<Habit> {
protected:
    struct Event {
        int played = 0;
        int rankSum = 0;
        int participantSum = 0;
        int scoreSum = 0;
        std::array<int, kTiers> tiers{};
    };

    static int PlayerLevel() { return GameData::GetInstance().GetPlayerData().GetCurrentLevel(); }

    void LookAtEvents() {
        const JsonValue reply = Ask("GetAllPeriodicChallenges");
        for (const JsonValue& event : List(reply, "AvailableChallenges")) {
            const JsonValue& state = Member(event, "PeriodicChallengeState");
            const std::string id = Text(event, "ChallengeID");
            const int index = Number(state, "ChallengeIndex");
            const std::string start = Text(state, "StartDate");
            if (const auto last = running.find(id); last != running.end() && index != last->second.index) {
                EXPECT_EQ(index, last->second.index + 1) << id;
                EXPECT_EQ(start, last->second.end) << id << " leaves a gap";
            }
            EXPECT_GT(Number(state, "Seed"), 0);
            running[id] = {index, Text(state, "EndDate")};
        }
    }

    void PlayEvent(const std::string& id, float usualScore) {
        for (int run = 0; run < GetParam().runsADay; ++run) {
            const float luck = random.Range(-1.f, 1.f) + random.Range(-1.f, 1.f);
            const int score = static_cast<int>(usualScore * GetParam().skill * std::exp(0.15f * luck));
            Ask("GetPCRankAndTierAndParticipantCountAndOptionallyPostScore",
                fmt::format(R"({{"PeriodicChallengeID":"{}","PeriodicChallengeIndex":{},"Score":{}}})", id,
                            running[id].index, score));
            WallClock::Skip(std::chrono::minutes(20));
        }
        entered.insert(fmt::format("{} {}", id, running[id].index));
    }

    void PlayMatches() {
        for (int match = 0; match < GetParam().matchesADay; ++match) {
            const JsonValue opponents =
                Ask("GetMultiplayerOpponentList",
                    fmt::format(R"({{"Level":{},"WargearScore":{}}})", PlayerLevel(), PlayerLevel() * 45));
            ASSERT_EQ(List(opponents, "OpponentList").size(), 3u);
            const std::string id = Text(List(opponents, "OpponentList")[1], "playerID");
            Ask("StartMultiplayerMatch", fmt::format(R"({{"OpponentID":"{}"}})", id));
            WallClock::Skip(std::chrono::minutes(10));
            const bool won = random.Range(0.f, 1.f) < GetParam().victories;
            const JsonValue result =
                Ask("StopMultiplayerMatch", fmt::format(R"({{"OpponentID":"{}","PlayerWonMatch":{}}})", id, int{won}));
            medals += Number(result, "valourMedalsEarned");
        }
        ++daysOfMatches;
        entered.insert(fmt::format("Multiplayer {}", running["Multiplayer"].index));
    }

    // "Prize_Gold_40"; what has no amount is an item.
    void CountPrize(const std::string& set) {
        const std::vector<std::string_view> words = Strings::Split(set, '_');
        if (words.size() == 3)
            prizes[std::string(words[1])] += Invariant::ParseInt(words[2]).value_or(0);
        else
            ++prizes["Item"];
    }

    void CollectRewards() {
        const JsonValue waiting = Ask("RequestPendingRewards");
        for (const JsonValue& reward : List(waiting, "RewardDataList")) {
            const std::string id = Text(Member(reward, "_id"), "$oid");
            EXPECT_TRUE(rewards.insert(id).second) << id << " came twice";
            EXPECT_FALSE(List(reward, "RewardIDs").empty()) << id;
            const std::string source = Text(reward, "RewardSource");
            ++rewardsFrom[source];
            if (source == "DailyChallenge" || source == "PeriodicChallenge") {
                Event& event = events[Text(reward, "ChallengeName")];
                ++event.played;
                event.rankSum += Number(reward, "PlayerLBPos");
                event.participantSum += Number(reward, "NumParticipants");
                event.scoreSum += Number(reward, "PlayerScore");
                ++event.tiers.at(static_cast<size_t>(Number(reward, "PlayerRankTier") - 1));
            }
            for (const JsonValue& set : List(reward, "RewardIDs")) CountPrize(set.ToText());
            const std::string removal = fmt::format(R"({{"PendingRewardToRemoveServerUID":"{}"}})", id);
            EXPECT_EQ(Text(Ask("RequestRemovePendingRewards", removal), "result"), "success");
        }
    }

    struct Running {
        int index = 0;
        std::string end;
    };
    std::map<std::string, Running> running;
    std::set<std::string> entered;
    std::set<std::string> rewards;
    std::map<std::string, int> rewardsFrom;
    std::map<std::string, int> prizes;
    std::map<std::string, Event> events;
    int daysOfMatches = 0;
    int medals = 0;
    ZRRandom random{4711};
};

}  // namespace

TEST_P(GameServerCareer, NoEventIsMissingAndEveryRewardComesOnce) {
    for (int day = 0; day < kDays; ++day) {
        GameData::GetInstance().GetPlayerData().SetCurrentLevel(5 + day / 3);
        LookAtEvents();
        CollectRewards();
        const WallClock::Moment evening = WallClock::UtcNow();
        if (random.Range(0.f, 1.f) < GetParam().chanceOfDay) {
            PlayEvent("DailyChallenge", 50'000);
            PlayEvent("RenegadeHunt", 60'000);
            PlayMatches();
        }
        if (day % 7 == 3) Restart();
        WallClock::Set(evening + std::chrono::hours(24));
    }
    WallClock::Skip(std::chrono::hours(24 * 14));  // whatever was running is over
    CollectRewards();

    EXPECT_EQ(rewardsFrom["Support"], 1);
    EXPECT_EQ(rewardsFrom["Multiplayer_Daily_Participation"], daysOfMatches);
    EXPECT_EQ(rewardsFrom["DailyChallenge"] + rewardsFrom["PeriodicChallenge"], std::ssize(entered));

    for (const auto& [name, event] : events)
        fmt::print("| {} | {} | {} | {} of {} | {} | {} |\n", GetParam().name, GameText::Get(name), event.played,
                   event.rankSum / event.played, event.participantSum / event.played, event.scoreSum / event.played,
                   fmt::join(event.tiers, " "));
    fmt::print("| {} | {} | {} | {} |\n", GetParam().name, prizes["Gold"], prizes["Medals"] + medals, prizes["Item"]);
}

INSTANTIATE_TEST_SUITE_P(Players, GameServerCareer, testing::ValuesIn(kHabits));
