#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/online/facade/BackEndFriend.h"

// A score on its way to the server, kept until the server has confirmed or refused it.
struct ScorePostData {
    std::string m_type;              // "Campaign" or "PeriodicChallenge"
    float m_timeBeforeRetrying = 0;  // seconds
    int m_postAttemptCount = 0;
    int m_score = 0;               // -1: an event's standing is asked for, and no score posted
    std::string m_strChallengeID;  // of the leaderboard, or of the event
    int m_level = 0;               // the player's; 0 for an event
    const std::vector<BackEndFriend>* m_backendFriends =
        nullptr;  // the list itself, so that a later try has the newest
    std::function<void(int, int, int, const std::vector<float>&)> m_onScorePostedSuccess;
    std::function<void(const std::string&)> m_onScorePostedFailed;
    int m_pcIndex = 0;  // which occurrence of the event
    std::function<void(int score, int rank, int tier, int participantCount)>
        m_onPCParticipationDataRequestAndScoreOptionallyPostedSuccess;
};
