#include "game/presentation/audio/ZRAudio.h"

#include <algorithm>
#include <array>
#include <utility>
#include "engine/audio/SoundClip.h"
#include "engine/audio/SoundListener.h"
#include "engine/audio/SoundSource.h"
#include "engine/core/PerRun.h"
#include "engine/core/SharedRandom.h"
#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataSettings.h"
#include "game/presentation/audio/AudioFades.h"
#include "game/presentation/audio/ZRMusic.h"

namespace {

// In the order of EUIButtonAudio.
constexpr std::array<std::string_view, 8> s_aUISoundNames = {
    "UI_Nav", "UI_Select", "UI_Continue", "UI_Back", "UI_Denied", "UI_SpendSoftCurrency", "UI_SpendHardCurrency", ""};

// They outlive the player.
struct EffectSettings {
    float s_fMasterVolume = 1;
    bool s_bSFXMuted = false;
};

std::string KeyInBank(const ZRAudioBank& bank, const ZRSoundEffect& effect) {
    return bank.m_AudioBankName + "_" + effect.ID;
}

float DrawVolume(const ZRSoundEffect& effect) { return SharedRandom::Range(effect.VolumeMin, effect.VolumeMax); }
float MusicFactor(const ZRSoundEffect& effect) { return effect.ActAsMusic ? ZRMusic::GetMasterVolume() : 1; }

const std::shared_ptr<SoundClip>& DrawClip(const ZRSoundEffect& effect) {
    return effect.Sounds[SharedRandom::Range(0, static_cast<int>(effect.Sounds.size()))];
}

constexpr float kSourceMinDistance = 10;  // metres
constexpr float kSourceMaxDistance = 150;
constexpr float kBareClipBlend = 0.3f;  // they are weapons' sounds, and this is what a weapon's own source has
constexpr float kFadeUpDelay = 0.4f;    // seconds
constexpr float kFadeUpRate = 1;        // volume per second
constexpr float kFadeDownRate = 2;

}  // namespace

void ZRAudio::Describe(Fields<ZRAudio>& f) {
    f.Base<Component>();
    FIELD(m_MaxAudioCount);
    FIELD(m_AudioResetTimer);
    FIELD(m_Sounds);
}

void ZRAudio::OnCreated() {
    if (!s_Instance) s_Instance = this;
    for (const ZRSoundEffect& effect : m_Sounds) Register(effect.ID, std::make_shared<ZRSoundEffect>(effect));
}

void ZRAudio::Register(std::string key, std::shared_ptr<ZRSoundEffect> effect) {
    effect->LastPlayedTime = 0;
    if (!m_Dict.try_emplace(key, std::move(effect)).second) s_Log.WriteWarning("two effects are called " + key);
}

void ZRAudio::LoadAudioBank(const std::shared_ptr<ZRAudioBank>& audioBank) {
    if (!s_Instance || !audioBank) return;
    if (!s_Instance->m_LoadedAudioBanks.try_emplace(audioBank->m_AudioBankName, audioBank).second) return;
    for (ZRSoundEffect& effect : audioBank->m_Sounds)
        s_Instance->Register(KeyInBank(*audioBank, effect), {audioBank, &effect});
}

void ZRAudio::UnloadAudioBank(const std::shared_ptr<ZRAudioBank>& audioBank) {
    if (!s_Instance || !audioBank) return;
    const std::shared_ptr<ZRAudioBank> bank = audioBank;  // the argument may be the very entry that goes
    if (s_Instance->m_LoadedAudioBanks.erase(bank->m_AudioBankName) == 0) return;
    for (const ZRSoundEffect& effect : bank->m_Sounds) s_Instance->m_Dict.erase(KeyInBank(*bank, effect));
}

// All that the play forms ask of an effect alike; the global mute is each one's own matter.
ZRSoundEffect* ZRAudio::FindPlayable(std::string_view strID) {
    if (!s_Instance || strID.empty()) return nullptr;
    const auto found = s_Instance->m_Dict.find(strID);
    if (found == s_Instance->m_Dict.end()) return nullptr;

    ZRSoundEffect& effect = *found->second;
    const bool tagMuted = !effect.Tag.empty() && s_Instance->m_mutedTags.contains(effect.Tag);
    const bool tooSoon = s_Instance->m_fTime < effect.LastPlayedTime + effect.MinIntervalBetween;
    return tagMuted || tooSoon || effect.Sounds.empty() ? nullptr : &effect;
}

void ZRAudio::StartEffect(SoundSource& src, ZRSoundEffect& effect) {
    src.dopplerLevel = effect.BypassDoppler ? 0 : 1;
    src.pitch = 1 + SharedRandom::Range(-effect.PitchRandomness, effect.PitchRandomness);
    src.maxDistance = effect.MaxDistance;
    src.bypassEffects = effect.BypassEffects;
    src.ignoreListenerVolume = effect.ActAsMusic || m_ignoreListenerTags.contains(effect.Tag);
    src.Play();
    effect.LastPlayedTime = m_fTime;
    UnregisterTaggedSource(src);
    RegisterTaggedSource(effect.Tag, src);
}

void ZRAudio::Play(std::string_view strID, Vec3 vPos, bool bAlwaysPlay) {
    if (bAlwaysPlay ? GameData::GetInstance().GetSettings().SfxVolume == 0 : IsMuted()) return;
    ZRSoundEffect* effect = FindPlayable(strID);
    if (!effect) return;

    SoundSource& src = s_Instance->GetSource(nullptr);
    src.Object().SetPosition(vPos);
    src.volume = DrawVolume(*effect) * MusicFactor(*effect);
    src.SetClip(DrawClip(*effect));
    src.spatialBlend = effect->SpatialBlend;
    s_Instance->StartEffect(src, *effect);
    src.ignoreListenerVolume |= bAlwaysPlay;
    s_Instance->UpdateStoredValues(src, src.volume);
}

SoundSource* ZRAudio::Play(std::string_view strID, Vec3 vPos, float fVol, bool Looping, SceneObject* parent,
                           bool bBypassEffects) {
    ZRSoundEffect* effect = FindPlayable(strID);
    if (!effect) return nullptr;
    const bool silenced = IsMuted() && effect->Tag.empty();
    if (silenced && !Looping) return nullptr;

    ZRAudio& self = *s_Instance;
    SoundSource& src = self.GetSource(parent);
    if (!parent) src.Object().SetPosition(vPos);
    src.SetClip(DrawClip(*effect));
    const float targetVolume = fVol * DrawVolume(*effect) * MusicFactor(*effect);
    src.volume = silenced ? 0 : targetVolume;
    src.loop = src.playOnEnable = Looping;
    src.spatialBlend = effect->SpatialBlend;
    self.StartEffect(src, *effect);
    src.bypassEffects = bBypassEffects;

    // A mission starts muted: its loops must not all burst in when it is unmuted.
    const bool fadesUp = IsMuted() && Looping;
    self.UpdateStoredValues(src, targetVolume,
                            fadesUp ? self.StartRoutine(self.FadeUpOverTime(&src, targetVolume)) : RoutineHandle());
    if (Looping) self.m_LoopingAudioSourceList.emplace_back(&src);
    return &src;
}

void ZRAudio::Play(std::shared_ptr<SoundClip> clip, Vec3 vPos, float fVol, float fMaxDistance, bool bBypassEffects) {
    if (!s_Instance || IsMuted()) return;
    SoundSource& src = s_Instance->GetSource(nullptr);
    src.Object().SetPosition(vPos);
    src.SetClip(std::move(clip));
    src.volume = fVol;
    src.pitch = 1;
    src.spatialBlend = kBareClipBlend;
    src.dopplerLevel = 0;
    src.maxDistance = fMaxDistance;
    src.bypassEffects = bBypassEffects;
    src.ignoreListenerVolume = false;
    src.Play();
    s_Instance->UpdateStoredValues(src, fVol);
}

void ZRAudio::Play2D(std::string_view strID, float fVol) { Play(strID, Vec3(), fVol, false); }

void ZRAudio::PlayOnAudioSource(SoundSource* ASToUse, std::string_view strID, float fVol, float volumeOverride) {
    ZRSoundEffect* effect = ASToUse ? FindPlayable(strID) : nullptr;
    if (!effect) return;

    SoundSource& src = *ASToUse;
    src.SetClip(DrawClip(*effect));
    src.volume = volumeOverride == k_fVolumeOverrideDefault ? fVol * MusicFactor(*effect) : volumeOverride;
    src.volume *= DrawVolume(*effect);
    src.loop = src.playOnEnable = false;
    s_Instance->StartEffect(src, *effect);
    s_Instance->UpdateStoredValues(src, src.volume);
}

void ZRAudio::PlayUIButtonSound(EUIButtonAudio uiAudio) { Play(s_aUISoundNames[static_cast<size_t>(uiAudio)], Vec3()); }

void ZRAudio::StopLoopingSound(std::string_view soundID) {
    if (!s_Instance) return;
    const auto effect = s_Instance->m_Dict.find(soundID);
    if (effect == s_Instance->m_Dict.end()) return;
    for (SoundSource* src : s_Instance->m_LoopingAudioSourceList)
        if (src && std::ranges::count(effect->second->Sounds, src->Clip()) > 0) return s_Instance->EndLoop(*src);
}

void ZRAudio::StopLoopingSound(SoundSource* src) {
    if (IsLooping(src)) s_Instance->EndLoop(*src);
}

void ZRAudio::FadeOutLoopingSound(SoundSource* src) {
    if (!IsLooping(src)) return;
    ZRAudio& self = *s_Instance;
    src->playOnEnable = false;  // or one that was hidden with its owner would sound again
    src->Object().SetParent(&self.Object());
    self.UpdateStoredValues(*src, 0);  // ends the fade-up
    self.UpdateStoredValues(*src, 0, self.StartRoutine(self.FadeDownOverTime(src)));
}

bool ZRAudio::IsLooping(const SoundSource* src) {
    return s_Instance && src &&
           std::ranges::count(s_Instance->m_LoopingAudioSourceList, src, &Ref<SoundSource>::Get) > 0;
}

void ZRAudio::SetMasterVolume(float fVolume) {
    PerRun<EffectSettings>().s_fMasterVolume = fVolume;
    if (fVolume <= 0) MuteSoundEffects(true);
}

float ZRAudio::GetMasterVolume() { return PerRun<EffectSettings>().s_fMasterVolume; }

void ZRAudio::MuteSoundEffects(bool mute) {
    PerRun<EffectSettings>().s_bSFXMuted = mute;
    SoundListener::SetVolume(mute ? 0 : GetMasterVolume());
}

bool ZRAudio::IsMuted() { return PerRun<EffectSettings>().s_bSFXMuted; }

void ZRAudio::ToggleMuteTaggedAudioSources(std::string_view audioTag, bool mute) {
    ToggleTag(m_mutedTags, &SoundSource::mute, audioTag, mute);
}

void ZRAudio::ToggleIgnoreListenerTaggedAudioSources(std::string_view audioTag, bool ignoreListener) {
    ToggleTag(m_ignoreListenerTags, &SoundSource::ignoreListenerVolume, audioTag, ignoreListener);
}

void ZRAudio::ToggleTag(Tags& tags, bool SoundSource::*flag, std::string_view audioTag, bool on) {
    if (on) {
        tags.emplace(audioTag);
    } else {
        tags.erase(std::string(audioTag));
    }
    for (const auto& [tag, src] : m_taggedAudioSources)
        if (src && tag == audioTag) src.Get()->*flag = on;
}

SoundSource& ZRAudio::GetSource(SceneObject* targetParent) {
    SceneObject& parent = targetParent && targetParent->IsActiveInHierarchy() ? *targetParent : Object();
    const auto idle = std::ranges::find_if(
        m_Sources, [](const SoundSource* src) { return src && !src->IsPlaying() && !src->IsPaused() && !src->loop; });
    SoundSource& src = idle == m_Sources.end() ? CreateSource() : **idle;
    src.Object().SetParent(&parent, Keep::LocalPlace);
    src.Object().SetPosition((targetParent ? *targetParent : Object()).Position());
    UnregisterTaggedSource(src);
    return src;
}

void ZRAudio::MakeSourcesAhead(int count) {
    if (!s_Instance) return;
    ZRAudio& self = *s_Instance;
    std::erase_if(self.m_Sources, [](const SoundSource* src) { return !src; });  // gone with what carried them
    while (std::ssize(self.m_Sources) < count) self.CreateSource();
    self.m_StoredAudioValues.reserve(count);
    self.m_LoopingAudioSourceList.reserve(count);
}

SoundSource& ZRAudio::CreateSource() {
    SceneObject& object = SceneObject::Create("Source_" + std::to_string(m_Sources.size()), &Object());
    SoundSource& src = object.Add<SoundSource>();
    src.spatialBlend = 1;
    src.minDistance = kSourceMinDistance;
    src.maxDistance = kSourceMaxDistance;
    object.Add<LowPassFilter>().cutoff = PoolCutoff();
    m_Sources.emplace_back(&src);
    return src;
}

// Gives the source back to the pool with nothing left that could reach its next sound.
void ZRAudio::EndLoop(SoundSource& src) {
    src.Stop();
    src.loop = src.playOnEnable = false;
    StopRoutineOnAudioSourceDestroy(src);
    src.Object().SetParent(&Object(), Keep::LocalPlace);
    src.Object().SetLocalPosition({});
    std::erase(m_PausedAudio, &src);
    std::erase_if(m_LoopingAudioSourceList, [&](const SoundSource* each) { return !each || each == &src; });
}

void ZRAudio::RegisterTaggedSource(const std::string& tag, SoundSource& src) {
    if (!tag.empty()) m_taggedAudioSources.push_back({tag, &src});
}

void ZRAudio::UnregisterTaggedSource(SoundSource& src) {
    std::erase_if(m_taggedAudioSources, [&](const TaggedAudioSource& entry) {
        if (entry.src == &src && m_mutedTags.contains(entry.Tag)) src.mute = false;  // the mute was the tag's
        return !entry.src || entry.src == &src;
    });
}

void ZRAudio::UpdateStoredValues(SoundSource& src, float volume, RoutineHandle fade) {
    std::erase_if(m_StoredAudioValues, [&](const ZRStoredAudioValues& stored) {
        if (stored.audioSrc == &src) stored.iEnum.Stop();
        return !stored.audioSrc || stored.audioSrc == &src;
    });
    if (fade.IsRunning()) src.Object().GetOrAdd<ZRAudioStopRoutineOnDestroy>().Setup(src);
    m_StoredAudioValues.push_back({std::move(fade), &src, src.pitch, volume});
}

void ZRAudio::StopRoutineOnAudioSourceDestroy(const SoundSource& src) {
    for (const ZRStoredAudioValues& stored : m_StoredAudioValues)
        if (stored.audioSrc == &src) stored.iEnum.Stop();
}

Routine ZRAudio::FadeUpOverTime(Ref<SoundSource> src, float endVolume) {
    co_await Wait::Seconds(kFadeUpDelay);
    while (src && src->volume < endVolume) {
        src->volume = std::min(src->volume + kFadeUpRate * Time::Delta(), endVolume);
        co_await Wait::NextFrame();
    }
}

Routine ZRAudio::FadeDownOverTime(Ref<SoundSource> src) {
    while (src && src->volume > 0) {
        src->volume = std::max(src->volume - kFadeDownRate * Time::Delta(), 0.f);
        co_await Wait::NextFrame();
    }
    if (src) EndLoop(*src);
}

void ZRAudio::StopPausedSounds() {
    for (SoundSource* src : std::exchange(m_PausedAudio, {})) {
        if (!src || !src->IsPaused()) continue;
        if (IsLooping(src)) {
            EndLoop(*src);
        } else {
            src->Stop();
        }
    }
}

void ZRAudio::OnEnterPause() {
    StopPausedSounds();
    const auto pause = [this](SoundSource* src) {
        if (!src || !src->IsPlaying()) return;
        m_PausedAudio.emplace_back(src);
        src->Pause();
    };
    for (SoundSource* src : m_Sources) pause(src);
    for (const TaggedAudioSource& tagged : m_taggedAudioSources) pause(tagged.src);
}

void ZRAudio::OnExitPause() {
    for (SoundSource* src : std::exchange(m_PausedAudio, {}))
        if (src) src->Resume();
}

void ZRAudio::IncreaseListenerVolume(float targetVolume) {
    m_fTargetListenerVolume = targetVolume;
    m_bListenerVolIncrease = true;
}

void ZRAudio::DecreaseListenerVolume(float targetVolume) {
    m_fTargetListenerVolume = targetVolume;
    m_bListenerVolDecrease = true;
}

void ZRAudio::StepListenerRamp(bool& running, float step) {
    if (!running) return;
    float& volume = m_fCurrentListenerVolume;
    volume = Math::Clamp01(volume + step);
    running = step > 0 ? volume < m_fTargetListenerVolume : volume > m_fTargetListenerVolume;
    if (!running) volume = m_fTargetListenerVolume;
    SoundListener::SetVolume(GetMasterVolume() * volume);
}

float ZRAudio::PoolCutoff() const {
    return m_bLowPassFilterEnabled ? AudioFades::k_fLowPassCutOffEnabledFrequency
                                   : AudioFades::k_fLowPassCutOffDisabledFrequency;
}

void ZRAudio::MufflePool(bool muffled) {
    m_bLowPassFilterEnabled = muffled;
    for (SoundSource* src : m_Sources)
        if (LowPassFilter* filter = src ? src->Object().Get<LowPassFilter>() : nullptr)
            GlideFilter(*filter, PoolCutoff());
}

void ZRAudio::EnableLowPassFilter(LowPassFilter& filter) {
    GlideFilter(filter, AudioFades::k_fLowPassCutOffEnabledFrequency);
}

void ZRAudio::DisableLowPassFilter(LowPassFilter& filter) {
    GlideFilter(filter, AudioFades::k_fLowPassCutOffDisabledFrequency);
}

// Two glides in opposite directions would hold each other in place for ever.
void ZRAudio::GlideFilter(LowPassFilter& filter, float cutoff) {
    std::erase_if(m_glides, [&](const auto& glide) {
        if (glide.first == &filter) glide.second.Stop();
        return !glide.second.IsRunning();
    });
    m_glides.emplace_back(&filter, StartRoutine(AudioFades::GlideCutoff(&filter, cutoff)));
}

void ZRAudio::OnFrame(float dt) {
    m_fTime += dt;
    m_fAudioTimer += dt;
    if (m_fAudioTimer > m_AudioResetTimer) {
        --m_AudioCount;
        m_fAudioTimer = 0;
    }
    StepListenerRamp(m_bListenerVolIncrease, AudioFades::StepEvenIfPaused(dt));
    StepListenerRamp(m_bListenerVolDecrease, -AudioFades::StepEvenIfPaused(dt));
}

void ZRAudioStopRoutineOnDestroy::Describe(Fields<ZRAudioStopRoutineOnDestroy>& f) { f.Base<Component>(); }

void ZRAudioStopRoutineOnDestroy::Setup(SoundSource& src) { m_AudioSource = &src; }

void ZRAudioStopRoutineOnDestroy::OnDestroyed() {
    if (ZRAudio::GetInstance() && m_AudioSource)
        ZRAudio::GetInstance()->StopRoutineOnAudioSourceDestroy(*m_AudioSource);
}
