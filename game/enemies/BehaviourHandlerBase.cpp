/*
 * Gives the unit's handlers their common pause and their links to the unit and its animator. A
 * Pause command starts the countdown that OnFrame runs, and OnComingOutOfPause tells the derived
 * class when it ends.
 */
#include "game/enemies/BehaviourHandlerBase.h"

#include "engine/animation/Animator.h"
#include "engine/data/Fields.h"
#include "game/combat/AttackableObject.h"
#include "game/mission/scripting/WaypointCommand.h"
#include "game/presentation/audio/ZRAudio.h"

void BehaviourHandlerBase::Describe(Fields<BehaviourHandlerBase>& f) { f.Base<Component>(); }

void BehaviourHandlerBase::Init() {
    // m_bPaused stays set, so an endless pause, whose duration is 0, ends on the next frame
    // through OnComingOutOfPause.
    m_bIndefinitePause = false;
    m_Attackable = Object().Get<AttackableObject>();
    m_Animator = Object().Get<Animator>();
}

void BehaviourHandlerBase::UnInit() { HandlerLife::operator=({}); }

void BehaviourHandlerBase::OnFrame(float dt) {
    if (!m_bPaused || m_bIndefinitePause) return;
    m_fPauseDuration -= dt;
    if (m_fPauseDuration > 0) return;
    // Cleared before the hook, which may therefore start a new pause.
    m_bPaused = false;
    OnComingOutOfPause();
}

void BehaviourHandlerBase::ProcessCommand(const WaypointCommand& command) {
    if (command.eWaypointCommand == EWPCommand::Pause) HandleWaypointCommand_Pause(command);
}

void BehaviourHandlerBase::HandleWaypointCommand_Pause(const WaypointCommand& command) {
    if (command.fCommandParam < 0) return;
    m_bPaused = true;
    m_bIndefinitePause = command.fCommandParam == 0;
    // Replaces what was left of an earlier pause instead of adding to it.
    m_fPauseDuration = command.fCommandParam;
}

void BehaviourHandlerBase::PlaySound(const std::string& audioID) const { ZRAudio::Play(audioID, Object().Position()); }
