/*
 * Plays smoke, sparks, sounds and a light flash once a unit's health has fallen to a threshold.
 * DamageFX calls Init, then CheckForActivation after each hit, and Stop when no health is left.
 * Trigger starts one burst, and OnFrame fades its flash and, where a retrigger time is set, starts
 * the next.
 */
#include "game/combat/effects/DamageFXElement.h"

#include "engine/audio/SoundSource.h"
#include "engine/core/SharedRandom.h"
#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/effects/ParticleEmitter.h"
#include "game/presentation/rendering/ZRPointLight.h"

void DamageFXPosition::Describe(Fields<DamageFXPosition>& f) {
    FIELD(pos);
    FIELD(rot);
    FIELD(scale);
}

void DamageFXElement::Describe(Fields<DamageFXElement>& f) {
    f.Base<Component>();
    FIELD(HPThreshold);
    FIELD(RetriggerMin);
    FIELD(RetriggerMax);
    FIELD(LightFlashGradient);
    FIELD(LightFlashDuration);
    FIELD(Positions);
}

void DamageFXElement::Init() {
    Object().SetActive(false);
    m_active = false;
    // The object has just been switched off, so the search has to include hidden ones.
    const auto emitters = Object().GetAllBelow<ParticleEmitter>(Hidden::Include);
    m_particleSystems.assign(emitters.begin(), emitters.end());
    const auto sounds = Object().GetAllBelow<SoundSource>(Hidden::Include);
    m_audioSources.assign(sounds.begin(), sounds.end());
    m_light = Object().Get<ZRPointLight>();
    // Has to come after the lists are filled, since it works through them; it also clears both
    // timers.
    Stop();
}

void DamageFXElement::CheckForActivation(float healthFraction) {
    // With a threshold of 0.4, a health of 0.5 does nothing and 0.4 starts the element. It starts
    // once only: later hits, or healing above the threshold, change nothing until the next Init.
    if (m_active || healthFraction > HPThreshold) return;
    m_active = true;
    Object().SetActive(true);
    Trigger();
}

void DamageFXElement::Trigger() {
    // The move comes before anything plays, so that the burst begins at its new place. With no
    // positions the element stays where the model has it.
    if (!Positions.empty()) {
        CurrentPositionIdx = SharedRandom::Range(0, static_cast<int>(Positions.size()));
        const DamageFXPosition& place = Positions[CurrentPositionIdx];
        Object().SetLocalPosition(place.pos);
        Object().SetLocalRotation(place.rot);
        Object().SetLocalScale(place.scale);
    }
    for (ParticleEmitter* emitter : m_particleSystems)
        if (emitter) emitter->Play(Below::Left);
    for (SoundSource* sound : m_audioSources)
        if (sound) sound->Play();
    if (m_light) {
        m_light->LightData.color = LightFlashGradient.Evaluate(0);
        m_light->SetEnabled(true);
        m_flashTimer = 1;
    }
    // A minimum of 0 leaves the timer at rest, so there is a single burst. Otherwise each burst
    // sets the time of the next one.
    if (RetriggerMin > 0) m_retriggerTimer = SharedRandom::Range(RetriggerMin, RetriggerMax);
}

void DamageFXElement::OnFrame(float dt) {
    if (!m_active) return;
    for (SoundSource* sound : m_audioSources)
        if (sound) sound->mute = Time::Scale() == 0;  // the pause only reaches the sources of ZRAudio
    // A timer at 0 means that nothing is due, which is how Stop ends the repeats although m_active
    // stays set.
    if (m_retriggerTimer > 0 && (m_retriggerTimer -= dt) <= 0) Trigger();
    if (m_flashTimer <= 0 || !m_light) return;
    // The timer is the share of the flash that remains: with a duration of 0.5 seconds, a step of
    // 0.1 takes off 0.2. A duration of 0 goes to the end in one frame.
    m_flashTimer -= LightFlashDuration > 0 ? dt / LightFlashDuration : 1;
    m_light->LightData.color = LightFlashGradient.Evaluate(1 - m_flashTimer);
    if (m_flashTimer <= 0) m_light->SetEnabled(false);
}

// Leaves m_active as it is, so CheckForActivation cannot start the element again before Init has
// cleared it.
void DamageFXElement::Stop() {
    for (ParticleEmitter* emitter : m_particleSystems)
        if (emitter) emitter->Stop(Below::Left);
    for (SoundSource* sound : m_audioSources)
        if (sound) sound->Stop();
    if (m_light) m_light->SetEnabled(false);
    m_retriggerTimer = m_flashTimer = 0;
}
