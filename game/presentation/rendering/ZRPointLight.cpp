/*
 * Registers point lights with ZRLightManager while they are in use and keeps their positions up to
 * date. The manager is given the component's own LightData, so later changes need no new
 * registration.
 */
#include "game/presentation/rendering/ZRPointLight.h"

#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/presentation/rendering/ZRLightManager.h"

void ZRPointLight::Describe(Fields<ZRPointLight>& f) {
    f.Base<Component>();
    FIELD(LightData);
}

void ZRPointLight::OnEnabled() {
    // The position is set before registering, so the light does not start from an old place.
    LightData.vPos = Object().Position();
    ZRLightManager::AddLight(LightData);
}

void ZRPointLight::OnDisabled() { ZRLightManager::RemoveLight(LightData); }

void ZRPointLight::OnFrame(float) { LightData.vPos = Object().Position(); }

void ZRPointLightFlash::Describe(Fields<ZRPointLightFlash>& f) {
    f.Base<ZRPoolable>();
    FIELD(Duration);
    FIELD(Intensity);
    FIELD(LightData);
}

void ZRPointLightFlash::OnAllocFromPool() {
    m_fTimer = 1;
    Shine();  // or its first frame would be lit from where it last went out
    ZRLightManager::AddLight(LightData);
}

void ZRPointLightFlash::OnEnabled() { ZRLightManager::AddLight(LightData); }

void ZRPointLightFlash::OnDisabled() { ZRLightManager::RemoveLight(LightData); }

void ZRPointLightFlash::OnFrame(float dt) {
    // The timer runs from 1 to 0 whatever the Duration. At 0.5 seconds a frame of 0.1 takes off
    // 0.2, so an Intensity of 2 drops to 1.6. A Duration of zero or less ends the flash at its
    // first frame.
    m_fTimer = Duration > 0 ? m_fTimer - dt / Duration : -1;
    if (m_fTimer < 0) return ZRPoolManager::ReturnToPool(Object());
    Shine();
}

void ZRPointLightFlash::Shine() {
    LightData.vPos = Object().Position();
    LightData.fIntensity = Intensity * m_fTimer;
}
