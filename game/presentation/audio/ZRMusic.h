#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"
#include "game/foundation/diagnostics/ZRModuleLog.h"

class LowPassFilter;
class SoundClip;
class SoundSource;

struct ZRMusicData {
    static void Describe(Fields<ZRMusicData>& f);

    std::string ID;
    std::shared_ptr<SoundClip> MusicClip;
};

// Where a track goes on after a break.
struct ZRMusicPlace {
    std::string musicID;
    float clipTime = 0;  // seconds
};

enum class EMusicPlay {
    Stopped,
    Playing,
    FadingOutForNewClip,
    EMusicPlay_FadingOut,
    Increase,
    Decrease,
    FadeCurrentClip
};

// Plays one track at a time on the SoundSource of its object, beside which there is a LowPassFilter. A new track starts
// when the old one has faded out.
class ZRMusic : public Component {
public:
    static constexpr std::string_view k_sDefaultMusicID = "Music 1";

    static void Describe(Fields<ZRMusic>& f);
    static ZRMusic* GetInstance() { return s_Instance; }

    static void SetMasterVolume(float fVolume);  // heard from the next frame
    static float GetMasterVolume();

    // The track that is playing is only faded to the new volume. `pitch` counts only when the last track starts again.
    // Does nothing before the first frame, or for an unknown track.
    void PlayMusic(std::string_view sMusicID, bool bLoop = true, float fVolume = 1, float fTimeToFadeOut = 1,
                   float ClipProgressionTime = 0, bool storeVolume = true, float pitch = 1);
    void StopCurrentMusic(float fFadeoutTime = 0);

    // Rates are volume per second. A request made during a fade waits for its end.
    void IncreaseVolume(float targetVolume, float volumeChangeRate);
    void DecreaseVolume(float targetVolume, float volumeChangeRate);

    void EnableLowPassFilter();
    void DisableLowPassFilter();
    void Reset();  // of pitch and filter

    float GetCurrentClipTime() const;
    const std::string& GetCurrentClipMusicID() const { return m_sCurrentClipID; }
    ZRMusicPlace PlaceAfterFade(float seconds) const;          // one that begins now; during a change, of the new track
    float GetStoredVolume() const { return m_fStoredVolume; }  // what ducking is measured from
    float GetCurrentPitch() const;
    float GetCurrentVolume() const;  // with the master volume
    bool IsMusicPlaying() const;
    bool IsVolumeChanging() const { return m_bVolumeChanging; }

    void ExternalAudioNotification(const std::string& message);

    void OnCreated() override;
    void OnFirstFrame() override;
    void OnFrame(float dt) override;

private:
    void Enter(EMusicPlay state);
    void BeginFade(EMusicPlay state, float seconds);
    void RequestRamp(bool& request, float targetVolume, float volumeChangeRate);
    void TakeRampRequests();
    void StepRamp(float change);
    void SetVolume(float volume);
    void SettleAt(float volume);
    void StartNextClip();
    void Advance(float step);
    void FollowMelee();
    void GlideFilter(float cutoff);

    static inline Ref<ZRMusic> s_Instance;
    static inline const ZRModuleLog s_Log{"ZRMusic"};

    std::vector<ZRMusicData> m_lMusics;

    Ref<SoundSource> m_aAudioSource;
    Ref<LowPassFilter> m_aAudioLowPassFilter;
    EMusicPlay m_eCurrentMusicPlayState = EMusicPlay::Stopped;
    float m_fTargetVolume = 1;
    float m_fStoredVolume = 1;
    float m_fNextClipVolume = 1;
    bool m_bNextClipLooping = false;
    std::shared_ptr<SoundClip> m_aNextClip;
    std::string m_sNextClipID;
    float m_fNextClipProgressTime = 0;
    std::string m_sCurrentClipID;
    float m_fCurrentClipVolume = 1;
    float m_fNewCurrentClipVolume = 1;
    float m_fFadeOutRate = 1;
    bool m_bRequestIncrease = false;
    bool m_bRequestDecrease = false;
    bool m_bVolumeChanging = false;
    float m_fVolumeChangeRate = 1;
    bool m_bMelee = false;
    float m_fInvMeleeTimeScale = 1;
};
