/*
 * One SoundSource is driven as a state machine: PlayMusic and StopCurrentMusic set up a fade, and
 * Advance carries it a step further in each frame until the track is swapped, stopped or settled
 * at its volume. Volume ramps are kept as requests and taken up while Playing.
 * m_fCurrentClipVolume is the track's own volume, which SetVolume multiplies by the master volume
 * for the source. The master volume is kept per run, apart from the component, and OnFrame applies
 * a change of it.
 */
#include "game/presentation/audio/ZRMusic.h"

#include <algorithm>
#include <utility>

#include "engine/audio/SoundClip.h"
#include "engine/audio/SoundSource.h"
#include "engine/core/PerRun.h"
#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataSettings.h"
#include "game/mission/host/Game.h"
#include "game/player/Player.h"
#include "game/presentation/audio/AudioFades.h"
#include "game/presentation/audio/ExternalAudioHandler.h"
#include "game/shell/Global.h"

namespace {

constexpr float k_sMinimumFadeOutTime = 0.001f;  // seconds
constexpr float kLatestStartBeforeEnd = 0.01f;   // seconds
constexpr float kResumedMeleeVolume = 0.5f;

// They outlive the player.
struct MusicSettings {
    float s_fMasterVolume = 1;
    bool s_bMasterVolumeChanged = false;
};

const Player* MissionPlayer() { return Game::GetInstance() ? Game::GetInstance()->m_Player.Get() : nullptr; }

}  // namespace

void ZRMusicData::Describe(Fields<ZRMusicData>& f) {
    FIELD(ID);
    FIELD(MusicClip);
}

void ZRMusic::Describe(Fields<ZRMusic>& f) {
    f.Base<Component>();
    FIELD(m_lMusics);
    OPERATION(ExternalAudioNotification);
}

// A static call has no source at hand, so it stores the value and raises a flag for OnFrame.
void ZRMusic::SetMasterVolume(float fVolume) { PerRun<MusicSettings>() = {fVolume, true}; }
float ZRMusic::GetMasterVolume() { return PerRun<MusicSettings>().s_fMasterVolume; }

void ZRMusic::OnCreated() {
    if (!s_Instance) s_Instance = this;
    ExternalAudioHandler::RegisterEngineExternalAudioCallbackListener();
    if (ExternalAudioHandler::Active()) SetMasterVolume(0);
}

void ZRMusic::OnFirstFrame() {
    m_aAudioSource = Object().Get<SoundSource>();
    m_aAudioLowPassFilter = Object().Get<LowPassFilter>();
    if (!m_aAudioSource) return s_Log.WriteError(Object().Path() + " has no SoundSource");
    m_aAudioSource->ignoreListenerVolume = true;
    m_aAudioSource->spatialBlend = 0;
    Reset();
}

void ZRMusic::PlayMusic(std::string_view sMusicID, bool bLoop, float fVolume, float fTimeToFadeOut,
                        float ClipProgressionTime, bool storeVolume, float pitch) {
    using enum EMusicPlay;
    if (!m_aAudioSource) return;
    if (sMusicID.empty()) return PlayMusic(k_sDefaultMusicID, bLoop, fVolume, fTimeToFadeOut);

    if (sMusicID == m_sCurrentClipID) {
        if (storeVolume) m_fStoredVolume = fVolume;
        const EMusicPlay state = m_eCurrentMusicPlayState;
        if (state == Playing || state == Increase || state == Decrease) {
            m_fNewCurrentClipVolume = fVolume;
            return BeginFade(FadeCurrentClip, fTimeToFadeOut);
        }
        // One that is fading out goes on where it is. One that has stopped has nothing to fade: it begins at once.
        SetVolume(m_aAudioSource->IsPlaying() ? fVolume : 0);
        m_aAudioSource->pitch = pitch;
    }

    const auto track = std::ranges::find(m_lMusics, sMusicID, &ZRMusicData::ID);
    if (track == m_lMusics.end() || !track->MusicClip) return;
    // Set aside until the fade has ended, when StartNextClip reads them. A second call during the
    // fade overwrites them, so the last track asked for is the one that starts.
    m_sNextClipID = track->ID;
    m_fNextClipProgressTime = ClipProgressionTime;
    m_fNextClipVolume = fVolume;
    if (storeVolume) m_fStoredVolume = fVolume;
    m_aNextClip = track->MusicClip;
    m_bNextClipLooping = bLoop;
    BeginFade(FadingOutForNewClip, fTimeToFadeOut);
}

void ZRMusic::StopCurrentMusic(float fFadeoutTime) {
    m_bRequestIncrease = m_bRequestDecrease = false;  // they were for this track, and not for the next
    BeginFade(EMusicPlay::EMusicPlay_FadingOut, fFadeoutTime);
}

void ZRMusic::BeginFade(EMusicPlay state, float seconds) {
    // The rate would take the current volume to 0 in the given time: from 0.5 in 2 seconds it is
    // 0.25 per second. FadeCurrentClip uses the same rate, and so comes to a target above 0
    // sooner. The minimum keeps a time of 0 from dividing by zero.
    m_fFadeOutRate = m_fCurrentClipVolume / std::max(seconds, k_sMinimumFadeOutTime);
    Enter(state);
}

void ZRMusic::Enter(EMusicPlay state) {
    m_eCurrentMusicPlayState = state;
    m_bVolumeChanging = state != EMusicPlay::Playing && state != EMusicPlay::Stopped;
}

void ZRMusic::IncreaseVolume(float targetVolume, float volumeChangeRate) {
    RequestRamp(m_bRequestIncrease, targetVolume, volumeChangeRate);
}

void ZRMusic::DecreaseVolume(float targetVolume, float volumeChangeRate) {
    RequestRamp(m_bRequestDecrease, targetVolume, volumeChangeRate);
}

// Both directions share one target and one rate, so a later request replaces those of an earlier
// one, even while its ramp is running. The changing flag is raised already while the request
// waits.
void ZRMusic::RequestRamp(bool& request, float targetVolume, float volumeChangeRate) {
    m_fTargetVolume = targetVolume;
    m_fVolumeChangeRate = volumeChangeRate;
    request = m_bVolumeChanging = true;
}

void ZRMusic::OnFrame(float dt) {
    if (!m_aAudioSource) return;
    FollowMelee();
    // The clip's volume stays the same, but setting it again brings the new master volume to the
    // source even when no fade is running.
    if (std::exchange(PerRun<MusicSettings>().s_bMasterVolumeChanged, false)) SetVolume(m_fCurrentClipVolume);
    Advance(AudioFades::StepEvenIfPaused(dt));
}

void ZRMusic::Advance(float step) {
    // Takes one step down and tells whether the given volume has been reached.
    const auto fadedTo = [&](float volume) {
        SetVolume(Math::Clamp01(m_fCurrentClipVolume - step * m_fFadeOutRate));
        return m_fCurrentClipVolume <= volume;
    };

    switch (m_eCurrentMusicPlayState) {
    case EMusicPlay::Stopped: break;
    case EMusicPlay::Playing: TakeRampRequests(); break;
    case EMusicPlay::FadingOutForNewClip:
        // After a stop the volume is already 0, so the new track starts in the first step,
        // whatever fade time was given.
        if (fadedTo(0)) StartNextClip();
        break;
    case EMusicPlay::EMusicPlay_FadingOut:
        if (!fadedTo(0)) break;
        m_aAudioSource->Stop();
        Enter(EMusicPlay::Stopped);
        break;
    case EMusicPlay::Increase:
        StepRamp(step * m_fVolumeChangeRate);
        // A step may go past the target, and SettleAt then puts the volume exactly on it: 0.75
        // plus a step of 0.1 towards 0.8 gives 0.85, and then 0.8. Targets have to lie within 0 to
        // 1, as StepRamp clamps the volume to that range and would not reach others.
        if (m_fCurrentClipVolume >= m_fTargetVolume) SettleAt(m_fTargetVolume);
        break;
    case EMusicPlay::Decrease:
        StepRamp(-step * m_fVolumeChangeRate);
        if (m_fCurrentClipVolume <= m_fTargetVolume) SettleAt(m_fTargetVolume);
        break;
    case EMusicPlay::FadeCurrentClip:
        // A target at or above the current volume counts as reached in the first step, so the
        // volume is set to it at once; a lower one is faded to.
        if (fadedTo(m_fNewCurrentClipVolume)) SettleAt(m_fNewCurrentClipVolume);
        break;
    }
}

// With both requests pending the decrease wins, since it is entered last, and the increase is
// dropped, since both flags are cleared.
void ZRMusic::TakeRampRequests() {
    if (std::exchange(m_bRequestIncrease, false)) Enter(EMusicPlay::Increase);
    if (std::exchange(m_bRequestDecrease, false)) Enter(EMusicPlay::Decrease);
}

void ZRMusic::StepRamp(float change) {
    // A ramp also starts a source that is not playing, such as one whose track did not loop and
    // has ended.
    if (!m_aAudioSource->IsPlaying()) m_aAudioSource->Play();
    SetVolume(Math::Clamp01(m_fCurrentClipVolume + change));
}

// The two volumes stay apart: with a master volume of 0.5 a clip volume of 0.8 reaches the source
// as 0.4, while fades go on counting from 0.8.
void ZRMusic::SetVolume(float volume) {
    m_fCurrentClipVolume = volume;
    m_aAudioSource->volume = GetMasterVolume() * volume;
}

void ZRMusic::SettleAt(float volume) {
    SetVolume(volume);
    Enter(EMusicPlay::Playing);
}

void ZRMusic::StartNextClip() {
    m_aAudioSource->loop = m_bNextClipLooping;
    m_aAudioSource->SetClip(m_aNextClip);
    // A place beyond the end is drawn back to just before it: in a clip of 60 seconds, 75 becomes
    // 59.99. PlaceAfterFade can give such a place, as it adds to the clip time without a limit.
    m_aAudioSource->SetClipTime(std::min(m_fNextClipProgressTime, m_aNextClip->Length() - kLatestStartBeforeEnd));
    if (m_fNextClipProgressTime > 0) {
        const bool inMelee = Global::IsInGame() && MissionPlayer() && MissionPlayer()->IsInMeleeMode();
        // This is only a request. Advance takes it up in a later step, after SettleAt below has
        // set m_fNextClipVolume and entered Playing. Outside melee its target is that same volume.
        IncreaseVolume(inMelee ? kResumedMeleeVolume : m_fNextClipVolume, 1);
    }
    m_aAudioSource->Play();
    m_sCurrentClipID = m_sNextClipID;
    SettleAt(m_fNextClipVolume);
}

// The music slows down and darkens with the duel's slow motion. The pause menu's own track does not.
void ZRMusic::FollowMelee() {
    const Player* player = MissionPlayer();
    if (!player) return;
    if (player->IsInMeleeMode() != m_bMelee) {
        m_bMelee = !m_bMelee;
        // Read when the mode changes and then kept, so that the pitch follows Time::Scale: with an
        // inverse of 2, a scale of 0.5 gives pitch 1 and a scale of 0.25 gives 0.5.
        m_fInvMeleeTimeScale = player->InvMeleeTimeScale();
    }
    // Leaving melee does not bring back pitch and cutoff here; Reset is what restores both.
    if (!m_bMelee) return;
    // The instance is there, since MissionPlayer found the player through it.
    const bool paused = Game::GetInstance()->IsPaused();
    m_aAudioSource->pitch = paused ? 1 : m_fInvMeleeTimeScale * Time::Scale();
    if (m_aAudioLowPassFilter)
        m_aAudioLowPassFilter->cutoff = (paused ? 1 : Time::Scale()) * AudioFades::k_fLowPassCutOffDisabledFrequency;
}

void ZRMusic::EnableLowPassFilter() { GlideFilter(AudioFades::k_fLowPassCutOffEnabledFrequency); }
void ZRMusic::DisableLowPassFilter() { GlideFilter(AudioFades::k_fLowPassCutOffDisabledFrequency); }

void ZRMusic::GlideFilter(float cutoff) {
    StopAllRoutines();  // a glide the other way would hold this one in place
    StartRoutine(AudioFades::GlideCutoff(m_aAudioLowPassFilter, cutoff));
}

void ZRMusic::Reset() {
    // A glide still running would go on moving the cutoff that is set below.
    StopAllRoutines();
    if (m_aAudioSource) m_aAudioSource->pitch = 1;
    if (m_aAudioLowPassFilter) m_aAudioLowPassFilter->cutoff = AudioFades::k_fLowPassCutOffDisabledFrequency;
}

float ZRMusic::GetCurrentClipTime() const { return m_aAudioSource ? m_aAudioSource->ClipTime() : 0; }

ZRMusicPlace ZRMusic::PlaceAfterFade(float seconds) const {
    // The new track has not begun, so its place is the one asked for, with nothing added.
    // Otherwise a track at 30 seconds with a fade of 2 gives 32.
    if (m_eCurrentMusicPlayState == EMusicPlay::FadingOutForNewClip) return {m_sNextClipID, m_fNextClipProgressTime};
    return {m_sCurrentClipID, GetCurrentClipTime() + seconds};
}

float ZRMusic::GetCurrentPitch() const { return m_aAudioSource ? m_aAudioSource->pitch : 1; }
float ZRMusic::GetCurrentVolume() const { return m_aAudioSource ? m_aAudioSource->volume : 0; }
bool ZRMusic::IsMusicPlaying() const { return m_aAudioSource && m_aAudioSource->IsPlaying(); }

void ZRMusic::ExternalAudioNotification(const std::string& message) {
    // Any message other than "Playing" brings back the volume from the settings.
    SetMasterVolume(message == "Playing" ? 0 : GameData::GetInstance().GetSettings().MusicVolume);
}
