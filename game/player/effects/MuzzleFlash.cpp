/*
 * Play shows the mesh, starts the particles and light and sets a countdown. OnFrame then flickers,
 * spins and fades the mesh and dims the light until time is up, calls Stop, and switches the
 * object off when no particles are live. The mesh's scale and the light's intensity are noted
 * before either is changed, and later values are worked out from them. ContinuousMuzzleFlash
 * shares the start and the dimming, but refills the countdown until it is stopped.
 */
#include "game/player/effects/MuzzleFlash.h"

#include <algorithm>

#include "engine/core/SharedRandom.h"
#include "engine/data/Fields.h"
#include "engine/effects/ParticleEmitter.h"
#include "engine/render/Renderer.h"
#include "game/foundation/runtime/ZRMath.h"
#include "game/presentation/rendering/ZRPointLight.h"

namespace muzzle_flash {
constexpr float kSpinGrowth = 800;  // gain per second of the spin, which is in degrees per frame
constexpr float kSmallestFlicker = 0.5f, kLargestFlicker = 1.25f;
constexpr float kLastSize = 0.7f;  // of the first
}  // namespace muzzle_flash

void MuzzleFlash::Describe(Fields<MuzzleFlash>& f) {
    f.Base<Component>();
    FIELD(MuzzleFlashParticles);
    FIELD(MuzzleFlashMesh);
    FIELD(MuzzleFlashLight);
    FIELD(m_effectLength);
}

// Only once: in a later life of a pooled weapon the light has burnt out, and the mesh is of any size.
void MuzzleFlash::NoteAuthoredLook() {
    if (std::exchange(m_lookNoted, true)) return;
    if (MuzzleFlashLight) m_ptLightInitialIntensity = MuzzleFlashLight->LightData.fIntensity;
    if (MuzzleFlashMesh) m_scale = MuzzleFlashMesh->Object().LocalScale();
}

void MuzzleFlash::Init() {
    NoteAuthoredLook();
    m_rot = 0;
    m_rotDir = SharedRandom::Value() > 0.5f ? 1 : -1;
    m_playing = false;
}

void MuzzleFlash::Play() {
    // This has to come before the light is set to 0 below, or 0 would be noted as its own
    // intensity.
    NoteAuthoredLook();
    Object().SetActive(true);
    SetMeshAlpha(1);
    for (ParticleEmitter* particles : MuzzleFlashParticles)
        if (particles) particles->Play();
    if (MuzzleFlashLight) {
        MuzzleFlashLight->LightData.fIntensity = 0;
        MuzzleFlashLight->SetEnabled(true);
    }
    m_currentEffectTimer = m_effectLength;
    m_playing = true;
    m_shotDir.reset();
}

void MuzzleFlash::Play(Vec3 shotDir) {
    Play();
    // Play clears the direction of the shot before, so the new one is set after it.
    m_shotDir = shotDir;
}

void MuzzleFlash::Stop() {
    SetMeshAlpha(0);
    Extinguish();
    m_playing = false;
}

void MuzzleFlash::Extinguish() {
    for (ParticleEmitter* particles : MuzzleFlashParticles)
        if (particles) particles->Stop();
    if (MuzzleFlashLight) MuzzleFlashLight->SetEnabled(false);
    // A timer below 0 also keeps the OnFrame of ContinuousMuzzleFlash from refilling it.
    m_currentEffectTimer = -1;
}

void MuzzleFlash::OnFrame(float dt) {
    if (m_currentEffectTimer > 0) {
        m_currentEffectTimer -= dt;
        UpdateEffect(dt);
    } else if (m_playing) {
        Stop();
    }
    const auto isLive = [](const ParticleEmitter* particles) { return particles && particles->IsLive(); };
    // Particles can outlast the flash, so the object stays on until the last has gone. Missing
    // entries count as gone.
    if (!m_playing && std::ranges::none_of(MuzzleFlashParticles, isLive)) Object().SetActive(false);
}

void MuzzleFlash::UpdateEffect(float dt) {
    using namespace muzzle_flash;
    const float left = m_currentEffectTimer / m_effectLength;
    SetMeshAlpha(ZRMath::EaseIn(left));
    DimLight();
    if (m_shotDir) Object().SetRotation(Math::LookRotation(*m_shotDir));
    if (!MuzzleFlashMesh || dt <= 0) return;

    SceneObject& mesh = MuzzleFlashMesh->Object();
    const float flicker = SharedRandom::Range(kSmallestFlicker, kLargestFlicker);
    // It scales from the noted size, not the present one, so the flicker does not build up.
    // Halfway through, the Lerp gives 0.85, and the mesh is between 0.425 and 1.0625 of its own
    // size.
    mesh.SetLocalScale(m_scale * flicker * Math::Lerp(kLastSize, 1.f, left));
    m_rot += kSpinGrowth * dt;
    mesh.Turn(Math::AngleAxis(m_rot * m_rotDir, Math::kForward));
}

void MuzzleFlash::DimLight() {
    if (!MuzzleFlashLight) return;
    // The last step can take the timer below 0, which would make the intensity negative.
    MuzzleFlashLight->LightData.fIntensity = m_ptLightInitialIntensity * std::max(m_currentEffectTimer, 0.f);
}

void MuzzleFlash::SetMeshAlpha(float alpha) {
    if (MuzzleFlashMesh) MuzzleFlashMesh->color.a = alpha;
}

void ContinuousMuzzleFlash::Describe(Fields<ContinuousMuzzleFlash>& f) { f.Base<MuzzleFlash>(); }

void ContinuousMuzzleFlash::Stop() {
    Extinguish();
    Object().SetActive(false);
}

void ContinuousMuzzleFlash::OnFrame(float dt) {
    if (m_currentEffectTimer <= 0) return;
    m_currentEffectTimer -= dt;
    DimLight();
    // The light dims over one effect length and then jumps back up, so a beam pulses.
    if (m_currentEffectTimer <= 0) m_currentEffectTimer = m_effectLength;
}
