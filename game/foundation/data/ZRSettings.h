#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/Asset.h"
#include "game/foundation/diagnostics/ZRLog.h"

struct ZRModuleLogLevel {
    static void Describe(Fields<ZRModuleLogLevel>& f);

    std::string Module;
    ZRLogLevel LogLevel = ZRLogLevel::Info;
};

// What is settled when a release is built: its version, its log thresholds and its debugging switches.
class ZRSettings final : public DataAsset {
public:
    static constexpr std::string_view k_strZRSettingsAssetName = "ZRSettings";

    // One text for each kind of build of one platform.
    struct PerBuildKind {
        static void Describe(Fields<PerBuildKind>& f);

        std::string DebugAlpha, MasterBeta, SubmissionStore;
    };
    struct CrashReportingIds {
        static void Describe(Fields<CrashReportingIds>& f);

        PerBuildKind AppID, Secret;
    };

    static void Describe(Fields<ZRSettings>& f);

    // While the asset is missing: the defaults, after one error in the log.
    static ZRSettings& GetInstance();

    ZRLogLevel GetModuleLogLevel(std::string_view module) const;
    std::string ReleaseVersionMinor() const;  // "3.2" of "5.3.2"

    std::vector<ZRModuleLogLevel> ModuleLogLevels;
    bool GameSplineDebug = false;
    bool OnScreenDebugEnabled = true;  // failed asserts are shown on screen
    std::string BuildDate;
    std::string BuildDefines;

    // For build tools only.
    bool BuildMachineOnScreenDebugEnabled = false;
    std::string BuildMachineDefinesIOS, MasterBuildDefinesIOS, SubmissionBuildDefinesIOS;
    std::string BuildMachineDefinesAndroid, MasterBuildDefinesAndroid, SubmissionBuildDefinesAndroid;
    std::string BuildMachineDefinesFacebook, MasterBuildDefinesFacebook, SubmissionBuildDefinesFacebook;
    std::string BuildMachineDefinesWin10, MasterBuildDefinesWin10, SubmissionBuildDefinesWin10;
    std::string BuildMachineDefinesTVOS, MasterBuildDefinesTVOS, SubmissionBuildDefinesTVOS;

    std::string WatermarkText;           // shown at start-up with the build date, unless it is empty
    std::string ReleaseVersion = "1.0";  // a release is 5.0.0 to 9.19.19, which is all that a save can carry
    std::string BundleVersion = "1";

    CrashReportingIds CrashReportingIOS, CrashReportingAndroid, CrashReportingWin10, CrashReportingTVOS;
    std::string CrashReportingSecret, CrashReportingAppID;  // those of the running build

    // Eight characters. Part of the save format and no secret: with another, no existing save can be read.
    std::string SaveKeyText = "73920485";
    // 19 bytes in hexadecimal, with which support reads the data in an e-mail. No secret either.
    std::string SupportScrambleKey = "5C1E9A47D3B8620FE4795AC1368DF02B7E94A6";
};
