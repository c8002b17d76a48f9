#pragma once

#include <string>
#include <string_view>

// The game's own switches on the command line: "developer" stands for --developer. A session sets one with `set
// option`.
class StartOptions {
public:
    static void Declare(std::string name, std::string help);  // for the life of the program
    static bool IsDeclared(std::string_view name);
    static std::string Help();  // a line for each

    static void Set(std::string name);  // for this run of the engine
    static bool IsSet(std::string_view name);
};
