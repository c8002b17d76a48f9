#include "game/mission/host/CutsceneSequencer.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/data/Fields.h"
#include "engine/effects/ParticleEmitter.h"
#include "game/combat/effects/CharacterEffects.h"
#include "game/hud/HUD.h"
#include "game/mission/host/Game.h"
#include "game/mission/score/ScoreData.h"
#include "game/player/FootstepAudio.h"
#include "game/player/Player.h"
#include "game/player/PlayerWeaponControl.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/cameras/CameraManager.h"

void FightSequence_TimelineAction::Describe(Fields<FightSequence_TimelineAction>& f) {
    FIELD(m_action);
    FIELD(m_time);
    FIELD(m_anim);
    FIELD(m_animTrigger);
    FIELD(m_audioID);
    FIELD(m_audioTransform);
    FIELD(m_particles);
    FIELD(m_ObjectToDestroy);
    FIELD(m_CharacterFXObject);
    FIELD(m_CharacterFXEffectID);
}

void FightSequence_TimelineAction::Trigger() {
    m_triggered = true;
    switch (m_action) {
    case FSAction::Anim:
        if (!m_anim && Game::GetWalker()) m_anim = Game::GetWalker()->GetAnimator();
        if (m_anim && !m_animTrigger.empty()) m_anim->SetTrigger(m_animTrigger);
        break;
    case FSAction::SFX:
        if (m_audioTransform && !m_audioID.empty()) ZRAudio::Play(m_audioID, m_audioTransform->Position());
        break;
    case FSAction::FX:
        if (m_particles) m_particles->Play();
        break;
    case FSAction::Destroy:
        if (m_ObjectToDestroy) m_ObjectToDestroy->Destroy();
        break;
    case FSAction::CharacterFX:
        if (auto* effects = m_CharacterFXObject ? m_CharacterFXObject->Get<CharacterEffects>() : nullptr)
            effects->Spawn(m_CharacterFXEffectID);
        break;
    }
}

void CutsceneSequencer::Describe(Fields<CutsceneSequencer>& f) {
    f.Base<LevelActionSequencer>();
    FIELD(m_PlayerTakesDamage);
    FIELD(m_EnemiesAttack);
    FIELD(m_FSActions);
}

void CutsceneSequencer::Begin() {
    const Player* knight = Game::GetWalker();
    if (!IsWaiting() || (knight && knight->HasFallen())) return;  // the picture belongs to his fall
    s_ActiveCutscene = this;
    EnablePlayerFlags(false);
    LevelActionSequencer::Begin();

    const Game* game = Game::GetInstance();
    if (!game || !game->GetPlayer()) return;
    if (HUD* hud = game->GetHUD()) hud->TriggerCutsceneWeaponsDisabledText();
    if (FootstepAudio* steps = game->GetPlayer()->GetFootStepAudio()) steps->ResetAudioToMax();
    // The cut ends the zoom. Here it would be some frames early, and the fight would leap away first.
    game->GetCameraManager()->ZoomInOn({}, 0, false);
}

void CutsceneSequencer::EnablePlayerFlags(bool enable) const {
    Player* knight = Game::GetWalker();
    if (!knight) return;
    if (!m_EnemiesAttack) {
        knight->SetEnabled(enable);
    } else if (!m_PlayerTakesDamage) {
        knight->EnableDamage(enable);
    }
    knight->m_bEnableShooting = enable;
    // One who is switched off does not see the finger lift, and would fire on to the end.
    if (!knight->IsEnabled()) Player::WeaponController().ForceStopShooting();
}

void CutsceneSequencer::SortFightSequenceActionsByTime() {
    std::ranges::stable_sort(m_FSActions, {}, &FightSequence_TimelineAction::m_time);
}

void CutsceneSequencer::OnFrame(float dt) {
    if (IsWaiting()) return;
    if (IsProcessing()) {
        LevelActionSequencer::OnFrame(dt);
        if (IsFinished()) {
            EnablePlayerFlags(true);
            s_ActiveCutscene = nullptr;
        }
        ScoreData::GetInstance().FreezeMultiplierForCutscene();
    }
    m_timeLineTimer += dt;
    for (FightSequence_TimelineAction& action : m_FSActions)
        if (!action.m_triggered && action.m_time < m_timeLineTimer) action.Trigger();
}
