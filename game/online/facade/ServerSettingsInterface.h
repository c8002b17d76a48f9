#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Signal.h"
#include "engine/scene/Component.h"
#include "game/liveops/serversettings/ZRServerSettingsParser.h"
#include "game/services/analytics/Analytics.h"

// The values by which the game is tuned while it is out, for this platform and the device's region. They come with the
// release, in ZRServerSettings; nothing downloads newer ones yet. A look-up gives its fallback for a key that is not
// there, and while there are no settings.
class ServerSettingsInterface final : public Component {
public:
    enum class State { Unset, UsingCachedPendingRetry, DownloadedSuccessfully, FailedToDownloadAndFailedToLoadCache };
    friend ENUM_NAMES(State, Unset, UsingCachedPendingRetry, DownloadedSuccessfully,
                      FailedToDownloadAndFailedToLoadCache);
    using ServerSettingsDownloadedDelegate = std::function<void(bool isFirstDownload, bool usedCachedSettings)>;

    static constexpr std::string_view CURRENT_PLATFORM = "android";
    static constexpr ZRVersionNumber P_cInvalidVersionNumber{.major = -1, .minor = -1, .bugfix = -1, .other = -1};
    static constexpr std::string_view k_strServerSettingsVersionId = "ServerFile.Settings.Version";
    static constexpr std::string_view k_strRequiredClientVersionId = "GameSparks.RequiredClientVersion";
    static constexpr std::string_view k_strServerVersionId = "GameSparks.ServerVersion";
    static constexpr std::string_view k_activeAnalyticsKey = "Analytics.ActiveSystems";
    static constexpr double c_retryTimeIncreaseFactor = 1.7;

    static void Describe(Fields<ServerSettingsInterface>& f);

    // Makes the object, the first time, and processes the settings each time, which calls the callback and the
    // listeners before this returns. The callback takes the place of the last one.
    static void Init(bool isDevBuild = false, ServerSettingsDownloadedDelegate settingsDownloadedCallback = {});
    static ServerSettingsInterface* GetInstance() { return s_instance; }
    static bool IsInitialised() { return s_instance != nullptr; }
    static Signal<bool, bool>& SettingsDownloadedListeners();  // the same two answers

    static bool HasValidSettings() { return CurrentSettings() != nullptr; }
    static const ZRServerSettingsParser* CurrentSettings();
    static std::string_view CurrentPlatform() { return CURRENT_PLATFORM; }
    static const std::string& GetRegion();  // the device's: "CN"

    static bool GetBool(std::string_view key, bool fallback);
    static int GetInt(std::string_view key, int fallback);
    static float GetFloat(std::string_view key, float fallback);
    static std::string GetString(std::string_view key, std::string_view fallback = {});
    static DateTime GetDateTime(std::string_view key, DateTime fallback);
    static TimeSpan GetTimeSpan(std::string_view key, TimeSpan fallback);
    static ZRVersionNumber GetVersionNumber(std::string_view key, ZRVersionNumber fallback = {});

    static ZRVersionNumber GetRequiredClientVersion();  // the invalid one when it is not known, as is the next
    static ZRVersionNumber GetServerVersion();
    static bool IsGameUpdateAvailable();
    static std::vector<Analytics::AnalyticsSystems> GetActiveAnalyticsSystems();
    static std::string GetCheckStatus();  // for testers and support

    static ZRVersionNumber GetServerSettingsVersionLocal();
    static ZRVersionNumber GetServerSettingsVersionServer();
    static bool LocalSettingsAreInSyncWithServer();
    static const std::string& GetLocalFilename(bool isDevBuild);

    // What comes with the release. None when that is no settings file.
    std::optional<ZRServerSettingsParser> LoadConfigOverride();

    // For tests and play sessions: Set("LatestVersion", "9.0.0"). It holds until the settings are loaded again, which
    // those of the release are not.
    static void Set(std::string_view key, std::string_view json);  // or else a plain text

    ServerSettingsDownloadedDelegate DownloadedCallback;
    bool IsDevBuild = false;

private:
    static ServerSettingsInterface& GetOrCreate();
    void ProcessSettingsResponse();
    void UseConfigOverride();
    void UseCurrentSettings();

    static inline Ref<ServerSettingsInterface> s_instance;

    std::optional<ZRServerSettingsParser> m_currentSettings;
    bool m_isFirstDownload = true;  // none has come from a server so far
    TimeSpan m_settingsTimeSpan_REFRESH = TimeSpan::FromMinutes(10);
    DateTime m_timeOfLastDownload = DateTime::UnixEpoch();
    int m_downloadFailureCount = 0;
    TimeSpan m_settingsInitialRetryTimeSpan = TimeSpan::FromSeconds(1);
    TimeSpan m_settingsTimeSpan_RETRY = TimeSpan::FromSeconds(1);
    ZRVersionNumber m_cSettingsVersionNumberLocal = P_cInvalidVersionNumber;
    ZRVersionNumber m_cSettingsVersionNumberServer = P_cInvalidVersionNumber;
    State m_settingsState = State::Unset;
};
