#pragma once

#include <string>
#include <vector>

#include "game/mission/host/LevelActionSequencer.h"

class Animator;
class ParticleEmitter;

enum class FSAction { Anim, SFX, FX, Destroy, CharacterFX };
ENUM_NAMES(FSAction, Anim, SFX, FX, Destroy, CharacterFX);

// Something that is seen or heard at a fixed moment of a cutscene.
struct FightSequence_TimelineAction {
    static void Describe(Fields<FightSequence_TimelineAction>& f);
    void Trigger();

    FSAction m_action = FSAction::Anim;
    float m_time = 0;      // seconds from the cutscene's beginning
    Ref<Animator> m_anim;  // none: the knight's
    std::string m_animTrigger;
    std::string m_audioID;
    Ref<SceneObject> m_audioTransform;
    Ref<ParticleEmitter> m_particles;
    Ref<SceneObject> m_ObjectToDestroy;
    Ref<SceneObject> m_CharacterFXObject;
    std::string m_CharacterFXEffectID;
    bool m_triggered = false;
};

// A sequence during which the knight is out of the fight, with a timeline that may outlast it.
class CutsceneSequencer final : public LevelActionSequencer {
public:
    static void Describe(Fields<CutsceneSequencer>& f);
    static bool IsActive() { return s_ActiveCutscene && s_ActiveCutscene->IsProcessing(); }

    void Begin() override;
    void EnablePlayerFlags(bool enable) const;
    void SortFightSequenceActionsByTime();

    void OnFrame(float dt) override;

    bool m_PlayerTakesDamage = false;
    bool m_EnemiesAttack = true;  // off: the knight is no target, and does not steer either
    std::vector<FightSequence_TimelineAction> m_FSActions;

private:
    static inline Ref<CutsceneSequencer> s_ActiveCutscene;

    float m_timeLineTimer = 0;  // seconds
};
