#pragma once

#include <source_location>
#include <string>
#include <string_view>

#include "engine/core/EnumNames.h"

class ZRModuleLog;

enum class ZRLogLevel { Info, ImportantInfo, Warning, Error };
ENUM_NAMES(ZRLogLevel, Info, ImportantInfo, Warning, Error);

// Writes lines that belong to no module, unfiltered: "Gun.cpp (40):out of shells".
class ZRLog {
public:
    using Here = std::source_location;

    static void Write(std::string_view message, ZRLogLevel level = ZRLogLevel::Info, Here at = Here::current());

    // The first log of a name stays.
    static void RegisterModuleLog(std::string_view name, const ZRModuleLog& log);
    static const ZRModuleLog* FindModuleLog(std::string_view name);

    static std::string_view SourceFileName(Here at);  // without its folders; empty when it is not known

private:
    friend class ZRModuleLog;

    static void UnregisterModuleLog(std::string_view name, const ZRModuleLog& log);
    static void WriteLine(std::string_view afterPlace, std::string_view message, ZRLogLevel level, Here at);
};
