/*
 * Filters a module's lines by a threshold that is fetched from ZRSettings at the first message or
 * query, not at construction. Each log that has fetched it joins the run's Thresholds, whose
 * destructor resets the flags so that the logs read afresh.
 */
#include "game/foundation/diagnostics/ZRModuleLog.h"

#include <fmt/format.h>

#include <vector>

#include "engine/core/PerRun.h"
#include "game/foundation/data/ZRSettings.h"

// The logs that have read their threshold in this run; the next may have other settings.
struct ZRModuleLog::Thresholds {
    ~Thresholds() {
        for (const ZRModuleLog* log : readBy) log->m_bInited = false;
    }

    std::vector<const ZRModuleLog*> readBy;
};

ZRModuleLog::ZRModuleLog(std::string name) : m_strModuleName(std::move(name)) {
    ZRLog::RegisterModuleLog(m_strModuleName, *this);
}

ZRModuleLog::~ZRModuleLog() {
    ZRLog::UnregisterModuleLog(m_strModuleName, *this);
    // Otherwise Thresholds would later write to a log that is gone.
    if (m_bInited) std::erase(PerRun<Thresholds>().readBy, this);
}

void ZRModuleLog::Write(std::string_view message, ZRLogLevel level, Here at) const {
    if (Admits(level)) ZRLog::WriteLine(" ", fmt::format("{}: {}", m_strModuleName, message), level, at);
}

bool ZRModuleLog::Admits(ZRLogLevel level) const {
    if (!m_bInited) {
        m_eLogLevel = ZRSettings::GetInstance().GetModuleLogLevel(m_strModuleName);
        m_bInited = true;
        PerRun<Thresholds>().readBy.push_back(this);
    }
    // Relies on the order of the enum: a threshold of Warning admits Warning and Error and drops
    // the two below.
    return level >= m_eLogLevel;
}
