#pragma once

#include <memory>

#include "engine/scene/Component.h"

class SoundClip;

// Plays one clip at a time at its object's place. It keeps going at any time scale, and stops when it is hidden or
// switched off. The settings may be written at any time; what they are at the end of a frame is heard.
class SoundSource : public Component {
public:
    static void Describe(Fields<SoundSource>& f);

    float volume = 1;  // 0 to 1
    float pitch = 1;   // also the speed
    bool loop = false;
    bool mute = false;
    bool playOnEnable = false;
    float spatialBlend = 0;   // 0: the same everywhere, 1: placed in the world
    float minDistance = 10;   // metres; beyond, twice as far is half as loud
    float maxDistance = 500;  // metres; beyond, it gets no quieter
    float dopplerLevel = 0;
    bool bypassEffects = false;  // the LowPassFilter on its object
    bool ignoreListenerVolume = false;

    const std::shared_ptr<SoundClip>& Clip() const { return m_clip; }
    void SetClip(std::shared_ptr<SoundClip> clip);  // stops

    void Play();  // goes on after a pause or from a position just set, else from the start
    void Stop();
    void Pause();
    void Resume();  // only what is paused
    bool IsPlaying() const { return m_state == State::Playing; }
    bool IsPaused() const { return m_state == State::Paused; }

    float ClipTime() const { return static_cast<float>(m_clipTime); }  // seconds; 0 once it has stopped
    void SetClipTime(float seconds);

    void OnEnabled() override;
    void OnDisabled() override { Stop(); }

private:
    friend class Audio;
    enum class State { Stopped, Playing, Paused };

    std::shared_ptr<SoundClip> m_clip;  // "clip" in files
    State m_state = State::Stopped;
    double m_clipTime = 0;
    bool m_needsNewVoice = false;
    bool m_known = false;  // to Audio
};

// Muffles the SoundSource on the same object.
class LowPassFilter : public Component {
public:
    static constexpr float kOpen = 22000;  // hertz
    static void Describe(Fields<LowPassFilter>& f);

    float cutoff = kOpen;  // hertz
};
