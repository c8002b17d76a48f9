#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/Log.h"
#include "engine/scene/Component.h"

// The base of a crash-reporting service's component for one platform. The game comes with none.
class CrashReporter : public Component {
public:
    enum class Platform { IOS, Android };

    static void Describe(Fields<CrashReporter>& f);

    virtual Platform GetPlatform() const = 0;
    virtual void HandleLog(const Log::Entry& entry) = 0;

    bool m_logExceptions = true;  // whether it wants to hear the log

    std::string m_appID;
    std::function<void(std::vector<std::string>& lines)> m_gameStateHeader;  // called for each report
};

// Connects the reporters on its object to the game, or removes those of another platform.
class ZRCrashReportingSetup final : public Component {
public:
    static void Describe(Fields<ZRCrashReportingSetup>& f);

    void OnCreated() override;
};
