#pragma once

#include <source_location>
#include <string>
#include <string_view>

#include "engine/math/Color.h"
#include "engine/math/Math.h"
#include "game/foundation/diagnostics/ZROnScreenAsserts.h"

// Asserts that say where they failed, and other aids for developers.
class ZRDebug {
public:
    using Here = std::source_location;
    using MsgType = ZROnScreenAsserts::MsgType;

    struct StackStrings {
        std::string declaringType;  // empty for a free function
        std::string method;
        std::string file;  // "Gun.cpp(40)"
    };

    static void Assert(bool condition, Here at = Here::current());  // throws
    // Writes a framed message to the log, unless it is an Info, and shows it on the panel. The game goes on.
    static void Assert(bool condition, std::string_view info, MsgType type = MsgType::Assert,
                       Here at = Here::current());
    static StackStrings GetStackStrings(Here at = Here::current());

    static void Error(std::string_view message, Here at = Here::current());
    static void Warning(std::string_view message, Here at = Here::current());
    static void Info(std::string_view message, Here at = Here::current());

    // On the ground under `position`, while the debug topic "circles" is shown.
    static void DrawCircle(Vec3 position, Color color, float radius);
};
