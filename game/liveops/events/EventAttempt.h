#pragma once

#include <functional>
#include <string>
#include <string_view>

class GameDataPeriodicChallengeBase;
class UIAdButton;

// The ways to pay for another attempt at an event. The event itself takes the price, once its mission has loaded.
class EventAttempt {
public:
    using Start = std::function<void()>;

    static bool IsOpen(const GameDataPeriodicChallengeBase* event);  // false after its end, and for none

    // The player agrees to the price first, if there is one, and must have the gold.
    static void Pay(const GameDataPeriodicChallengeBase& event, Start start);
    // For the buttons, with the price if there is one.
    static std::string DeployText(const GameDataPeriodicChallengeBase& event);
    static std::string RestartText(const GameDataPeriodicChallengeBase& event);

    // A video that has been watched makes the next attempt free.
    static bool IsVideoOffered(const GameDataPeriodicChallengeBase& event);
    static void OfferVideo(UIAdButton& button, std::string_view textID, bool offered);
    static void AnnounceFreeAttempt(GameDataPeriodicChallengeBase& event, Start start);
};
