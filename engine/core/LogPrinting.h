#pragma once

#include "engine/core/Log.h"

// What of the log is also printed to the standard error stream, and where all of it is kept.
struct LogPrinting {
    static void From(Log::Level lowest);  // at first Info, which is everything
    static void Stop();                   // until the next From

    // An info entry that is printed whatever the lowest level: somebody at the terminal has asked for it.
    static void Answer(std::string_view message, Log::Here at = Log::Here::current());

    // Begins a file that only its owner may read, with all that is logged from now on.
    static void KeepIn(const std::string& path);
};
