#pragma once

#include <functional>
#include <string>
#include <string_view>

// Small helpers of the earlier server's client.
class NakamaUtil {
public:
    static bool ShouldConnect() { return true; }
    static void CompleteStream(std::ostream& stream);

    // Into the log, and to whoever listens.
    static std::function<void(const std::string& line)>& LogMessageHandler();
    static void Log(std::string_view message) { Write("Log", message); }
    static void LogError(std::string_view message) { Write("Error", message); }
    static void LogException(std::string_view message) { Write("Exception", message); }

private:
    static void Write(std::string_view kind, std::string_view message);
};
