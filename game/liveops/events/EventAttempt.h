#pragma once

#include <functional>
#include <string>
#include <string_view>

class GameDataPeriodicChallengeBase;

// The ways to pay for another attempt at an event. The event itself takes the price, once its mission has loaded.
class EventAttempt {
public:
    using Start = std::function<void()>;

    // The player agrees to the price first, if there is one, and must have the gold.
    static void Pay(const GameDataPeriodicChallengeBase& event, Start start);
    // {0} of the text is the price, in gold's own colour unless another is given.
    static std::string PriceText(const GameDataPeriodicChallengeBase& event, std::string_view textID,
                                 std::string_view colourTag = "");

    // A video that has been watched makes the next attempt free.
    static bool IsVideoOffered(const GameDataPeriodicChallengeBase& event);
    static void AnnounceFreeAttempt(GameDataPeriodicChallengeBase& event, Start start);

    // For the analytics. The placement is the button's.
    static void RecordVideoStarted(std::string_view placement, std::string_view leaderboardID);
    static void RecordVideoFinished(std::string_view placement, bool rewarded, std::string_view leaderboardID);
    static void RecordVideoClosed(std::string_view placement, std::string_view leaderboardID);  // unless it has ended
};
