#pragma once

#include <string>
#include <vector>

// What is left to read of a program that a signal has ended.
struct CrashTrace {
    // From now on such an end adds the signal's name and the calls that the program was in to each of these files, and
    // then takes its course. A signal that something else waits for already, such as a sanitizer, is left to it.
    static void AppendTo(std::vector<std::string> paths);
};
