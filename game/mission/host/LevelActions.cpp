#include "game/mission/host/LevelActions.h"

#include "engine/animation/Animator.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/Sprite.h"
#include "engine/core/SharedRandom.h"
#include "engine/data/Fields.h"
#include "game/combat/AttackableObjectManager.h"
#include "game/combat/scenery/AttackableSceneryItem.h"
#include "game/enemies/large/NPCKnight.h"
#include "game/hud/HUD.h"
#include "game/hud/TutorialHUD.h"
#include "game/mission/host/CutsceneSequencer.h"
#include "game/mission/host/Game.h"
#include "game/mission/host/LevelManager.h"
#include "game/mission/scripting/Objective.h"
#include "game/mission/scripting/SpawnerBase.h"
#include "game/player/Player.h"
#include "game/player/PlayerMovement.h"
#include "game/player/PlayerWeaponControl.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/audio/ZRMusic.h"
#include "game/presentation/cameras/CameraAnimated.h"
#include "game/presentation/cameras/CameraCinematic.h"
#include "game/presentation/cameras/CameraFixedPoint.h"
#include "game/presentation/cameras/CameraManager.h"
#include "game/presentation/cameras/WalkerCameras.h"
#include "game/shell/widgets/UICharacterPortraits.h"
#include "game/ui/input/ControlsManager.h"
#include "game/ui/tutorial/ZRTutorial.h"

// Actions run only in a mission that has started up.
namespace level_actions {

Game& Mission() { return *Game::GetInstance(); }
Player& Knight() { return *Mission().GetPlayer(); }
CameraManager& Cameras() { return *Mission().GetCameraManager(); }
bool IsShooting() { return PlayerWeaponControl::GetInstance().State() != WeaponControlState::Idle; }

// Its fall is shown, and heard, to the end.
bool HasKnightFallen() {
    const Player* knight = Game::GetWalker();
    return knight && knight->HasFallen();
}

template <class Kind>
void SwitchCamera(std::string_view name, float blendTime, const std::function<void(Kind&)>& setUp) {
    const CameraBase* camera = Cameras().FindCamera(name);
    if (Kind* kind = camera ? camera->As<Kind>() : nullptr) setUp(*kind);
    Cameras().SwitchGameCamera(name, blendTime);
}

}  // namespace level_actions

void LevelAction_Camera::Describe(Fields<LevelAction_Camera>& f) {
    f.Base<LevelAction>();
    FIELD(CamType);
    FIELD(Config);
    FIELD(TargetObj);
    FIELD(BlendTime);
    FIELD(CamData);
    FIELD(CamDataFixed);
    FIELD(CamDataAnim);
}

bool LevelAction_Camera::Process(float) {
    using namespace level_actions;
    if (HasKnightFallen()) return true;
    const CameraBase* current = Cameras().GetCurrentGameCamera();
    const std::string previous = current ? current->m_CameraName : "";
    switch (CamType) {
    case CameraType::Default:
        SwitchCamera<CameraDefault>("DefaultCamera", BlendTime, [&](CameraDefault& camera) {
            camera.SwitchConfig(std::dynamic_pointer_cast<CameraDefDefault>(Config), BlendTime);
        });
        break;
    case CameraType::Cinematic:
        if (CamData)
            SwitchCamera<CameraCinematic>("CinematicCamera", 0,
                                          [&](CameraCinematic& camera) { camera.SetData(previous, *CamData); });
        break;
    case CameraType::FixedPoint:
        if (CamDataFixed)
            SwitchCamera<CameraFixedPoint>("FixedCamera", BlendTime,
                                           [&](CameraFixedPoint& camera) { camera.SetData(*CamDataFixed, BlendTime); });
        break;
    case CameraType::Offset:
        SwitchCamera<CameraOffsetFromPlayer>("OffsetCamera", BlendTime, [&](CameraOffsetFromPlayer& camera) {
            camera.SwitchConfig(std::dynamic_pointer_cast<CameraDefOffsetFromPlayer>(Config), BlendTime);
        });
        break;
    case CameraType::Animated:
        if (CamDataAnim)
            SwitchCamera<CameraAnimated>("AnimatedCamera", BlendTime,
                                         [&](CameraAnimated& camera) { camera.SetData(*CamDataAnim, previous); });
        break;
    }
    return true;
}

void LevelAction_Spawn::Describe(Fields<LevelAction_Spawn>& f) {
    f.Base<LevelAction>();
    FIELD(m_Spawner);
}

bool LevelAction_Spawn::Process(float) {
    if (!m_Spawner) return true;
    if (!std::exchange(m_bStartedSpawning, true)) m_Spawner->BeginSpawning();
    return m_Spawner->ProcessSpawning();
}

void LevelAction_Wait::Describe(Fields<LevelAction_Wait>& f) {
    f.Base<LevelAction>();
    FIELD(Condition);
    FIELD(Duration);
    FIELD(KeyEventListenerID);
    FIELD(KeyEventID);
    f.Shorthand("until", &LevelAction_Wait::ReadKeyEvent);
}

bool LevelAction_Wait::ReadKeyEvent(std::string_view text) {
    Condition = ELevelAction_WaitCondition::KeyEvent;
    return KeyEventCue::ReadAddress(text, KeyEventListenerID, KeyEventID);
}

void LevelAction_Wait::Reset() {
    m_fTimer = 0;
    m_cue = {};
    m_bKeyEventFired = false;
}

bool LevelAction_Wait::Process(float fTimeStep) {
    using namespace level_actions;
    const NPCKnight* rival = Mission().GetNPCKnight();
    if (Condition == ELevelAction_WaitCondition::RivalCharges && rival && rival->IsCharging()) return true;
    if (Condition != ELevelAction_WaitCondition::KeyEvent) return (m_fTimer += fTimeStep) >= Duration;
    if (m_bKeyEventFired) return !Knight().IsDead() && !IsShooting();
    if (!m_cue.WasSubscribed())
        m_cue.Subscribe("LevelAction_Wait", KeyEventListenerID, KeyEventID, [this] { m_bKeyEventFired = true; });
    return false;
}

void LevelAction_SendMsg::Describe(Fields<LevelAction_SendMsg>& f) {
    f.Base<LevelAction>();
    FIELD(Method);
    FIELD(TargetObj);
}

void LevelAction_PlayerSpeed::Describe(Fields<LevelAction_PlayerSpeed>& f) {
    f.Base<LevelAction>();
    FIELD(m_targetSpeed);
    FIELD(m_targetSpeedCondition);
    FIELD(m_directionMul);
    f.Shorthand("to", &LevelAction_PlayerSpeed::ReadSpeed);
}

bool LevelAction_PlayerSpeed::ReadSpeed(std::string_view text) { return ParseValue(text, m_targetSpeed); }

bool LevelAction_PlayerSpeed::Process(float) {
    using namespace level_actions;
    const bool whileShooting = m_targetSpeedCondition == EPlayerMovementCondition::IsShooting;
    if (whileShooting && !IsShooting()) return true;
    PlayerMovement& movement = Knight().GetMovement();
    movement.RequestSpeed(m_targetSpeed);
    movement.SetDirection(m_directionMul);
    if (whileShooting) movement.SetWaitingToStopShootingToResumeSpeed();
    return true;
}

void LevelAction_Trigger::Describe(Fields<LevelAction_Trigger>& f) {
    f.Base<LevelAction>();
    FIELD(Trigger);
    FIELD(Enable);
    FIELD(DisableAtEndOfList);
    FIELD(TargetObj);
    FIELD(DamageToApply);
    FIELD(m_strParam);
    FIELD(AnimName);
    FIELD(RandomAnim);
}

template <class T>
T* LevelAction_Trigger::ShowTarget() const {
    if (!TargetObj) return nullptr;
    TargetObj->SetActive(true);
    return TargetObj->Get<T>();
}

void LevelAction_Trigger::PlayAnim() const {
    auto* clips = ShowTarget<ClipPlayer>();
    if (!clips) return;
    const int count = static_cast<int>(clips->States().size());
    const bool random = AnimName.empty() && RandomAnim && count > 0;
    clips->Play(random ? clips->States()[SharedRandom::Range(0, count)].name : AnimName);
}

void LevelAction_Trigger::OnEndOfEventList() {
    if (DisableAtEndOfList && TargetObj) TargetObj->SetActive(false);
}

bool LevelAction_Trigger::Process(float) {
    using namespace level_actions;
    switch (Trigger) {
    case TriggerType::EnableObj:
        if (TargetObj) TargetObj->SetActive(Enable);
        break;
    case TriggerType::PlayAnim: PlayAnim(); break;
    case TriggerType::Destruction:
        if (auto* scenery = ShowTarget<AttackableSceneryItem>()) scenery->Trigger(nullptr);
        break;
    case TriggerType::PlayerDamage:
        Knight().DecrementHPForMelee(Knight().GetInitialHP() * DamageToApply / 100, 0);
        break;
    case TriggerType::FullscreenVignette:
        if (TutorialHUD* overlay = Mission().GetTutorialHUD()) overlay->ToggleFullScreenVignette(Enable, m_strParam);
        break;
    case TriggerType::AnimController:
        if (auto* animator = ShowTarget<Animator>()) animator->SetTrigger(AnimName);
        break;
    }
    return true;
}

void LevelAction_PlayMusic::Describe(Fields<LevelAction_PlayMusic>& f) {
    f.Base<LevelAction>();
    FIELD(sMusicID);
    FIELD(bLooping);
    FIELD(fVolume);
    FIELD(fFadeOutTime);
}

bool LevelAction_PlayMusic::Process(float) {
    if (level_actions::HasKnightFallen()) return true;
    if (ZRMusic* music = ZRMusic::GetInstance()) music->PlayMusic(sMusicID, bLooping, fVolume, fFadeOutTime);
    return true;
}

void LevelAction_Checkpoint::Describe(Fields<LevelAction_Checkpoint>& f) { f.Base<LevelAction>(); }

bool LevelAction_Checkpoint::Process(float) {
    level_actions::Mission().GetLevelManager()->CheckpointReached();
    return true;
}

void LevelAction_MissionDialog::Describe(Fields<LevelAction_MissionDialog>& f) {
    f.Base<LevelAction>();
    FIELD(m_eTargetMissionDialogPos);
    FIELD(m_eDialogTTL);
    FIELD(m_eShowCondition);
    FIELD(m_sDialogSprite);
    FIELD(m_sDialogTextID);
    FIELD(m_sConditionStringParam);
    f.Shorthand("who", &LevelAction_MissionDialog::ReadSpeaker);
    f.Shorthand("says", &LevelAction_MissionDialog::ReadText);
    f.Shorthand("for", &LevelAction_MissionDialog::ReadTimeToLive);
    f.Shorthand("side", &LevelAction_MissionDialog::ReadSide);
}

bool LevelAction_MissionDialog::ReadSpeaker(std::string_view text) {
    const UICharacterPortrait* speaker = UICharacterPortraits::GetInstance().FindById(text);
    if (speaker) m_sDialogSprite = speaker->m_portrait;
    return speaker != nullptr;
}

bool LevelAction_MissionDialog::ReadText(std::string_view text) { return ParseValue(text, m_sDialogTextID); }
bool LevelAction_MissionDialog::ReadTimeToLive(std::string_view text) { return ParseValue(text, m_eDialogTTL); }
bool LevelAction_MissionDialog::ReadSide(std::string_view text) { return ParseValue(text, m_eTargetMissionDialogPos); }

bool LevelAction_MissionDialog::ConditionHolds() const {
    using enum EMissionDialogShowCondition;
    switch (m_eShowCondition) {
    case None: break;
    case UnitIDStillAlive: return AttackableObjectManager::GetActiveObjectCountWithID(m_sConditionStringParam) > 0;
    case PlayerZoomAvailable: return ZR::ControlsManager::State().ZoomIsAvailable();
    case PlayerZoomNotAvailable: return !ZR::ControlsManager::State().ZoomIsAvailable();
    }
    return true;
}

bool LevelAction_MissionDialog::Process(float) {
    if (HUD* hud = level_actions::Mission().GetHUD(); hud && ConditionHolds())
        hud->GetDialogPopups()->ShowDialog(m_eTargetMissionDialogPos, m_sDialogSprite, m_sDialogTextID, m_eDialogTTL);
    return true;
}

void LevelAction_Cutscene::Describe(Fields<LevelAction_Cutscene>& f) {
    f.Base<LevelAction>();
    FIELD(m_Cutscene);
}

bool LevelAction_Cutscene::Process(float) {
    if (m_Cutscene) m_Cutscene->Begin();
    return !m_Cutscene || m_Cutscene->IsFinished();
}

void LevelAction_Objective::Describe(Fields<LevelAction_Objective>& f) {
    f.Base<LevelAction>();
    FIELD(m_Objective);
    FIELD(m_Action);
}

bool LevelAction_Objective::Process(float) {
    if (m_Objective && m_Action == EObjectiveLevelAction::Begin) m_Objective->BeginObjective();
    if (m_Objective && m_Action == EObjectiveLevelAction::End) m_Objective->EndObjective();
    return true;
}

void LevelAction_SetFacing::Describe(Fields<LevelAction_SetFacing>& f) {
    f.Base<LevelAction>();
    FIELD(m_Target);
    FIELD(m_BlendTime);
}

bool LevelAction_SetFacing::Process(float) {
    level_actions::Knight().SetFacingTarget(m_Target, m_BlendTime);
    return true;
}

void LevelAction_EndLevel::Describe(Fields<LevelAction_EndLevel>& f) {
    f.Base<LevelAction>();
    FIELD(Delay);
}

bool LevelAction_EndLevel::Process(float) {
    level_actions::Mission().GetLevelManager()->EndLevel(Delay);
    return true;
}

void LevelAction_UI::Describe(Fields<LevelAction_UI>& f) {
    f.Base<LevelAction>();
    FIELD(Command);
    FIELD(m_tutorialScreen);
    FIELD(m_targetID);
}

bool LevelAction_UI::Process(float) {
    if (Command == LevelActionUICommand::ShowTutorialScreen) {
        PlayerWeaponControl::ForceHideCrosshairs();
        TutorialScreenManager::GetInstance().ShowTutorialScreen(m_tutorialScreen, m_targetID);
    } else if (HUD* hud = level_actions::Mission().GetHUD()) {
        hud->ClearDialogPopups();
    }
    return true;
}

void LevelAction_ShakeCamera::Describe(Fields<LevelAction_ShakeCamera>& f) {
    f.Base<LevelAction>();
    FIELD(m_cameraShakeType);
    FIELD(m_customShakeForce);
    FIELD(m_customShakeDuration);
}

bool LevelAction_ShakeCamera::Process(float) {
    using namespace level_actions;
    switch (m_cameraShakeType) {
    case CameraShakeType::Small: Cameras().TriggerSmallShake(); break;
    case CameraShakeType::Big: Cameras().TriggerBigShake(); break;
    case CameraShakeType::Custom: Cameras().TriggerCustomShake(m_customShakeForce, m_customShakeDuration); break;
    }
    return true;
}

void LevelAction_SFX::Describe(Fields<LevelAction_SFX>& f) {
    f.Base<LevelAction>();
    FIELD(m_eAction);
    FIELD(m_sZRAudioID);
    FIELD(m_fvolume);
    FIELD(m_bLooping);
    FIELD(m_tAudioTransform);
}

bool LevelAction_SFX::Process(float) {
    switch (m_eAction) {
    case LevelAction_SFXAction::Play: ZRAudio::Play(m_sZRAudioID, {}, m_fvolume, m_bLooping, m_tAudioTransform); break;
    case LevelAction_SFXAction::Stop: ZRAudio::StopLoopingSound(m_sZRAudioID); break;
    }
    return true;
}

void LevelAction_PlayerToggle::Describe(Fields<LevelAction_PlayerToggle>& f) {
    f.Base<LevelAction>();
    FIELD(PlayerToggle);
}

bool LevelAction_PlayerToggle::Process(float) {
    level_actions::Knight().Toggle(PlayerToggle);
    return true;
}

void LevelAction_TriggerTutorial::Describe(Fields<LevelAction_TriggerTutorial>& f) {
    f.Base<LevelAction>();
    FIELD(m_Tutorial);
}

bool LevelAction_TriggerTutorial::Process(float) {
    if (m_Tutorial) m_Tutorial->Show();
    return true;
}

void LevelAction_PlayerStopTimer::Describe(Fields<LevelAction_PlayerStopTimer>& f) {
    f.Base<LevelAction>();
    FIELD(m_timeExpectedToStop);
}

bool LevelAction_PlayerStopTimer::Process(float) {
    level_actions::Knight().GetMovement().SetTimeExpectedToStandStill(m_timeExpectedToStop);
    return true;
}

void LevelAction_MuteSFX::Describe(Fields<LevelAction_MuteSFX>& f) {
    f.Base<LevelAction>();
    FIELD(m_eAction);
    FIELD(m_strTag);
}

bool LevelAction_MuteSFX::Process(float) {
    ZRAudio::MuteSoundEffects(m_eAction == LevelAction_MuteSFXAction::Mute);
    return true;
}
