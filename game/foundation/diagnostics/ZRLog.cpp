/*
 * Puts file and line in front of a message for the engine's log, and keeps a table of the module
 * logs by name. ZRLog::Write and ZRModuleLog::Write both end in WriteLine and differ in what
 * follows the place. The table holds bare pointers, so a module log has to leave it before it
 * dies, as its destructor sees to.
 */
#include "game/foundation/diagnostics/ZRLog.h"

#include <fmt/format.h>

#include <map>

#include "engine/core/Log.h"

namespace {

// Most module logs are statics, so their table is as old as the program rather than the run.
auto& ModuleLogs() {
    // Built at the first call, so statics of other sources can register in whatever order they
    // start. Being complete before that first log is, it is also destroyed after it.
    static std::map<std::string, const ZRModuleLog*, std::less<>> s_ModuleLogs;
    return s_ModuleLogs;
}

Log::Level SeverityOf(ZRLogLevel level) {
    // ImportantInfo differs from Info only for module thresholds; in the engine's log both are
    // Info.
    if (level == ZRLogLevel::Error) return Log::Level::Error;
    return level == ZRLogLevel::Warning ? Log::Level::Warning : Log::Level::Info;
}

}  // namespace

void ZRLog::Write(std::string_view message, ZRLogLevel level, Here at) { WriteLine(":", message, level, at); }

void ZRLog::RegisterModuleLog(std::string_view name, const ZRModuleLog& log) { ModuleLogs().emplace(name, &log); }

const ZRModuleLog* ZRLog::FindModuleLog(std::string_view name) {
    const auto found = ModuleLogs().find(name);
    return found == ModuleLogs().end() ? nullptr : found->second;
}

void ZRLog::UnregisterModuleLog(std::string_view name, const ZRModuleLog& log) {
    // A log whose name was already taken never got in, and its end must not remove the first one's
    // entry.
    if (FindModuleLog(name) == &log) ModuleLogs().erase(ModuleLogs().find(name));
}

void ZRLog::WriteLine(std::string_view afterPlace, std::string_view message, ZRLogLevel level, Here at) {
    const std::string_view file = SourceFileName(at);
    std::string place = file.empty() ? "" : fmt::format("{} ({}){}", file, at.line(), afterPlace);
    Log::Write(SeverityOf(level), place.append(message), at);
}

std::string_view ZRLog::SourceFileName(Here at) {
    const std::string_view path = at.file_name();
    return path.substr(path.rfind('/') + 1);
}
