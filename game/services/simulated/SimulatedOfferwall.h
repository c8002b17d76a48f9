#pragma once

#include <functional>

class SimulatedPageRow;

// Three small tasks a day, each of which pays gold: a question that somebody in the Foundry would like answered. What
// was earned is kept until it is asked for.
class SimulatedOfferwall {
public:
    static constexpr int kTasksADay = 3;
    static constexpr int kPay = 5;  // gold, for each

    struct Credits {
        int credits = 0;  // since they were last asked for
        int total = 0;
    };

    static void Open(std::function<void()> onClosed);
    static Credits TakeCredits();

private:
    static void Ask(int question, SimulatedPageRow& row);
};
