#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/EnumNames.h"
#include "engine/scene/Component.h"
#include "game/combat/AttackableObjectMaterials.h"

class Animator;
class PhotoModeAR;
class PhotoModeAR_DemoSequenceEnemy;
class PhotoModeAR_DemoSequenceSpawnVFX;

// The show that the knight puts on in the player's room: with borrowed weapons it fells an enemy made for it. A clip on
// this object drives it all by calling the operations below. Only the photo mode that this platform lacks can start it.
class PhotoModeAR_DemoSequence final : public Component {
public:
    static void Describe(Fields<PhotoModeAR_DemoSequence>& f);
    static PhotoModeAR_DemoSequence* Instance() { return s_instance; }
    static bool IsPlaying() { return s_instance && s_instance->m_isPlaying; }

    void Play();
    void ResetDemoSequence();  // without giving the knight's own weapons back
    void SetRendBladeActive(bool active);

    // For the clip.
    void BlowUpEnemy();
    void VFX(std::string_view effectID);

    SceneObject* EnemyAudioTransform() const;
    SceneObject* GetSpawnablesRoot() const { return m_spawnablesRoot; }
    static void ResetTransform(SceneObject& object);

    void OnCreated() override;
    void OnDisabled() override { ResetDemoSequence(); }
    void OnLateFrame(float dt) override;
    void OnDestroyed() override;

private:
    static inline Ref<PhotoModeAR_DemoSequence> s_instance;

    Ref<SceneObject> m_enemyTemplate;
    Ref<PhotoModeAR> m_photoModeAr;
    // The clip writes these two.
    bool m_demoSequenceActive = false;  // until its end
    bool m_rendBladeActive = false;     // the melee weapon is drawn

    Ref<Animator> m_animator;
    std::vector<Ref<PhotoModeAR_DemoSequenceSpawnVFX>> m_vfxSpawners;
    bool m_rendBladeOn = false;
    bool m_isPlaying = false;
    Ref<PhotoModeAR_DemoSequenceEnemy> m_enemy;
    Ref<SceneObject> m_spawnablesRoot;
};

class PhotoModeAR_DemoSequenceButton final : public Component {
public:
    static void Describe(Fields<PhotoModeAR_DemoSequenceButton>& f);

    void PlayDemoSequence();
};

// The show's victim, which explodes and dissolves.
class PhotoModeAR_DemoSequenceEnemy final : public Component {
public:
    static void Describe(Fields<PhotoModeAR_DemoSequenceEnemy>& f);

    void PlaySequence();
    void Explode();
    SceneObject* ExplosionSource() const { return m_explosionSource; }

    void OnCreated() override;
    void OnFrame(float dt) override;

private:
    Ref<Animator> m_animator;
    Ref<SceneObject> m_explosion;  // a template
    Ref<SceneObject> m_explosionSource;
    std::vector<Ref<Renderer>> m_renderersToDissolve;
    std::vector<Ref<SceneObject>> m_objectsToDisableOnDeath;

    float m_dissolveTimer = 1;  // the share that is left
    bool m_dead = false;
    AttackableObjectMaterials m_Materials;
};

// An effect that the clip can call up by its id.
class PhotoModeAR_DemoSequenceSpawnVFX final : public Component {
public:
    enum class Source { Knight, Enemy };
    friend ENUM_NAMES(Source, Knight, Enemy);

    static void Describe(Fields<PhotoModeAR_DemoSequenceSpawnVFX>& f);

    void Trigger(SceneObject* spawnablesRoot, SceneObject* attachRoot);

    std::string m_id;  // in any case
    Source m_source = Source::Knight;

private:
    std::string m_attachObj;        // where it appears
    std::string m_attachObjParent;  // under which that is looked for; empty: the source
    bool m_stayAttached = false;
    bool m_attachAtParent = false;
    Ref<SceneObject> m_effectTemplate;
};

// Such an effect on its way: it flies, throws tracers and may strike something after a set distance.
class PhotoModeAR_DemoSequenceVFX final : public Component {
public:
    static void Describe(Fields<PhotoModeAR_DemoSequenceVFX>& f);

    void OnFirstFrame() override;
    void OnFrame(float dt) override;

private:
    void ThrowTracers(float dt);
    void Fly(float dt);
    void Strike();
    SceneObject* SpawnHere(const SceneObject* effect) const;

    float m_lifeTime = 1;       // seconds
    Vec3 m_velocity;            // metres per second, along its own axes
    float m_fixedDistance = 0;  // metres until it strikes; 0: never
    Ref<SceneObject> m_fixedDistanceImpactTemplate;
    std::string m_spawnAudioID;
    Ref<SceneObject> m_tracerTemplate;
    int m_tracerCount = 0;
    float m_tracerDelay = 0;  // seconds between two
    std::string m_tracerAudioID;

    float m_timer = 0;
    float m_distanceTravelled = 0;
    float m_tracerTimer = 0;
    int m_tracersLeft = 0;
    bool m_fixedDistancePassed = false;
};

struct PhotoModeAR_DemoSequenceAudioData {
    static void Describe(Fields<PhotoModeAR_DemoSequenceAudioData>& f);

    std::string AudioID;
    bool OnEnemy = false;
};

// The show's sounds, which the clip plays by their number.
class PhotoModeAR_DemoSequenceAudio final : public Component {
public:
    static void Describe(Fields<PhotoModeAR_DemoSequenceAudio>& f);

    void PlayAudio(int index);

    void OnCreated() override;

private:
    std::vector<PhotoModeAR_DemoSequenceAudioData> m_audioData;
    Ref<SceneObject> m_knightTransform;
    float m_knightFootstepDownThreshold = 0.035f;  // metres, for a knight of the room's size
    float m_knightFootstepUpThreshold = 0.038f;
};

// Hides what would stand in the show's way.
class PhotoModeAR_DemoSequenceHideObjects final : public Component {
public:
    static void Describe(Fields<PhotoModeAR_DemoSequenceHideObjects>& f);

    void OnCreated() override { OnFrame(0); }
    void OnFrame(float dt) override;

private:
    std::vector<Ref<SceneObject>> m_objectsToHide;
};
