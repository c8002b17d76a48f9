#pragma once

#include <map>
#include <set>
#include <string>
#include <string_view>

#include "engine/core/EnumNames.h"
#include "engine/core/PerRun.h"

enum class ServerTimedEvent { XJPhotoComp, XJPhotoCompAR };
ENUM_NAMES(ServerTimedEvent, XJPhotoComp, XJPhotoCompAR)

// The sales, timed events and switches that the server has announced. Without a server there are none.
class NakamaSalesManager {
public:
    static void RefreshSalesData() {}
    static bool IsServerTimedEventActive(ServerTimedEvent event) { return Known().timedEvents.contains(event); }
    static bool GetServerVariableOrFallback(const std::string& name, bool fallback) {
        return Known().variables.contains(name) ? Known().variables.at(name) : fallback;
    }

    struct Announcements {
        std::set<ServerTimedEvent> timedEvents;
        std::map<std::string, bool> variables;
    };
    static Announcements& Known() { return PerRun<Announcements>(); }
};
