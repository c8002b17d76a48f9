#pragma once

#include <string>
#include <vector>

#include "engine/core/PerRun.h"

// What the whole game shares across its scenes.
class Global {
public:
    // Whether a mission is running, rather than the front end.
    static bool IsInGame() { return PerRun<Flow>().s_bInGame; }
    static void SetInGame(bool inGame) { PerRun<Flow>().s_bInGame = inGame; }

    // Adds lines on the game's state to a crash report; there is none to tell of yet.
    static void CrashReportGameStateHeader(std::vector<std::string>& /*lines*/) {}

private:
    struct Flow {
        bool s_bInGame = false;
    };
};
