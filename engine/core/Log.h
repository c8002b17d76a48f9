#pragma once

#include <functional>
#include <source_location>
#include <string>
#include <string_view>

class Subscription;

// A line of an authored file.
struct SourcePlace {
    std::string_view file;  // from InternFileName; empty for what code has made
    int line = 0;

    std::string Text() const;  // "home.scene:12"
};

// A copy of `name` that lives as long as the program, the same for equal names.
std::string_view InternFileName(std::string_view name);

// The engine's log. Any thread may write; listeners hear on the main thread.
class Log {
public:
    enum class Level { Info, Warning, Error };

    struct Entry {
        Level level;
        std::string message;
        std::string origin;  // "Gun.cpp:40"
    };

    using Here = std::source_location;
    static void Info(std::string_view message, Here at = Here::current()) { Write(Level::Info, message, at); }
    static void Warning(std::string_view message, Here at = Here::current()) { Write(Level::Warning, message, at); }
    static void Error(std::string_view message, Here at = Here::current()) { Write(Level::Error, message, at); }
    static void Write(Level level, std::string_view message, Here at = Here::current());

    // An error in an authored file: "home.scene:12: no such field: m_fadRate".
    static void Slip(SourcePlace place, std::string_view message, Here at = Here::current());

    // What a listener logs while it is being called is printed, but not handed to listeners.
    static Subscription Listen(std::function<void(const Entry&)> listener);
};
