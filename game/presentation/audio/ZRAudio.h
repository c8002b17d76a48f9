#pragma once

#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Math.h"
#include "engine/scene/Component.h"
#include "engine/scene/Routine.h"
#include "game/foundation/diagnostics/ZRModuleLog.h"
#include "game/presentation/audio/EUIButtonAudio.h"
#include "game/presentation/audio/ZRAudioBank.h"

class LowPassFilter;
class SoundSource;

// Plays every sound effect of the game by name, on sources that it reuses. What cannot sound is skipped silently.
// Playing, stopping and loading are static, and do nothing while there is no player.
class ZRAudio : public Component {
public:
    static constexpr float k_fVolumeOverrideDefault = -1;  // no override
    using Banks = std::map<std::string, std::shared_ptr<ZRAudioBank>, std::less<>>;
    using Effects = std::map<std::string, std::shared_ptr<ZRSoundEffect>, std::less<>>;

    static void Describe(Fields<ZRAudio>& f);
    static ZRAudio* GetInstance() { return s_Instance; }

    // Banks are not counted: a second one of a name is ignored, and the first unload removes it.
    static void LoadAudioBank(const std::shared_ptr<ZRAudioBank>& audioBank);
    static void UnloadAudioBank(const std::shared_ptr<ZRAudioBank>& audioBank);
    const Banks& GetLoadedAudioBanks() const { return m_LoadedAudioBanks; }
    const Effects& GetLoadedSounds() const { return m_Dict; }

    // `bAlwaysPlay` is heard through the mute, unless the player has turned effects off.
    static void Play(std::string_view strID, Vec3 vPos, bool bAlwaysPlay = false);
    // None when nothing played. Follows `parent` if there is one. Only a loop's source may be kept, until it is
    // stopped.
    static SoundSource* Play(std::string_view strID, Vec3 vPos, float fVol, bool Looping, SceneObject* parent = nullptr,
                             bool bBypassEffects = false);
    static void Play(std::string_view strID, Vec3 vPos, float fVol) = delete;  // the volume would be read as a flag
    static void Play(std::shared_ptr<SoundClip> clip, Vec3 vPos, float fVol, float fMaxDistance, bool bBypassEffects);
    static void Play2D(std::string_view strID, float fVol = 1);
    static void PlayOnAudioSource(SoundSource* ASToUse, std::string_view strID, float fVol = 1,
                                  float volumeOverride = k_fVolumeOverrideDefault);
    static void PlayUIButtonSound(EUIButtonAudio uiAudio);

    // Forget the source afterwards: it will play something else.
    static void StopLoopingSound(std::string_view soundID);  // the oldest loop of that effect
    static void StopLoopingSound(SoundSource* src);
    static void FadeOutLoopingSound(SoundSource* src);

    static void SetMasterVolume(float fVolume);  // 0 mutes; more is heard from the next unmuting or ramp
    static float GetMasterVolume();
    static void MuteSoundEffects(bool mute);
    static bool IsMuted();

    void ToggleMuteTaggedAudioSources(std::string_view audioTag, bool mute);
    void ToggleIgnoreListenerTaggedAudioSources(std::string_view audioTag, bool ignoreListener);

    SoundSource& GetSource(SceneObject* targetParent);
    void OnEnterPause();
    void OnExitPause();
    void StopPausedSounds();  // of a mission that is left instead of resumed

    // Ducks all effects under a voice and brings them back, at 1 per second.
    void IncreaseListenerVolume(float targetVolume);
    void DecreaseListenerVolume(float targetVolume);

    void EnableLowPassFilter() { MufflePool(true); }
    void DisableLowPassFilter() { MufflePool(false); }
    void EnableLowPassFilter(LowPassFilter& filter);
    void DisableLowPassFilter(LowPassFilter& filter);

    // Until there are that many; more are made when all are busy.
    static void MakeSourcesAhead(int count);
    // A budget of plays for callers that want one.
    bool CheckAudioCount() const { return m_AudioCount < m_MaxAudioCount; }
    void AddToAudioCount() { ++m_AudioCount; }
    int GetAudioCount() const { return m_MaxAudioCount; }

    void StopRoutineOnAudioSourceDestroy(const SoundSource& src);

    void OnCreated() override;
    void OnFrame(float dt) override;

private:
    struct ZRStoredAudioValues {
        RoutineHandle iEnum;  // the fade that is running on the source
        Ref<SoundSource> audioSrc;
        float pitch = 1;
        float volume = 1;
    };
    struct TaggedAudioSource {
        std::string Tag;
        Ref<SoundSource> src;
    };
    using Tags = std::set<std::string>;

    void Register(std::string key, std::shared_ptr<ZRSoundEffect> effect);
    static ZRSoundEffect* FindPlayable(std::string_view strID);
    void StartEffect(SoundSource& src, ZRSoundEffect& effect);
    void ToggleTag(Tags& tags, bool SoundSource::*flag, std::string_view audioTag, bool on);
    static bool IsLooping(const SoundSource* src);

    SoundSource& CreateSource();
    void EndLoop(SoundSource& src);
    void RegisterTaggedSource(const std::string& tag, SoundSource& src);
    void UnregisterTaggedSource(SoundSource& src);
    void UpdateStoredValues(SoundSource& src, float volume, RoutineHandle fade = {});  // ends an earlier fade
    Routine FadeUpOverTime(Ref<SoundSource> src, float endVolume);
    Routine FadeDownOverTime(Ref<SoundSource> src);
    void GlideFilter(LowPassFilter& filter, float cutoff);
    void MufflePool(bool muffled);
    float PoolCutoff() const;
    void StepListenerRamp(bool& running, float step);

    static inline Ref<ZRAudio> s_Instance;
    static inline const ZRModuleLog s_Log{"ZRAudio"};

    int m_MaxAudioCount = 5;
    float m_AudioResetTimer = 2;          // seconds in which the count drops by one
    std::vector<ZRSoundEffect> m_Sounds;  // played under their bare ID

    Effects m_Dict;
    Banks m_LoadedAudioBanks;
    std::vector<Ref<SoundSource>> m_Sources;
    double m_fTime = 0;
    int m_AudioCount = 0;
    float m_fAudioTimer = 0;
    bool m_bLowPassFilterEnabled = false;
    std::vector<Ref<SoundSource>> m_LoopingAudioSourceList;
    std::vector<ZRStoredAudioValues> m_StoredAudioValues;
    std::vector<Ref<SoundSource>> m_PausedAudio;
    Tags m_mutedTags;
    Tags m_ignoreListenerTags;
    std::vector<TaggedAudioSource> m_taggedAudioSources;
    std::vector<std::pair<Ref<LowPassFilter>, RoutineHandle>> m_glides;
    bool m_bListenerVolIncrease = false;
    bool m_bListenerVolDecrease = false;
    float m_fTargetListenerVolume = 1;
    float m_fCurrentListenerVolume = 1;
};

// Put beside a source that is being faded, so that the fade does not outlive it.
class ZRAudioStopRoutineOnDestroy : public Component {
public:
    static void Describe(Fields<ZRAudioStopRoutineOnDestroy>& f);

    void Setup(SoundSource& src);
    void OnDestroyed() override;

private:
    Ref<SoundSource> m_AudioSource;
};
