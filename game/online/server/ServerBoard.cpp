#include "game/online/server/ServerBoard.h"

#include <algorithm>
#include <cmath>
#include <ranges>

#include "engine/math/Math.h"
#include "game/foundation/runtime/ZRRandom.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/hub/TextHash.h"
#include "game/online/server/GameServerData.h"
#include "game/online/server/ServerEvents.h"
#include "game/online/server/ServerRivals.h"
#include "game/online/server/ServerState.h"

namespace server_board {

constexpr std::string_view kMissionStem = "LB_Missions.challengeID.";
// Missions stay open for ever. Most rivals have played one before the player, and the rest follow.
constexpr TimeSpan kMissionOpenBefore = TimeSpan::FromDays(30);
constexpr TimeSpan kMissionOpenAfter = TimeSpan::FromDays(60);

constexpr float kShareOfBest = 2 / 3.f;  // that an event's field plays at, so that a usual run wins bronze or better
constexpr int kLatestResults = 5;        // of the player's, with that best among them
constexpr float kTalentSpread = 0.4f;    // these two on a logarithmic scale
constexpr float kLuckSpread = 0.2f;
constexpr float kMostRuns = 4;

constexpr float kWorstMatch = -12;  // rank points, on the average of a day
constexpr float kBestMatch = 20;
constexpr float kMatchForTalent = 8;
constexpr float kMostMatchesADay = 7;  // of the most zealous; most rivals fight once or twice

ZRRandom Chance(int board, const ServerRival& rival) {
    return ZRRandom(static_cast<uint32_t>(board) + static_cast<uint32_t>(rival.index) * 2'654'435'761u, true);
}

DateTime MomentIn(DateTime start, DateTime end, ZRRandom& random) {
    return start + TimeSpan::FromSeconds((end - start).TotalSeconds() * random.Range(0.f, 1.f));
}

// What the best run of a rival is worth so far, of the field's usual one; 0 without any.
float BestRun(const ServerRival& rival, int board, DateTime start, DateTime end, DateTime now) {
    ZRRandom random = Chance(board, rival);
    if (random.Range(0.f, 1.f) > rival.zeal) return 0;
    float best = 0;
    for (int runs = 1 + static_cast<int>(kMostRuns * rival.zeal * random.Range(0.f, 1.f)); runs > 0; --runs) {
        const DateTime moment = MomentIn(start, end, random);
        const float luck = (random.Range(-1.f, 1.f) + random.Range(-1.f, 1.f)) / 2;
        if (moment <= now) best = std::max(best, std::exp(kTalentSpread * rival.talent + kLuckSpread * luck));
    }
    return best;
}

// Rank points; 0 for who has not fought yet.
int SeasonPoints(const ServerRival& rival, int board, const ServerOccurrence& season, DateTime now) {
    ZRRandom random = Chance(board, rival);
    const float matchesADay = 1 + (kMostMatchesADay - 1) * std::pow(rival.zeal, 3.f);
    int points = 0;
    for (DateTime day = season.start; day < season.end && day <= now; day = day.AddDays(1)) {
        const bool plays = random.Range(0.f, 1.f) < rival.zeal;
        const float gain = random.Range(kWorstMatch, kBestMatch) + kMatchForTalent * rival.talent;
        if (MomentIn(day, day.AddDays(1), random) > now || !plays) continue;
        if (points == 0) points = GameServerData::GetInstance().SeasonStartPoints;
        points = std::max(points + Math::RoundToInt(gain * matchesADay), 1);
    }
    return points;
}

const GameDataChallenge* MissionOf(std::string_view board) {
    const size_t split = board.find('_');
    if (split == std::string_view::npos) return nullptr;
    const GameDataLevel* level = GameData::GetInstance().GetLevelByID(board.substr(0, split));
    return level ? level->GetChallenge(board.substr(split + 1)) : nullptr;
}

// What earns three stars: two are already within a careless player's reach.
int TypicalScore(const GameDataChallenge* mission) { return mission ? mission->GetThreeStarScore() : 0; }

// Events are open up to a level, and missions from a gear score on.
bool MayPlay(const ServerRival& rival, const GameDataChallenge* mission) {
    return mission ? rival.gearScore >= mission->GetEntryConditions().GetRequiredGearScore()
                   : rival.level <= ServerOccurrence::HighestLevel();
}

bool IsLentKnight(const ServerAccount& player, const ServerEventDef& event) {
    return player.EventsForLevel < event.BeginnersKnight.Level;
}

// Follows the best that the player has lately won in the event: by an average, a few days of poor play would buy an
// easy first place. The occurrence's own runs don't count, or a spoiled one would do the same for the next. Only like
// is compared with like, as one side brings a third more points than the other, and a lent knight more than one's own.
int UsualEventScore(const ServerAccount& player, const ServerOccurrence& occurrence) {
    const ServerResult* own = player.FindResult(occurrence.LeaderboardID());
    const bool lent = own ? own->Lent : IsLentKnight(player, *occurrence.event);
    int best = 0, counted = 0;
    for (const ServerResult& result : player.Results | std::views::reverse) {
        const auto earlier = ServerOccurrence::Find(result.Board);
        if (!earlier || earlier->event != occurrence.event || earlier->number >= occurrence.number) continue;
        if (earlier->EnemySide() != occurrence.EnemySide() || result.Lent != lent) continue;
        best = std::max(best, result.Best);
        if (++counted == kLatestResults) break;
    }
    // What is typical stands in for those that are missing, or a poor first day would win the second.
    if (counted < kLatestResults) best = std::max(best, occurrence.event->TypicalScore);
    return Math::RoundToInt(kShareOfBest * static_cast<float>(best));
}

}  // namespace server_board

std::string_view ServerBoard::ShortID(std::string_view id) {
    return id.starts_with(server_board::kMissionStem) ? id.substr(server_board::kMissionStem.size()) : id;
}

ServerBoard::ServerBoard(const ServerAccount& player, std::string_view id, DateTime moment) {
    using namespace server_board;
    id = ShortID(id);
    const int seed = TextHash(id);
    const ServerResult* result = player.FindResult(id);
    const auto occurrence = ServerOccurrence::Find(id);
    m_event = occurrence ? occurrence->event : nullptr;

    if (m_event && m_event->SpecialType == "Multiplayer") {
        for (const ServerRival& rival : ServerRivals::All())
            if (const int points = SeasonPoints(rival, seed, *occurrence, moment)) m_rows.push_back({&rival, points});
    } else {
        const DateTime opened = result && !m_event ? result->Since : moment;
        const DateTime start = occurrence ? occurrence->start : opened - kMissionOpenBefore;
        const DateTime end = occurrence ? occurrence->end : opened + kMissionOpenAfter;
        const GameDataChallenge* mission = m_event ? nullptr : MissionOf(id);
        const auto usual = static_cast<float>(m_event ? UsualEventScore(player, *occurrence) : TypicalScore(mission));
        for (const ServerRival& rival : ServerRivals::All()) {
            if (!MayPlay(rival, mission)) continue;
            if (const int score = Math::RoundToInt(usual * BestRun(rival, seed, start, end, moment)))
                m_rows.push_back({&rival, score});
        }
    }
    if (result) m_rows.insert(m_rows.begin(), {nullptr, result->Best});  // ahead of an equal one
    std::ranges::stable_sort(m_rows, std::ranges::greater(), &Row::score);
}

int ServerBoard::RankOf(const ServerRival* rival) const {
    const auto found = std::ranges::find(m_rows, rival, &Row::rival);
    return found == m_rows.end() ? 0 : static_cast<int>(found - m_rows.begin()) + 1;
}

int ServerBoard::RankOfPlayer() const { return RankOf(nullptr); }

int ServerBoard::TierOf(int rank) const {
    if (!m_event || rank <= 0) return -1;
    for (size_t i = 0; i < m_event->Tiers.size(); ++i) {
        const float bound = m_event->Tiers[i].Bound;
        const float lastRank = bound < 0 ? -bound : std::ceil(bound / 100 * static_cast<float>(Participants()));
        if (static_cast<float>(rank) <= lastRank) return static_cast<int>(i) + 1;
    }
    return static_cast<int>(m_event->Tiers.size());
}

const ServerRival* ServerBoard::FriendOvertaken(int before, int after) const {
    for (const Row& row : m_rows)
        if (row.rival && !row.rival->ownName.empty() && row.score < after && row.score >= before) return row.rival;
    return nullptr;
}

int ServerBoard::Post(ServerAccount& player, std::string_view id, int score, DateTime moment) {
    id = ShortID(id);
    ServerResult* result = player.FindResult(id);
    if (!result) {
        const auto occurrence = ServerOccurrence::Find(id);
        const bool lent = occurrence && server_board::IsLentKnight(player, *occurrence->event);
        player.Results.push_back({.Board = std::string(id), .Best = score, .Since = moment, .Lent = lent});
        return 0;
    }
    const int before = result->Best;
    result->Best = std::max(before, score);
    return before;
}
