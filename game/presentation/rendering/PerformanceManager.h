#pragma once

#include <string>

#include "engine/core/EnumNames.h"

enum class EPerformanceLevel { Low, Medium, High, Higher, Ultra };  // the engine's quality levels
ENUM_NAMES(EPerformanceLevel, Low, Medium, High, Higher, Ultra);
enum class EUserVisualQualityLevels { Low, Medium, High, SuperHigh };
ENUM_NAMES(EUserVisualQualityLevels, Low, Medium, High, SuperHigh);
enum class EUserResolutionLevels { Lowest, Reduced, Full };
ENUM_NAMES(EUserResolutionLevels, Lowest, Reduced, Full);

// Decides how hard the device is pushed: first by what it is, then by what the player has chosen. Whatever scales with
// the device asks here. Where there is a `frontend`, false means in a mission.
class PerformanceManager {
public:
    // Chooses and applies, the first time. Every call sets the shadow distance of the place that the game is in.
    static void Init();
    static void ChoosePerformanceLevel_Android();
    static void SelectPerformanceSettingsFromUserSettings();
    static void ApplyPerformanceSettings();
    static void ApplyCurrentLevels();  // without going back to what the player has chosen
    static void ApplyScreenResolution();

    // The setters save the choice; it acts from the next ApplyPerformanceSettings on.
    static EUserVisualQualityLevels UserQualityLevel();
    static void SetUserQualityLevel(EUserVisualQualityLevels level);
    static EUserResolutionLevels UserResolutionLevel();
    static void SetUserResolutionLevel(EUserResolutionLevels level);
    static bool UserLimitTo30FPS();
    static void SetUserLimitTo30FPS(bool limit);
    static void SaveUserChoicesAnew();  // into a game that came through the cloud, which may not know this device

    static EUserVisualQualityLevels AutoQualityLevel();
    static EUserResolutionLevels AutoResolutionLevel();
    static bool AutoLimitTo30FPS();

    static EPerformanceLevel GetPerformanceLevel();
    static bool ShadowsEnabled(bool frontend);
    static bool ShadowCastingMode(bool frontend) { return ShadowsEnabled(frontend); }  // for Renderer::castShadows
    static bool SelfShadowingEnabled(bool frontend);
    static bool LowResCustomisation();
    static bool BloomEnabled(bool frontend);
    static bool ColorGradingEnabled(bool frontend);
    static EUserResolutionLevels GetOutputResolution();
    static bool GetPhysicsInterpolationMode();  // whether rigid bodies interpolate
    static bool AllowHighSpecSpecialMissions();
    static bool NeedToShowPerfWarning();

    // These hold until the next ApplyPerformanceSettings. The flags are the mission's.
    static void SetPerformanceLevel(EPerformanceLevel level);
    static void SetOutputResolution(EUserResolutionLevels level);
    static void SetBloomEnabled(bool enabled);
    static void SetColorGradingEnabled(bool enabled);
    static void SetQualityForPhotoMode(bool enable);

    // Of the picture that is drawn, which may be smaller than the window.
    static int GetNativeResolutionX();
    static int GetNativeResolutionY();
    static std::string GetPerformanceDebugInfo();
};
