/*
 * Holds the tuning values of the running game and answers look-ups by key. Init() makes the
 * component and runs ProcessSettingsResponse(), which picks a source for the settings, sets
 * m_settingsState, works out the refresh and retry spans and then tells the callback and the
 * listeners. The typed getters go through Find(), which asks the parser in m_currentSettings, or
 * gives the fallback before there is one. Once filled, m_currentSettings can be replaced but is
 * not emptied, so a failed load leaves the former values in use.
 */
#include "game/online/facade/ServerSettingsInterface.h"

#include <algorithm>

#include "engine/core/PerRun.h"
#include "engine/core/Strings.h"
#include "engine/data/Fields.h"
#include "engine/platform/Device.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/text/Culture.h"
#include "game/liveops/serversettings/ZRS3FileRetriever.h"
#include "game/liveops/serversettings/ZRServerSettings.h"
#include "game/online/facade/BackEndTime.h"

namespace server_settings_interface {

// Kept apart from the component, so that listeners can connect before Init() has made it. The two
// answers are isFirstDownload and usedCachedSettings, in that order.
struct Listeners {
    Signal<bool, bool> settingsDownloaded;
};

// Pads each part to two digits: 5 minutes and 7 seconds give "00:05:07".
std::string Countdown(TimeSpan left) {
    return Culture::Format("{0:D2}:{1:D2}:{2:D2}", left.Hours(), left.Minutes(), left.Seconds());
}

// What `get` finds in the settings in use; the fallback without any.
template <class T, class Fallback>
T Find(T (ZRServerSettingsParser::*get)(std::string_view, Fallback, std::string_view, std::string_view) const,
       std::string_view key, Fallback fallback, std::string_view region = ServerSettingsInterface::GetRegion()) {
    // T and Fallback follow from the signature of the parser method. They can differ: GetString
    // takes a string_view and returns a string, hence the T(fallback).
    const ZRServerSettingsParser* settings = ServerSettingsInterface::CurrentSettings();
    return settings ? (settings->*get)(key, fallback, ServerSettingsInterface::CURRENT_PLATFORM, region) : T(fallback);
}

// The versions that decide about the login are the same in every region.
ZRVersionNumber FindVersion(std::string_view key) {
    return Find(&ZRServerSettingsParser::GetVersionNumber, key, ServerSettingsInterface::P_cInvalidVersionNumber, {});
}

}  // namespace server_settings_interface

void ServerSettingsInterface::Describe(Fields<ServerSettingsInterface>& f) { f.Base<Component>(); }

ServerSettingsInterface& ServerSettingsInterface::GetOrCreate() {
    if (s_instance) return *s_instance;
    SceneObject& object = SceneObject::Create("[ServerSettings]");
    object.KeepAcrossScenes();
    // Set before the retriever is added, so code that runs during that Add already finds this
    // instance.
    s_instance = &object.Add<ServerSettingsInterface>();
    object.Add<ZRS3FileRetriever>();
    return *s_instance;
}

void ServerSettingsInterface::Init(bool isDevBuild, ServerSettingsDownloadedDelegate settingsDownloadedCallback) {
    ServerSettingsInterface& settings = GetOrCreate();
    // Both members are set before the processing, which calls the callback and may pick a file
    // name by IsDevBuild. An Init() without arguments clears the callback and the flag.
    settings.DownloadedCallback = std::move(settingsDownloadedCallback);
    settings.IsDevBuild = isDevBuild;
    settings.ProcessSettingsResponse();
}

Signal<bool, bool>& ServerSettingsInterface::SettingsDownloadedListeners() {
    return PerRun<server_settings_interface::Listeners>().settingsDownloaded;
}

void ServerSettingsInterface::ProcessSettingsResponse() {
    // Set for failures as well, since GetCheckStatus() measures both the refresh and the retry
    // from here.
    m_timeOfLastDownload = BackEndTime::GetCurrentSyncedUTCTime();
    if (ZRServerSettings::ForceLoadCachedSettings()) {
        UseConfigOverride();
        // The first failure waits the initial second, each later one 1.7 times the last: 1 s, 1.7
        // s, 2.89 s, up to the refresh span. The test needs the count from before this failure, so
        // it goes up only afterwards.
        m_settingsTimeSpan_RETRY =
            m_downloadFailureCount > 0
                ? std::min(m_settingsTimeSpan_RETRY * c_retryTimeIncreaseFactor, m_settingsTimeSpan_REFRESH)
                : m_settingsInitialRetryTimeSpan;
        ++m_downloadFailureCount;
    } else {
        m_downloadFailureCount = 0;
        // Both versions start as the invalid one, so a first pass finds them equal and takes
        // UseCurrentSettings(). A local version above the server's leads back to the release's
        // settings.
        if (m_cSettingsVersionNumberServer >= m_cSettingsVersionNumberLocal)
            UseCurrentSettings();
        else
            UseConfigOverride();
        // Read once the settings are in place, as they may hold the key; without it the present
        // span stays.
        m_settingsTimeSpan_REFRESH = GetTimeSpan("Settings.RefreshTimeSpan", m_settingsTimeSpan_REFRESH);
        m_settingsTimeSpan_RETRY = m_settingsInitialRetryTimeSpan;
    }
    // After a failed load neither the callback nor the listeners are called, even if former
    // settings are still in use.
    if (m_settingsState == State::Unset || m_settingsState == State::FailedToDownloadAndFailedToLoadCache) return;

    // Both answers are taken before the callback, since a nested pass can change the members, and
    // the listeners must hear the same as the callback did.
    const bool isFirst = m_isFirstDownload;
    const bool cached = m_settingsState == State::UsingCachedPendingRetry;
    // A callback may process them again, and put another in its own place.
    if (const ServerSettingsDownloadedDelegate callback = DownloadedCallback) callback(isFirst, cached);
    SettingsDownloadedListeners().Emit(isFirst, cached);
    // Cached settings do not use up the first download: isFirst stays true until a pass ends in
    // DownloadedSuccessfully.
    if (!cached) m_isFirstDownload = false;
}

// Loads the release's settings anew over those in use, values from Set() included. When the text
// does not parse, only the state changes and the former settings stay.
void ServerSettingsInterface::UseConfigOverride() {
    std::optional<ZRServerSettingsParser> loaded = LoadConfigOverride();
    m_settingsState = loaded ? State::UsingCachedPendingRetry : State::FailedToDownloadAndFailedToLoadCache;
    if (loaded) m_currentSettings = std::move(loaded);
}

// Keeps the settings already in use, with what Set() put there, and loads the release's only when
// there are none.
void ServerSettingsInterface::UseCurrentSettings() {
    if (!m_currentSettings) m_currentSettings = LoadConfigOverride();  // the first time
    if (!m_currentSettings) {
        m_settingsState = State::FailedToDownloadAndFailedToLoadCache;
        return;
    }
    // An empty file name turns the saving off.
    if (const std::string& file = GetLocalFilename(IsDevBuild); !file.empty()) m_currentSettings->Save(file);
    // Read from the settings in use, since Set() may have made them without LoadConfigOverride(),
    // which otherwise notes the version.
    m_cSettingsVersionNumberLocal = m_currentSettings->GetVersionNumber(k_strServerSettingsVersionId,
                                                                        P_cInvalidVersionNumber, CURRENT_PLATFORM, {});
    m_settingsState = State::DownloadedSuccessfully;
}

std::optional<ZRServerSettingsParser> ServerSettingsInterface::LoadConfigOverride() {
    // A copy, because the next step edits it. Every backslash goes, also one inside a value: a\nb
    // ends up as anb.
    std::string text = ZRServerSettings::LocalConfigOverride();
    std::erase(text, '\\');  // it may have been pasted in with its quotes escaped
    ZRServerSettingsParser settings;
    if (!settings.Parse(text)) return {};
    // Written only once the text has parsed, so a failed load keeps the former version.
    m_cSettingsVersionNumberLocal =
        settings.GetVersionNumber(k_strServerSettingsVersionId, P_cInvalidVersionNumber, CURRENT_PLATFORM, {});
    return settings;
}

// Look-ups

const ZRServerSettingsParser* ServerSettingsInterface::CurrentSettings() {
    // The pointer leads into the instance, where a later pass or Set() can change the contents, so
    // fetch it anew for each use.
    return s_instance && s_instance->m_currentSettings ? &*s_instance->m_currentSettings : nullptr;
}

const std::string& ServerSettingsInterface::GetRegion() { return Device::Facts().region; }

bool ServerSettingsInterface::GetBool(std::string_view key, bool fallback) {
    return server_settings_interface::Find(&ZRServerSettingsParser::GetBool, key, fallback);
}

int ServerSettingsInterface::GetInt(std::string_view key, int fallback) {
    return server_settings_interface::Find(&ZRServerSettingsParser::GetInt, key, fallback);
}

float ServerSettingsInterface::GetFloat(std::string_view key, float fallback) {
    return server_settings_interface::Find(&ZRServerSettingsParser::GetFloat, key, fallback);
}

std::string ServerSettingsInterface::GetString(std::string_view key, std::string_view fallback) {
    return server_settings_interface::Find(&ZRServerSettingsParser::GetString, key, fallback);
}

DateTime ServerSettingsInterface::GetDateTime(std::string_view key, DateTime fallback) {
    return server_settings_interface::Find(&ZRServerSettingsParser::GetDateTime, key, fallback);
}

TimeSpan ServerSettingsInterface::GetTimeSpan(std::string_view key, TimeSpan fallback) {
    return server_settings_interface::Find(&ZRServerSettingsParser::GetTimeSpan, key, fallback);
}

ZRVersionNumber ServerSettingsInterface::GetVersionNumber(std::string_view key, ZRVersionNumber fallback) {
    return server_settings_interface::Find(&ZRServerSettingsParser::GetVersionNumber, key, fallback);
}

ZRVersionNumber ServerSettingsInterface::GetRequiredClientVersion() {
    return server_settings_interface::FindVersion(k_strRequiredClientVersionId);
}

ZRVersionNumber ServerSettingsInterface::GetServerVersion() {
    return server_settings_interface::FindVersion(k_strServerVersionId);
}

bool ServerSettingsInterface::IsGameUpdateAvailable() {
    const ZRVersionNumber running = ZRVersionNumber::GetCurrentVersionNumber();
    // The running version is its own fallback: without the key the two are equal and the answer is
    // false. With 1.4.0 running, a LatestVersion of 1.5.0 gives true.
    return !running.NotSet() && GetVersionNumber("LatestVersion", running) > running;
}

std::vector<Analytics::AnalyticsSystems> ServerSettingsInterface::GetActiveAnalyticsSystems() {
    std::vector<Analytics::AnalyticsSystems> systems;
    // Held in a local, so that the text outlives the pieces which the loop reads as views. Names
    // that match no system are skipped.
    const std::string names = GetString(k_activeAnalyticsKey);
    for (std::string_view name : Strings::Split(names, ','))
        if (const auto system = EnumFromName<Analytics::AnalyticsSystems>(name)) systems.push_back(*system);
    return systems;
}

std::string ServerSettingsInterface::GetCheckStatus() {
    using server_settings_interface::Countdown;
    // Comes first, so being offline hides whatever state the settings are in.
    if (!Device::IsNetworkReachable()) return "(No Internet)";
    if (!s_instance) return "(Not initialised)";
    const ServerSettingsInterface& self = *s_instance;
    const TimeSpan sinceLast = BackEndTime::GetCurrentSyncedUTCTime() - self.m_timeOfLastDownload;
    switch (self.m_settingsState) {
    case State::Unset: return "(Not initialised)";
    case State::DownloadedSuccessfully: {
        // A refresh span of 10 minutes and a last pass 4 minutes ago give "(Next Check in
        // 00:06:00)".
        const TimeSpan left = self.m_settingsTimeSpan_REFRESH - sinceLast;
        return left <= TimeSpan::Zero() ? "(Check due now!)" : "(Next Check in " + Countdown(left) + ")";
    }
    case State::UsingCachedPendingRetry:
    case State::FailedToDownloadAndFailedToLoadCache: {
        const TimeSpan left = self.m_settingsTimeSpan_RETRY - sinceLast;
        if (left <= TimeSpan::Zero()) return "(Retry due now!)";
        return Culture::Format("(Download failed, Retry #{0} due in {1})", self.m_downloadFailureCount,
                               Countdown(left));
    }
    }
    // Reached only by a value outside the enumeration, as each state returns above.
    return "(Unknown state)";
}

ZRVersionNumber ServerSettingsInterface::GetServerSettingsVersionLocal() {
    return s_instance ? s_instance->m_cSettingsVersionNumberLocal : P_cInvalidVersionNumber;
}

ZRVersionNumber ServerSettingsInterface::GetServerSettingsVersionServer() {
    return s_instance ? s_instance->m_cSettingsVersionNumberServer : P_cInvalidVersionNumber;
}

bool ServerSettingsInterface::LocalSettingsAreInSyncWithServer() {
    // Before there is an instance both are the invalid version, which counts as in sync.
    return GetServerSettingsVersionLocal() == GetServerSettingsVersionServer();
}

const std::string& ServerSettingsInterface::GetLocalFilename(bool isDevBuild) {
    return isDevBuild ? ZRServerSettings::S3LocalFileNameDev() : ZRServerSettings::S3LocalFileName();
}

// Changes one value in place, making the instance if need be. It starts no pass, so neither the
// callback nor the listeners hear of it.
void ServerSettingsInterface::Set(std::string_view key, std::string_view json) {
    std::optional<ZRServerSettingsParser>& settings = GetOrCreate().m_currentSettings;
    if (!settings) settings.emplace();
    // Text that is JSON keeps its type, so 5 becomes a number; 9.0.0 is not JSON and is stored as
    // a string.
    settings->Set(key, JsonValue::Parse(json).value_or(JsonValue{std::string(json)}));
}
