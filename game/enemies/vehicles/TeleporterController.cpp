/*
 * Opens a portal when its component is enabled and closes it when its time is up or the component
 * is disabled. OnEnabled starts the effects and decides whether the timer runs, OnFrame counts and
 * kills the listed scenery at the end, and both ways of closing meet in ShutDown. When the time
 * runs out only the shield and the portal animation change; the clips, particles and activated
 * objects go on until OnDisabled.
 */
#include "game/enemies/vehicles/TeleporterController.h"

#include "engine/animation/Animator.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/data/Fields.h"
#include "engine/effects/ParticleEmitter.h"
#include "game/combat/effects/Effects.h"
#include "game/combat/scenery/AttackableSceneryItem.h"

void TeleporterController::Describe(Fields<TeleporterController>& f) {
    f.Base<Component>();
    FIELD(m_animationsToPlay);
    FIELD(m_particlesToPlay);
    FIELD(m_objectsToActivate);
    FIELD(m_objectsToDestroy);
    FIELD(m_shield);
    FIELD(m_portalAnimController);
    FIELD(m_teleporterLifetime);
}

void TeleporterController::OnEnabled() {
    // With a lifetime of 0 the timer stays off, and OnFrame returns before it counts anything.
    m_startTimer = m_teleporterLifetime != 0;
    for (ClipPlayer* animation : m_animationsToPlay)
        if (animation) animation->Play();
    Effects::Play(m_particlesToPlay);
    for (SceneObject* object : m_objectsToActivate)
        if (object) object->SetActive(true);
    if (m_portalAnimController) {
        m_portalAnimController->ResetTrigger("ClosePortal");  // left over from being switched off while closed
        m_portalAnimController->SetTrigger("OpenPortal");
    }
    if (m_shield) m_shield->SetActive(true);
}

void TeleporterController::OnFrame(float dt) {
    // Time is added only while the timer runs, and it is not cleared between openings: with a
    // lifetime of 10, a portal switched off after 6 seconds has 4 left when it comes back.
    if (!m_startTimer || (m_secondsOpen += dt) < m_teleporterLifetime) return;
    for (const SceneObject* object : m_objectsToDestroy) {
        auto* scenery = object ? object->Get<AttackableSceneryItem>() : nullptr;
        if (scenery && UnitOf(scenery->GetRef())) scenery->OnKilled(nullptr);  // not what the player has shot already
    }
    ShutDown();
}

void TeleporterController::OnDisabled() {
    for (ClipPlayer* animation : m_animationsToPlay)
        if (animation) animation->Stop();
    for (ParticleEmitter* particles : m_particlesToPlay)
        if (particles) particles->Stop();
    for (SceneObject* object : m_objectsToActivate)
        if (object) object->SetActive(false);
    ShutDown();
}

// This can run twice, first at the end of the time and again on disabling. Clearing m_startTimer
// keeps OnFrame from killing the scenery again in each later frame.
void TeleporterController::ShutDown() {
    m_startTimer = false;
    if (m_shield) m_shield->SetActive(false);
    if (m_portalAnimController) m_portalAnimController->SetTrigger("ClosePortal");
}
