#pragma once

#include <string_view>
#include <vector>

#include "game/foundation/data/DateTime.h"

struct ServerAccount;
struct ServerEventDef;
struct ServerRival;

// A leaderboard as it stands at one moment: the player among the rivals. The rivals play by the clock, so it moves
// while the player is away. On a mission they do about as well as its stars ask for. An event's patrol is always
// another one, so there they are measured by the player's own results of earlier days.
class ServerBoard {
public:
    struct Row {
        const ServerRival* rival = nullptr;  // none: the player
        int score = 0;
    };

    ServerBoard(const ServerAccount& player, std::string_view id, DateTime moment);

    const std::vector<Row>& Rows() const { return m_rows; }  // the best first
    int Participants() const { return static_cast<int>(m_rows.size()); }
    int RankOfPlayer() const;  // from 1; 0 for none
    int RankOf(const ServerRival* rival) const;
    int TierOf(int rank) const;  // from 1; -1 where there are none
    // The best friend whom the player has left behind by coming from one score to another.
    const ServerRival* FriendOvertaken(int before, int after) const;

    // Keeps the best. Gives what it was before, or 0.
    static int Post(ServerAccount& player, std::string_view id, int score, DateTime moment);
    // Missions have leaderboards by two names: "LB_Missions.challengeID.RS01_Story" is "RS01_Story".
    static std::string_view ShortID(std::string_view id);

private:
    const ServerEventDef* m_event = nullptr;
    std::vector<Row> m_rows;
};
