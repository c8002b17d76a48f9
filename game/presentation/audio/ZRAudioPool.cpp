// The half of ZRAudio that looks after its sources: reuse, fades, the pause, ducking and muffling.
#include <algorithm>
#include <utility>

#include "engine/audio/SoundListener.h"
#include "engine/audio/SoundSource.h"
#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "game/presentation/audio/AudioFades.h"
#include "game/presentation/audio/ZRAudio.h"

namespace {

constexpr float kSourceMinDistance = 10;  // metres
constexpr float kSourceMaxDistance = 150;
constexpr float kFadeUpDelay = 0.4f;  // seconds
constexpr float kFadeUpRate = 1;      // volume a second
constexpr float kFadeDownRate = 2;

}  // namespace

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

void ZRAudio::OnEnterPause() {
    // A mission that was left from its pause menu never resumed these.
    for (SoundSource* src : std::exchange(m_PausedAudio, {}))
        if (src && src->IsPaused()) src->Stop();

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
