#pragma once

#include <string>
#include <string_view>

#include "game/foundation/diagnostics/ZRLog.h"

// The log of one manager or service: "ZRAudio.cpp (40) ZRAudio: no such bank". Lines below the module's threshold in
// ZRSettings are dropped. Its owner keeps it as a member, since sources share file-level names:
//
//     static inline const ZRModuleLog s_Log{"ZRAudio"};
class ZRModuleLog {
public:
    using Here = std::source_location;

    static ZRModuleLog Create(std::string name) { return ZRModuleLog(std::move(name)); }
    explicit ZRModuleLog(std::string name);
    ~ZRModuleLog();
    ZRModuleLog(const ZRModuleLog&) = delete;
    ZRModuleLog& operator=(const ZRModuleLog&) = delete;

    void Write(std::string_view message, ZRLogLevel level = ZRLogLevel::Info, Here at = Here::current()) const;
    void WriteWarning(std::string_view message, Here at = Here::current()) const {
        Write(message, ZRLogLevel::Warning, at);
    }
    void WriteError(std::string_view message, Here at = Here::current()) const {
        Write(message, ZRLogLevel::Error, at);
    }

    // To ask before putting a costly message together.
    bool Admits(ZRLogLevel level) const;

private:
    struct Thresholds;

    std::string m_strModuleName;
    mutable bool m_bInited = false;  // the threshold is read once in a run
    mutable ZRLogLevel m_eLogLevel = ZRLogLevel::Info;
};
