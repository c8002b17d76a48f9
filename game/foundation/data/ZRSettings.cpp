/*
 * Describes the settings asset to Fields and hands out the one instance of a run. GetInstance
 * loads the asset on demand and falls back on an object with default values, so callers always get
 * a usable reference. The lookups for log levels and the version work on whatever that instance
 * holds.
 */
#include "game/foundation/data/ZRSettings.h"

#include <utility>

#include "engine/app/Engine.h"
#include "engine/core/PerRun.h"
#include "engine/data/Fields.h"

namespace {

struct SettingsOfRun {
    std::shared_ptr<ZRSettings> asset;
    // Lives as long as the run's other state, so GetInstance can return a reference to it.
    ZRSettings defaults;
    bool reportedMissing = false;
};

}  // namespace

void ZRModuleLogLevel::Describe(Fields<ZRModuleLogLevel>& f) {
    FIELD(Module);
    FIELD(LogLevel);
}

void ZRSettings::PerBuildKind::Describe(Fields<PerBuildKind>& f) {
    FIELD(DebugAlpha);
    FIELD(MasterBeta);
    FIELD(SubmissionStore);
}

void ZRSettings::CrashReportingIds::Describe(Fields<CrashReportingIds>& f) {
    FIELD(AppID);
    FIELD(Secret);
}

// The part of DataAsset comes first, then the members declared here; a new member needs its own
// line to reach Fields.
void ZRSettings::Describe(Fields<ZRSettings>& f) {
    f.Base<DataAsset>();
    FIELD(ModuleLogLevels);
    FIELD(GameSplineDebug);
    FIELD(OnScreenDebugEnabled);
    FIELD(BuildDate);
    FIELD(BuildDefines);
    FIELD(BuildMachineOnScreenDebugEnabled);
    FIELD(BuildMachineDefinesIOS);
    FIELD(MasterBuildDefinesIOS);
    FIELD(SubmissionBuildDefinesIOS);
    FIELD(BuildMachineDefinesAndroid);
    FIELD(MasterBuildDefinesAndroid);
    FIELD(SubmissionBuildDefinesAndroid);
    FIELD(BuildMachineDefinesFacebook);
    FIELD(MasterBuildDefinesFacebook);
    FIELD(SubmissionBuildDefinesFacebook);
    FIELD(BuildMachineDefinesWin10);
    FIELD(MasterBuildDefinesWin10);
    FIELD(SubmissionBuildDefinesWin10);
    FIELD(BuildMachineDefinesTVOS);
    FIELD(MasterBuildDefinesTVOS);
    FIELD(SubmissionBuildDefinesTVOS);
    FIELD(WatermarkText);
    FIELD(ReleaseVersion);
    FIELD(BundleVersion);
    FIELD(CrashReportingIOS);
    FIELD(CrashReportingAndroid);
    FIELD(CrashReportingWin10);
    FIELD(CrashReportingTVOS);
    FIELD(CrashReportingSecret);
    FIELD(CrashReportingAppID);
    FIELD(SaveKeyText);
    FIELD(SupportScrambleKey);
}

ZRSettings& ZRSettings::GetInstance() {
    SettingsOfRun& settings = PerRun<SettingsOfRun>();
    // Before the engine exists nothing is loaded or reported and the defaults serve; a later call
    // tries again.
    if (!settings.asset && Engine::Exists()) {
        settings.asset = Assets::Load<ZRSettings>(k_strZRSettingsAssetName);
        // The exchange sets the flag and returns its old state, so the error appears once,
        // although each call retries the load while the asset is missing.
        if (!settings.asset && !std::exchange(settings.reportedMissing, true))
            Log::Error("the asset ZRSettings is missing; going on with its defaults");
    }
    // A reference taken before the asset was loaded stays on the defaults, so ask again rather
    // than keep one from early on.
    return settings.asset ? *settings.asset : settings.defaults;
}

ZRLogLevel ZRSettings::GetModuleLogLevel(std::string_view module) const {
    // The first entry wins when a module is listed twice, and the names must match in case too.
    for (const ZRModuleLogLevel& entry : ModuleLogLevels)
        if (entry.Module == module) return entry.LogLevel;
    return ZRLogLevel::Info;
}

// Gives all that follows the first dot: "2.5.1" becomes "5.1". Without a dot, find returns npos,
// adding 1 wraps it to 0, and the whole text comes back.
std::string ZRSettings::ReleaseVersionMinor() const { return ReleaseVersion.substr(ReleaseVersion.find('.') + 1); }
