/*
 * Runs the flash from a single countdown: the share of time left sets the sphere's size and colour
 * and the light's intensity. Allocation resets the countdown and starts particles, sound and
 * shake, while the ground mark is left to the first frame. The particles, not the countdown,
 * decide when the object goes back.
 */
#include "game/combat/effects/Fireball.h"

#include "engine/data/Fields.h"
#include "engine/effects/ParticleEmitter.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "game/combat/effects/DecalManager.h"
#include "game/combat/effects/Effects.h"
#include "game/combat/effects/ExplosionPooled.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/rendering/ZRPointLight.h"

namespace fireball {
namespace {

constexpr float kFirstIntensity = 3;
constexpr Color kFirstColor{1, 1, 1, 0.25f};
constexpr float kDecalLift = 0.5f;  // metres above it from where the ground is looked for
constexpr float kDecalRange = 5;    // metres

}  // namespace
}  // namespace fireball

void Fireball::Describe(Fields<Fireball>& f) {
    f.Base<ZRPoolable>();
    FIELD(m_Particles);
    FIELD(m_Light);
    FIELD(m_Sphere);
    FIELD(Scale0);
    FIELD(Scale1);
    FIELD(Duration);
    FIELD(m_shakesCamera);
    FIELD(m_DeathDecal);
    FIELD(ZRAudioID);
}

void Fireball::OnAllocFromPool() {
    Effects::Play(m_Particles);
    m_bDecalDone = false;
    m_fTimer = Duration;
    // Comes after the timer is reset, since the size and colour are worked out from it.
    UpdateSphere();
    if (m_shakesCamera) Effects::ShakeCamera();
    ZRAudio::Play(ZRAudioID, Object().Position());
}

void Fireball::OnFrame(float dt) {
    if (!m_bDecalDone) DoDecal();
    m_fTimer -= dt;
    UpdateSphere();
    if (m_Light) {
        // Fades in a straight line: with 0.1 of 0.5 seconds left, 0.2 * 3 = 0.6.
        m_Light->LightData.fIntensity = ShareLeft() * fireball::kFirstIntensity;
        m_Light->SetEnabled(m_fTimer > 0);
    }
    if (!Effects::AnyPlaying(m_Particles) && !Object().Get<ExplosionPooled>()) ZRPoolManager::ReturnToPool(Object());
}

// The test also covers a Duration of 0, which would otherwise divide by zero.
float Fireball::ShareLeft() const { return m_fTimer > 0 ? m_fTimer / Duration : 0; }

void Fireball::UpdateSphere() const {
    if (!m_Sphere) return;
    m_Sphere->SetActive(m_fTimer > 0);
    if (m_fTimer <= 0) return;
    // The share falls from 1 to 0, hence the last scale comes first: at a share of 0.2, between 8
    // and 12, the sphere is at 11.2.
    m_Sphere->SetLocalScale(Vec3(Math::Lerp(Scale1, Scale0, ShareLeft())));
    if (auto* renderer = m_Sphere->Get<Renderer>())
        renderer->OwnMaterial().SetMainColor(fireball::kFirstColor * ShareLeft());
}

void Fireball::DoDecal() {
    // Set before anything can fail, so the ground is searched once per use even if no mark can be
    // laid.
    m_bDecalDone = true;
    if (m_DeathDecal.empty()) return;
    // Starting 0.5 metres up with a range of 5, the search reaches 4.5 metres below the centre.
    DecalManager::SpawnDecal(m_DeathDecal, Object().Position() + Math::kUp * fireball::kDecalLift, Math::kUp,
                             fireball::kDecalRange);
}
