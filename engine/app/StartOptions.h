#pragma once

#include <string>
#include <string_view>

// The game's own switches on the command line: "developer" stands for --developer. A session sets one with `set
// option`.
class StartOptions {
public:
    // For the life of the program. One that needs a value names its kind: "FILE".
    static void Declare(std::string name, std::string help, std::string valueKind = {});
    static bool IsDeclared(std::string_view name);
    static bool NeedsValue(std::string_view name);
    static std::string Help();  // a line for each

    static void Set(std::string name, std::string value = {});  // for this run of the engine
    static bool IsSet(std::string_view name);
    static std::string Value(std::string_view name);  // empty when it was not set
};
