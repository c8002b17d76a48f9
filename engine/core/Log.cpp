#include "engine/core/Log.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <unistd.h>

#include <atomic>
#include <cstdio>
#include <mutex>
#include <optional>
#include <set>

#include "engine/core/LogPrinting.h"
#include "engine/core/MainThread.h"
#include "engine/core/Signal.h"

namespace {

std::atomic<std::optional<Log::Level>> g_lowestPrinted{Log::Level::Info};  // none: nothing is printed
std::atomic<int> g_keptLog = -1;                                           // its file; none before KeepIn

Signal<const Log::Entry&>& LogListeners() {
    static Signal<const Log::Entry&> listeners;
    return listeners;
}

void WriteLogEntry(int file, Log::Level level, std::string_view message) {
    static constexpr const char* kLevelNames[] = {"info", "warning", "error"};
    const std::string line = fmt::format("{}: {}\n", kLevelNames[static_cast<int>(level)], message);
    [[maybe_unused]] const ssize_t written = write(file, line.data(), line.size());  // play goes on where it fails
}

void TellLogListeners(const Log::Entry& entry) {
    static bool telling = false;
    if (telling) return;
    telling = true;
    LogListeners().Emit(entry);
    telling = false;
}

}  // namespace

std::string SourcePlace::Text() const { return file.empty() ? "(made by code)" : fmt::format("{}:{}", file, line); }

std::string_view InternFileName(std::string_view name) {
    static std::mutex mutex;
    static std::set<std::string, std::less<>> names;
    const std::scoped_lock lock(mutex);
    return *names.emplace(name).first;
}

void Log::Write(Level level, std::string_view message, Here at) {
    const std::optional<Level> lowest = g_lowestPrinted;
    if (lowest && level >= *lowest) WriteLogEntry(STDERR_FILENO, level, message);
    if (g_keptLog >= 0) WriteLogEntry(g_keptLog, level, message);

    std::string_view file = at.file_name();
    file.remove_prefix(file.rfind('/') + 1);
    Entry entry{level, std::string(message), fmt::format("{}:{}", file, at.line())};
    if (MainThread::IsCurrent()) return TellLogListeners(entry);
    MainThread::Post([entry = std::move(entry)] { TellLogListeners(entry); });
}

void Log::Slip(SourcePlace place, std::string_view message, Here at) {
    Error(fmt::format("{}: {}", place.Text(), message), at);
}

Subscription Log::Listen(std::function<void(const Entry&)> listener) {
    return LogListeners().Listen(std::move(listener));
}

void LogPrinting::From(Log::Level lowest) { g_lowestPrinted = lowest; }

void LogPrinting::Stop() { g_lowestPrinted = std::nullopt; }

void LogPrinting::Answer(std::string_view message, Log::Here at) {
    const std::optional<Log::Level> lowest = g_lowestPrinted;
    if (lowest && *lowest > Log::Level::Info) WriteLogEntry(STDERR_FILENO, Log::Level::Info, message);
    Log::Info(message, at);
}

void LogPrinting::KeepIn(const std::string& path) {
    g_keptLog = open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_APPEND | O_CLOEXEC, 0600);
}
