#pragma once

#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/app/EngineOptions.h"

// What the program was asked to do.
struct CommandLine {
    static const char* const kOptionsHelp;

    static CommandLine Parse(std::span<const std::string_view> arguments);

    std::string mistake;  // empty when all was understood
    bool help = false;
    bool version = false;
    EngineOptions engine;  // without a data folder unless one was named
    std::string scene;
    std::string view;
    std::string script;
    std::vector<std::string> shownTopics;
    std::vector<std::pair<std::string, std::string>> startOptions;  // see StartOptions; with their values
};

// Where the desktop keeps a program's files for its user; empty for a user without a home.
std::string UserDataFolder(std::string_view programName);

// Where the desktop keeps its user's photos, as a file manager names it; empty for a user without a home.
std::string UserPicturesFolder();
