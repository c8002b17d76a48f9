#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/assets/Asset.h"

class SoundClip;

// One effect that can be played by name.
struct ZRSoundEffect {
    static void Describe(Fields<ZRSoundEffect>& f);

    std::string ID;
    std::string Tag;                                 // a group that is muted as one: "VO", "HUD"
    std::vector<std::shared_ptr<SoundClip>> Sounds;  // each play takes one by chance
    float VolumeMin = 1;
    float VolumeMax = 1;
    float PitchRandomness = 0;     // how far the pitch may stray from 1
    float MinIntervalBetween = 0;  // scaled seconds
    float MaxDistance = 150;       // metres
    float SpatialBlend = 1;
    bool BypassEffects = false;
    bool ActAsMusic = false;  // follows the music's volume setting, and is never ducked
    bool BypassDoppler = true;

    double LastPlayedTime = 0;  // run state, on the clock of ZRAudio
};

// Effects that are loaded together. Each is played as "<bank name>_<ID>".
class ZRAudioBank : public DataAsset {
public:
    static void Describe(Fields<ZRAudioBank>& f);

    std::string m_AudioBankName;
    std::vector<ZRSoundEffect> m_Sounds;
};
