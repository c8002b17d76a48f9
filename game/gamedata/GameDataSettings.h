#pragma once

// What the player has chosen in the settings. They are not saved yet.
class GameDataSettings {
public:
    float SfxVolume = 1;  // 0: off
    float MusicVolume = 1;
    int UserFacingVisQualityLevel = -1;  // -1: automatic
    int UserFacingResolutionLevel = -1;
    int UserFacingLimitTo30FPS = -1;
};
