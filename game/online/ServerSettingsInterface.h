#pragma once

#include <map>
#include <string>
#include <string_view>

#include "engine/core/PerRun.h"
#include "engine/platform/Device.h"
#include "game/foundation/data/Invariant.h"
#include "game/foundation/data/TimeSpan.h"
#include "game/foundation/data/ZRVersionNumber.h"

// The values by which the server tunes the game. Each look-up gives its fallback for a key that was not sent.
class ServerSettingsInterface {
public:
    static void Set(std::string key, std::string value) { PerRun<ServerSettingsInterface>().m_values[key] = value; }

    static bool HasValidSettings() { return !PerRun<ServerSettingsInterface>().m_values.empty(); }

    static std::string GetString(std::string_view key, std::string_view fallback = {}) {
        const auto& values = PerRun<ServerSettingsInterface>().m_values;
        const auto found = values.find(key);
        return found == values.end() ? std::string(fallback) : found->second;
    }
    static int GetInt(std::string_view key, int fallback) {
        return Invariant::ParseInt(GetString(key)).value_or(fallback);
    }
    static bool GetBool(std::string_view key, bool fallback) {
        return Invariant::ParseBool(GetString(key)).value_or(fallback);
    }
    static TimeSpan GetTimeSpan(std::string_view key, TimeSpan fallback) {
        TimeSpan span;
        return ParseValue(GetString(key), span) ? span : fallback;
    }
    static ZRVersionNumber GetVersionNumber(std::string_view key, ZRVersionNumber fallback = {}) {
        const std::string text = GetString(key);
        return text.empty() ? fallback : ZRVersionNumber::ConvertFromString(text);
    }
    static std::string GetPlatform() { return "gp"; }
    static const std::string& GetRegion() { return Device::Facts().region; }  // the device's: "CN"

    // What is known while no settings have been downloaded.
    static ZRVersionNumber GetRequiredClientVersion() { return {}; }
    static ZRVersionNumber GetServerVersion() { return {}; }
    static int GetSettingsVersionNumberLocal() { return 0; }
    static int GetSettingsVersionNumberServer() { return 0; }
    static std::string GetCheckStatus() { return Device::IsNetworkReachable() ? "(Not initialised)" : "(No Internet)"; }
    // Until a server sends any, these take the place of its own.
    static void Init() {
        constexpr std::pair<const char*, const char*> kStandIns[] = {
            {"Sharing.PhotoSharing", "true"},
            {"FreeSupplyDrops.UncommonTimeSpan", "08:00:00"},
            {"FreeSupplyDrops.RareTimeSpan", "1.00:00:00"},
            {"FreeSupplyDrops.EpicTimeSpan", "4.00:00:00"},
        };
        for (const auto& [key, value] : kStandIns) PerRun<ServerSettingsInterface>().m_values.try_emplace(key, value);
    }
    static bool IsInitialised() { return HasValidSettings(); }

private:
    std::map<std::string, std::string, std::less<>> m_values;
};
