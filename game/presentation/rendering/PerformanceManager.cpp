/*
 * Turns a rating of the device and the player's saved choices into engine settings. The automatic
 * choices come first, the saved ones are laid over them, and the result selects a level, a drawing
 * size and a frame rate that ApplyCurrentLevels hands to the engine. All of this state lives in
 * one Performance object per run, which the getters read. Init does the whole sequence once and
 * listens for window changes, which go through the resolution part only. The user setters store
 * and save but leave the engine alone until settings are applied.
 */
#include "game/presentation/rendering/PerformanceManager.h"

#include <fmt/format.h>

#include "engine/core/PerRun.h"
#include "engine/physics/Physics.h"
#include "engine/platform/Device.h"
#include "engine/platform/Window.h"
#include "engine/render/Graphics.h"
#include "engine/render/Quality.h"
#include "engine/render/Screen.h"
#include "engine/render/ShaderValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataSettings.h"
#include "game/presentation/rendering/KnownDevices.h"
#include "game/shell/FrontEnd.h"

namespace {

constexpr int kCappedFrameRate = 30;
constexpr int kFullFrameRate = 60;
// The step stays the same at both frame rates, so at 60 frames per second about every other frame
// has no new physics step.
constexpr float kPhysicsTimestep = 1 / 30.f;
constexpr float kFrontEndShadowDistance = 40;  // metres
constexpr float kMissionShadowDistance = 120;
constexpr int kFullShaderLOD = 250;

// What a performance level allows. TierOf leaves colorGrading at false, so it is on only after
// SetColorGradingEnabled, and applying the levels again clears it.
struct Tier {
    int shaderLOD = 50;
    bool shadows = false;
    bool lowResCustomisation = false;
    bool bloom = false;
    bool frontEndBloom = false;
    bool frontEndShadows = false;
    bool colorGrading = false;
};

// The defaults matter: the automatic choice sets quality and sometimes resolution, so its frame
// limit stays on and its resolution stays Full unless lowered.
struct Choices {
    EUserVisualQualityLevels quality = EUserVisualQualityLevels::Medium;
    EUserResolutionLevels resolution = EUserResolutionLevels::Full;
    bool limitTo30FPS = true;
};

// `automatic` is what suits the device and `user` is that with the saved choices on top. The
// fields from `level` to `targetFrameRate` are what is to be applied, and can be overridden
// without touching `user`.
struct Performance {
    bool initialised = false;
    Choices automatic, user;
    EPerformanceLevel level = EPerformanceLevel::Medium;
    EUserResolutionLevels outputResolution = EUserResolutionLevels::Full;
    int targetFrameRate = kFullFrameRate;
    bool physicsInterpolation = false;
    Tier tier;
    Subscription windowResized;
};

Performance& Perf() { return PerRun<Performance>(); }

GameDataSettings& SavedSettings() { return GameData::GetInstance().GetSettings(); }

// The comparisons rely on the order of the enum. Ultra has bloom everywhere, Higher only in the
// front end, and from High upwards the shader detail is the full 250.
Tier TierOf(EPerformanceLevel level) {
    using enum EPerformanceLevel;
    constexpr int kLowShaderLOD = 50, kMediumShaderLOD = 150;
    return {.shaderLOD = level == Low      ? kLowShaderLOD
                         : level == Medium ? kMediumShaderLOD
                                           : kFullShaderLOD,
            .shadows = level != Low,
            .lowResCustomisation = level == Low,
            .bloom = level >= Ultra,
            .frontEndBloom = level >= Higher,
            .frontEndShadows = true};
}

glm::ivec2 DrawingSize(glm::ivec2 full, EUserResolutionLevels level) {
    constexpr int kLowestHeight = 512, kMultiple = 8;
    if (level != EUserResolutionLevels::Lowest && level != EUserResolutionLevels::Reduced) return full;
    if (full.y <= kLowestHeight) return full;  // a small window is never drawn larger than it is

    glm::ivec2 size = full / 2;
    // Halving would go below 512 lines here, so the height is held at 512 and the width follows
    // the aspect ratio. 1280x720 becomes 910x512, and then 904x512 after rounding.
    if (full.y < 2 * kLowestHeight) size = {Math::TruncateToInt(float(full.x) / full.y * kLowestHeight), kLowestHeight};
    // Reduced lies midway between the lowest size and the full one. 1920x1080 halves to 960x540,
    // the midpoint is 1440x810, and rounding gives 1440x808.
    if (level == EUserResolutionLevels::Reduced) size = (size + full) / 2;
    // Rounds down to a multiple of 8. The lower bound of 1 keeps a window narrower than 8 pixels
    // from getting a width of 0, which elsewhere means full size.
    return glm::max(size / kMultiple * kMultiple, 1);
}

// Uses the height that is drawn, not the window's, so the drawing size must be set first. At 1080
// lines half is 540 and the scale is 540 * 0.0625 * 0.5 = 16.875; at 720 it is 22.5.
void ApplyScanlineScale() {
    constexpr int kTallScreen = 1000;
    const int height = PerformanceManager::GetNativeResolutionY();
    const float half = height * 0.5f;
    const float scale = half * 0.0625f * (height > kTallScreen ? 0.5f : 1);
    Graphics::Globals().SetVector("_ScanlineScale", {1, scale, scale, 1 / half});
}

void ApplyShadowsOfThePlace() {
    Quality::Current().shadows = PerformanceManager::ShadowsEnabled(FrontEnd::GetInstance());
}

// Starting from the automatic choices lets each unset field follow the device. For the frame limit
// a negative number means not chosen, and anything above 0 means on.
void TakeSavedChoices() {
    const GameDataSettings& saved = SavedSettings();
    Choices& user = Perf().user = Perf().automatic;
    // A number that is no level, as in a damaged save, counts as not chosen.
    if (const auto quality = EUserVisualQualityLevels(saved.UserFacingVisQualityLevel); !EnumName(quality).empty())
        user.quality = quality;
    if (const auto resolution = EUserResolutionLevels(saved.UserFacingResolutionLevel); !EnumName(resolution).empty())
        user.resolution = resolution;
    if (saved.UserFacingLimitTo30FPS >= 0) user.limitTo30FPS = saved.UserFacingLimitTo30FPS != 0;
}

// One that fills a wide screen may be more than the device can draw, and a small one less.
void FollowWindow() {
    // The automatic choice has to be renewed first, since the saved ones are laid over it. Level
    // and frame rate are not applied again, but an output resolution set for the moment is
    // replaced by the player's.
    PerformanceManager::ChoosePerformanceLevel_Android();
    TakeSavedChoices();
    Perf().outputResolution = Perf().user.resolution;
    PerformanceManager::ApplyScreenResolution();
    ApplyScanlineScale();
}

}  // namespace

void PerformanceManager::Init() {
    Performance& perf = Perf();
    // The guard keeps a second call from adding another listener or undoing settings made since
    // the first.
    if (!perf.initialised) {
        perf.initialised = true;
        perf.level = EPerformanceLevel::Ultra;
        perf.windowResized = Window::Instance().resized.Listen(FollowWindow);
        ChoosePerformanceLevel_Android();
        TakeSavedChoices();
        ApplyPerformanceSettings();
    }
    Quality::Current().shadowDistance = FrontEnd::GetInstance() ? kFrontEndShadowDistance : kMissionShadowDistance;
    ApplyShadowsOfThePlace();
}

// A screen below 1920 pixels, or within the device's own limit, stays at Full. For a device with a
// limit of 1920, a width of 2560 gives Reduced and 3840 gives Lowest.
void PerformanceManager::ChoosePerformanceLevel_Android() {
    constexpr int kWidestReduced = 2560, kNarrowestReduced = 1920;  // pixels
    const AndroidGPUSettings device = RateDevice(Device::Facts());
    const int width = Screen::Width();

    Choices& automatic = Perf().automatic = {.quality = device.m_quality};
    if (device.m_maxNativeXRes >= width || width < kNarrowestReduced) return;
    automatic.resolution = width > kWidestReduced ? EUserResolutionLevels::Lowest : EUserResolutionLevels::Reduced;
}

// Only records the selection; ApplyCurrentLevels passes it to the engine. SuperHigh maps to Ultra,
// so Higher is reached only through SetPerformanceLevel.
void PerformanceManager::SelectPerformanceSettingsFromUserSettings() {
    Performance& perf = Perf();
    perf.outputResolution = perf.user.resolution;
    perf.targetFrameRate = perf.user.limitTo30FPS ? kCappedFrameRate : kFullFrameRate;
    switch (perf.user.quality) {
    case EUserVisualQualityLevels::Low: return SetPerformanceLevel(EPerformanceLevel::Low);
    case EUserVisualQualityLevels::Medium: return SetPerformanceLevel(EPerformanceLevel::Medium);
    case EUserVisualQualityLevels::High: return SetPerformanceLevel(EPerformanceLevel::High);
    case EUserVisualQualityLevels::SuperHigh: return SetPerformanceLevel(EPerformanceLevel::Ultra);
    }
}

void PerformanceManager::ApplyPerformanceSettings() {
    SelectPerformanceSettingsFromUserSettings();
    ApplyCurrentLevels();
}

// The order matters in two places: the tier must be stored before the shadows are set from it, and
// the drawing size before the scanline scale is worked out. Replacing the tier also drops earlier
// bloom and colour grading overrides.
void PerformanceManager::ApplyCurrentLevels() {
    Performance& perf = Perf();
    Quality& quality = Quality::Current();
    quality.frameCap = perf.targetFrameRate;
    perf.physicsInterpolation = perf.targetFrameRate > kCappedFrameRate;
    Physics::SetFixedStep(kPhysicsTimestep);
    quality.SetLevel(int(perf.level));
    quality.verticalSync = false;
    ApplyScreenResolution();

    perf.tier = TierOf(perf.level);
    quality.shaderDetail = perf.tier.shaderLOD;
    quality.textureLimit = 0;
    ApplyShadowsOfThePlace();
    ApplyScanlineScale();
}

void PerformanceManager::ApplyScreenResolution() {
    const glm::ivec2 full(Screen::Width(), Screen::Height());
    const glm::ivec2 size = DrawingSize(full, Perf().outputResolution);
    // A size of 0 stands for drawing at the window's own size; GetNativeResolutionX and
    // GetNativeResolutionY translate it back.
    Quality::Current().drawingWidth = size == full ? 0 : size.x;
    Quality::Current().drawingHeight = size == full ? 0 : size.y;
}

void PerformanceManager::SetUserQualityLevel(EUserVisualQualityLevels level) {
    Perf().user.quality = level;
    SavedSettings().UserFacingVisQualityLevel = int(level);
    GameData::GetInstance().RequestSaveGame();
}

void PerformanceManager::SetUserResolutionLevel(EUserResolutionLevels level) {
    Perf().user.resolution = level;
    SavedSettings().UserFacingResolutionLevel = int(level);
    GameData::GetInstance().RequestSaveGame();
}

void PerformanceManager::SetUserLimitTo30FPS(bool limit) {
    Perf().user.limitTo30FPS = limit;
    SavedSettings().UserFacingLimitTo30FPS = limit ? 1 : 0;
    GameData::GetInstance().RequestSaveGame();
}

// Writes only what differs from the automatic choice, so a setting that merely follows this device
// is not fixed in the save. The values come from memory, not from the save that was just loaded.
void PerformanceManager::SaveUserChoicesAnew() {
    const Choices automatic = Perf().automatic, user = Perf().user;
    if (user.quality != automatic.quality) SetUserQualityLevel(user.quality);
    if (user.resolution != automatic.resolution) SetUserResolutionLevel(user.resolution);
    if (user.limitTo30FPS != automatic.limitTo30FPS) SetUserLimitTo30FPS(user.limitTo30FPS);
}

EUserVisualQualityLevels PerformanceManager::UserQualityLevel() { return Perf().user.quality; }
EUserResolutionLevels PerformanceManager::UserResolutionLevel() { return Perf().user.resolution; }
bool PerformanceManager::UserLimitTo30FPS() { return Perf().user.limitTo30FPS; }
EUserVisualQualityLevels PerformanceManager::AutoQualityLevel() { return Perf().automatic.quality; }
EUserResolutionLevels PerformanceManager::AutoResolutionLevel() { return Perf().automatic.resolution; }
bool PerformanceManager::AutoLimitTo30FPS() { return Perf().automatic.limitTo30FPS; }

EPerformanceLevel PerformanceManager::GetPerformanceLevel() { return Perf().level; }
EUserResolutionLevels PerformanceManager::GetOutputResolution() { return Perf().outputResolution; }
bool PerformanceManager::GetPhysicsInterpolationMode() { return Perf().physicsInterpolation; }
bool PerformanceManager::LowResCustomisation() { return Perf().tier.lowResCustomisation; }
bool PerformanceManager::SelfShadowingEnabled(bool) { return false; }
bool PerformanceManager::AllowHighSpecSpecialMissions() { return false; }
bool PerformanceManager::ColorGradingEnabled(bool frontend) { return !frontend && Perf().tier.colorGrading; }

bool PerformanceManager::ShadowsEnabled(bool frontend) {
    return frontend ? Perf().tier.frontEndShadows : Perf().tier.shadows;
}

bool PerformanceManager::BloomEnabled(bool frontend) {
    return frontend ? Perf().tier.frontEndBloom : Perf().tier.bloom;
}

// Either shortage is enough: 1499 MB warns with any number of cores, while 1500 MB with 2 cores
// does not.
bool PerformanceManager::NeedToShowPerfWarning() {
    constexpr int kLeastMegabytes = 1500, kLeastCores = 2;
    return Device::Facts().memoryMegabytes < kLeastMegabytes || Device::Facts().processorCount < kLeastCores;
}

// Level and resolution reach the engine only when they are applied, whereas the bloom and colour
// grading flags are seen by the next caller that asks.
void PerformanceManager::SetPerformanceLevel(EPerformanceLevel level) { Perf().level = level; }
void PerformanceManager::SetOutputResolution(EUserResolutionLevels level) { Perf().outputResolution = level; }
void PerformanceManager::SetBloomEnabled(bool enabled) { Perf().tier.bloom = enabled; }
void PerformanceManager::SetColorGradingEnabled(bool enabled) { Perf().tier.colorGrading = enabled; }

// Leaving photo mode restores the shader detail of the current tier, so the old value need not be
// remembered.
void PerformanceManager::SetQualityForPhotoMode(bool enable) {
    Quality::Current().shaderDetail = enable ? kFullShaderLOD : Perf().tier.shaderLOD;
}

int PerformanceManager::GetNativeResolutionX() {
    return Quality::Current().drawingWidth > 0 ? Quality::Current().drawingWidth : Screen::Width();
}

int PerformanceManager::GetNativeResolutionY() {
    return Quality::Current().drawingHeight > 0 ? Quality::Current().drawingHeight : Screen::Height();
}

// In this text NativeRes is the window's size, while CurrentRes comes from the GetNativeResolution
// functions and is the size drawn.
std::string PerformanceManager::GetPerformanceDebugInfo() {
    const DeviceFacts& device = Device::Facts();
    return fmt::format(
        "Device: {}, Model: {}\n"
        "GraphicsDevice = {}, Vendor = {}\n"
        "NativeRes = {}x{},  CurrentRes = {}x{}, DPI = {}\n"
        " MPix, VRAM = {}MB, ShaderLevel {}, MasterTextureLimit {}\n"
        "CPUs = {} ({}), Mem = {} MB\n"
        "OS = {}\n",
        device.name, device.model, device.graphicsName, device.graphicsVendor, Screen::Width(), Screen::Height(),
        GetNativeResolutionX(), GetNativeResolutionY(), device.dotsPerInch, device.graphicsMemoryMegabytes,
        device.shaderLevel, Quality::Current().textureLimit, device.processorCount, device.processor,
        device.memoryMegabytes, device.system);
}
