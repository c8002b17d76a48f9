#pragma once

#include <memory>
#include <string>

#include "engine/core/EnumNames.h"
#include "engine/core/Ref.h"
#include "game/hud/HUDMissionDialog.h"
#include "game/hud/tutorials/TutorialScreenManager.h"
#include "game/mission/host/LevelAction.h"
#include "game/mission/scripting/KeyEventCue.h"
#include "game/player/EPlayerMovementSpeed.h"

class AnimatedCameraData;
class CameraDef;
class CinematicCameraData;
class CutsceneSequencer;
class FixedPointCameraData;
class Objective;
class SceneObject;
class SpawnerBase;
class Sprite;
class ZRTutorial;

// The kinds of level action. All are done at once but Spawn, Wait and Cutscene, and one whose object is missing does
// nothing. Times are seconds.

class LevelAction_Camera final : public LevelAction {
public:
    enum class CameraType { Default, Cinematic, FixedPoint, Offset, Animated };
    friend ENUM_NAMES(CameraType, Default, Cinematic, FixedPoint, Offset, Animated);

    static void Describe(Fields<LevelAction_Camera>& f);
    bool Process(float fTimeStep) override;

    CameraType CamType = CameraType::Default;
    std::shared_ptr<CameraDef> Config;  // for Default and Offset; none is the camera's own
    Ref<SceneObject> TargetObj;         // not used
    float BlendTime = 3;                // Cinematic always cuts
    Ref<CinematicCameraData> CamData;
    Ref<FixedPointCameraData> CamDataFixed;
    Ref<AnimatedCameraData> CamDataAnim;
};

// Lasts until the spawner has brought its last unit.
class LevelAction_Spawn final : public LevelAction {
public:
    static void Describe(Fields<LevelAction_Spawn>& f);
    bool Process(float fTimeStep) override;
    void Reset() override { m_bStartedSpawning = false; }

    Ref<SpawnerBase> m_Spawner;

private:
    bool m_bStartedSpawning = false;
};

enum class ELevelAction_WaitCondition { None, KeyEvent, RivalCharges };
ENUM_NAMES(ELevelAction_WaitCondition, None, KeyEvent, RivalCharges);

// For a time, which the charge of a match's rival may cut short; or for a key event and then until the player, still
// alive, has stopped shooting.
class LevelAction_Wait final : public LevelAction {
public:
    static void Describe(Fields<LevelAction_Wait>& f);
    bool Process(float fTimeStep) override;
    void Reset() override;

    ELevelAction_WaitCondition Condition = ELevelAction_WaitCondition::None;
    float Duration = 0;
    std::string KeyEventListenerID;
    std::string KeyEventID;

private:
    bool ReadKeyEvent(std::string_view text);

    float m_fTimer = 0;
    KeyEventCue m_cue;
    bool m_bKeyEventFired = false;
};

// Does nothing; it keeps its place in stored lists.
class LevelAction_SendMsg final : public LevelAction {
public:
    static void Describe(Fields<LevelAction_SendMsg>& f);

    std::string Method;
    Ref<SceneObject> TargetObj;
};

enum class EPlayerMovementCondition { None, IsShooting };
ENUM_NAMES(EPlayerMovementCondition, None, IsShooting);

class LevelAction_PlayerSpeed final : public LevelAction {
public:
    static void Describe(Fields<LevelAction_PlayerSpeed>& f);
    bool Process(float fTimeStep) override;

    EPlayerMovementSpeed m_targetSpeed = EPlayerMovementSpeed::Walk;
    // IsShooting: only if the player is, and only for as long.
    EPlayerMovementCondition m_targetSpeedCondition = EPlayerMovementCondition::None;
    float m_directionMul = 1;

private:
    bool ReadSpeed(std::string_view text);
};

class LevelAction_Trigger final : public LevelAction {
public:
    enum class TriggerType { EnableObj, PlayAnim, Destruction, PlayerDamage, FullscreenVignette, AnimController };
    friend ENUM_NAMES(TriggerType, EnableObj, PlayAnim, Destruction, PlayerDamage, FullscreenVignette, AnimController);

    static void Describe(Fields<LevelAction_Trigger>& f);
    bool Process(float fTimeStep) override;
    void OnEndOfEventList() override;

    TriggerType Trigger = TriggerType::EnableObj;
    bool Enable = true;  // the object, or the vignette
    bool DisableAtEndOfList = false;
    Ref<SceneObject> TargetObj;
    float DamageToApply = 0;  // per cent of the knight's full health
    std::string m_strParam;   // the vignette's text id
    std::string AnimName;     // a clip, or an animator's trigger
    bool RandomAnim = false;

private:
    template <class T>
    T* ShowTarget() const;
    void PlayAnim() const;
};

class LevelAction_PlayMusic final : public LevelAction {
public:
    static void Describe(Fields<LevelAction_PlayMusic>& f);
    bool Process(float fTimeStep) override;

    std::string sMusicID;
    bool bLooping = false;
    float fVolume = 1;
    float fFadeOutTime = 1;  // of the track before
};

class LevelAction_Checkpoint final : public LevelAction {
public:
    static void Describe(Fields<LevelAction_Checkpoint>& f);
    bool Process(float fTimeStep) override;
};

// A line over the radio.
class LevelAction_MissionDialog final : public LevelAction {
public:
    static void Describe(Fields<LevelAction_MissionDialog>& f);
    bool Process(float fTimeStep) override;

    EMissionDialogPosition m_eTargetMissionDialogPos = EMissionDialogPosition::Left;
    EMissionDialogPositionTimeToLive m_eDialogTTL = EMissionDialogPositionTimeToLive::Short;
    EMissionDialogShowCondition m_eShowCondition = EMissionDialogShowCondition::None;
    std::shared_ptr<Sprite> m_sDialogSprite;
    std::string m_sDialogTextID;
    std::string m_sConditionStringParam;  // a unit ID

private:
    bool ReadSpeaker(std::string_view text);
    bool ReadText(std::string_view text);
    bool ReadTimeToLive(std::string_view text);
    bool ReadSide(std::string_view text);
    bool ConditionHolds() const;
};

// Lasts as long as the cutscene's sequence.
class LevelAction_Cutscene final : public LevelAction {
public:
    static void Describe(Fields<LevelAction_Cutscene>& f);
    bool Process(float fTimeStep) override;

    Ref<CutsceneSequencer> m_Cutscene;
};

class LevelAction_Objective final : public LevelAction {
public:
    enum class EObjectiveLevelAction { Begin, End };
    friend ENUM_NAMES(EObjectiveLevelAction, Begin, End);

    static void Describe(Fields<LevelAction_Objective>& f);
    bool Process(float fTimeStep) override;

    Ref<Objective> m_Objective;
    EObjectiveLevelAction m_Action = EObjectiveLevelAction::Begin;
};

class LevelAction_SetFacing final : public LevelAction {
public:
    static void Describe(Fields<LevelAction_SetFacing>& f);
    bool Process(float fTimeStep) override;

    Ref<SceneObject> m_Target;  // none: ahead along the path
    float m_BlendTime = 3;
};

class LevelAction_EndLevel final : public LevelAction {
public:
    static void Describe(Fields<LevelAction_EndLevel>& f);
    bool Process(float fTimeStep) override;

    float Delay = 0;
};

enum class LevelActionUICommand { ClearDialogPopups, ShowTutorialScreen };
ENUM_NAMES(LevelActionUICommand, ClearDialogPopups, ShowTutorialScreen);

class LevelAction_UI final : public LevelAction {
public:
    static void Describe(Fields<LevelAction_UI>& f);
    bool Process(float fTimeStep) override;

    LevelActionUICommand Command = LevelActionUICommand::ClearDialogPopups;
    TutorialScreen m_tutorialScreen = TutorialScreen::DefaultWeapon;
    std::string m_targetID;  // the unit that the lesson points at
};

class LevelAction_ShakeCamera final : public LevelAction {
public:
    enum class CameraShakeType { Small, Big, Custom };
    friend ENUM_NAMES(CameraShakeType, Small, Big, Custom);

    static void Describe(Fields<LevelAction_ShakeCamera>& f);
    bool Process(float fTimeStep) override;

    CameraShakeType m_cameraShakeType = CameraShakeType::Small;
    float m_customShakeForce = 0.25f;
    float m_customShakeDuration = 1;
};

class LevelAction_SFX final : public LevelAction {
public:
    enum class LevelAction_SFXAction { Play, Stop };
    friend ENUM_NAMES(LevelAction_SFXAction, Play, Stop);

    static void Describe(Fields<LevelAction_SFX>& f);
    bool Process(float fTimeStep) override;

    LevelAction_SFXAction m_eAction = LevelAction_SFXAction::Play;
    std::string m_sZRAudioID;
    float m_fvolume = 1;
    bool m_bLooping = false;
    Ref<SceneObject> m_tAudioTransform;  // which the sound follows
};

class LevelAction_PlayerToggle final : public LevelAction {
public:
    static void Describe(Fields<LevelAction_PlayerToggle>& f);
    bool Process(float fTimeStep) override;

    bool PlayerToggle = false;  // whether the knight is there
};

class LevelAction_TriggerTutorial final : public LevelAction {
public:
    static void Describe(Fields<LevelAction_TriggerTutorial>& f);
    bool Process(float fTimeStep) override;

    Ref<ZRTutorial> m_Tutorial;
};

// Begins a stop whose length is scored.
class LevelAction_PlayerStopTimer final : public LevelAction {
public:
    static void Describe(Fields<LevelAction_PlayerStopTimer>& f);
    bool Process(float fTimeStep) override;

    float m_timeExpectedToStop = 1;
};

class LevelAction_MuteSFX final : public LevelAction {
public:
    enum class LevelAction_MuteSFXAction { Mute, Unmute };
    friend ENUM_NAMES(LevelAction_MuteSFXAction, Mute, Unmute);

    static void Describe(Fields<LevelAction_MuteSFX>& f);
    bool Process(float fTimeStep) override;

    LevelAction_MuteSFXAction m_eAction = LevelAction_MuteSFXAction::Mute;
    std::string m_strTag;  // not used
};
