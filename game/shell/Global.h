#pragma once

#include <string>
#include <vector>

// What the whole game shares across its scenes.
class Global {
public:
    // Adds lines on the game's state to a crash report; there is none to tell of yet.
    static void CrashReportGameStateHeader(std::vector<std::string>& /*lines*/) {}
};
