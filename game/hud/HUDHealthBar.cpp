/*
 * Draws the walker's health as a gliding bar, with sparks at its edge, a coloured vignette round
 * the screen and a shake after hits. TriggerHitFlash only sets timers, and Process, given the
 * walker, runs them down and turns them into fill, colours and movement. Colours are layered: the
 * health state comes first, a running integrity warning replaces the bar's colour, and the hit
 * flash goes over the vignette last. All that must not outlast a life is kept in one struct, which
 * Reset replaces.
 */
#include "game/hud/HUDHealthBar.h"

#include "engine/canvas/Image.h"
#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/effects/ParticleEmitter.h"
#include "game/combat/AttackInfo.h"
#include "game/foundation/runtime/RealTime.h"
#include "game/player/Player.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/cameras/CameraManager.h"

namespace hud_health_bar {
namespace {

constexpr float kFlashFadeRate = 3;  // share of a flash, per second
constexpr float kGlideRate = 2;      // share of the way to the true fill, per second
constexpr float kFillTolerance = 0.005f;
constexpr float kShakeReach = 5;  // canvas units, for each second of shaking that is left

// Seconds.
constexpr float kHitShakeTime = 1, kHitParticleTime = 0.7f;
constexpr float kGrazeShakeTime = 0.5f, kGrazeParticleTime = 0.125f;

}  // namespace
}  // namespace hud_health_bar

void HUDHealthBar::Describe(Fields<HUDHealthBar>& f) {
    f.Base<Component>();
    FIELD(m_healthBarShakeRoot).Required();
    FIELD(m_colourableImages).Required();
    FIELD(m_barFill).Required();
    FIELD(m_edgeVignetteImages).Required();
    FIELD(m_barColorNormal);
    FIELD(m_barColorLowHealth);
    FIELD(m_vignetteColorNormal);
    FIELD(m_vignetteColorHitFlash);
    FIELD(m_vignetteColorLowHealth);
    FIELD(m_lowHealthThreshold);
    FIELD(m_criticalHealthThreshold);
    FIELD(m_lowHealthPulseRate);
    FIELD(m_criticalHealthPulseRate);
    FIELD(m_IntegrityWarningPulseRate);
    FIELD(m_fillValueMin);
    FIELD(m_fillValueMax);
    FIELD(m_healthLossParticles).Required();
    FIELD(m_healthLossParticlesWidth);
    FIELD(m_healthLossParticlesXOfs);
    FIELD(m_particleStartColorRed);
    FIELD(m_particleStartColorGreen);
    FIELD(m_structuralIntegrityWarningDarkColor);
    FIELD(m_structuralIntegrityWarningLightColor);
}

// The resting place has to be read before any shake. Shake adds its offsets to it and Reset goes
// back to it, so the bar can't drift.
void HUDHealthBar::OnLoaded() { m_healthBarAnchoredPos = m_healthBarShakeRoot->AnchoredPosition(); }

void HUDHealthBar::Reset() {
    m_life = {};
    m_healthLossParticles->emitting = false;
    // Ending the emission leaves the sparks already in flight, so they are cleared as well.
    m_healthLossParticles->Clear();
    m_healthBarShakeRoot->SetAnchoredPosition(m_healthBarAnchoredPos);
}

void HUDHealthBar::TriggerHitFlash(const AttackInfo* attack) {
    using namespace hud_health_bar;
    // Damage without an attack counts as a standard hit, but doesn't shake the bar. A blocked
    // standard attack does only that, without flash, sparks or camera shake.
    switch (attack ? attack->HitFlash : AttackHitFlash::Standard) {
    case AttackHitFlash::Off: break;
    case AttackHitFlash::Standard:
        if (attack) m_life.shakeTime = kHitShakeTime;
        if (attack && attack->Blocked) break;
        if (CameraManager* cameras = CameraManager::GetInstance()) cameras->TriggerSmallShake();
        m_life.hitFlash = 1;
        // The longer time wins, so a later, weaker hit can't cut a burst of sparks short.
        m_life.particleTimer = std::max(m_life.particleTimer, kHitParticleTime);
        break;
    case AttackHitFlash::Small:
        m_life.shakeTime = kGrazeShakeTime;
        m_life.particleTimer = std::max(m_life.particleTimer, kGrazeParticleTime);
        break;
    }
}

void HUDHealthBar::Process(const Player& walker) {
    const float dt = Time::Delta();
    const float health = walker.GetHealthBarFillValue();
    m_life.hitFlash = std::max(m_life.hitFlash - hud_health_bar::kFlashFadeRate * dt, 0.f);
    UpdateFill(health, dt);
    m_life.particleTimer = std::max(m_life.particleTimer - dt, 0.f);
    m_healthLossParticles->emitting = m_life.particleTimer > 0;

    Color bar = health < m_criticalHealthThreshold ? m_barColorLowHealth : m_barColorNormal;
    // The vignette starts to pulse below the low threshold, whereas the bar changes colour only
    // below the critical one.
    Color edges = Math::Lerp(m_vignetteColorNormal, m_vignetteColorLowHealth, PulseAtLowHealth(health, dt));
    if (m_life.warningPulseTimer > 0) {
        bar = Math::Lerp(m_structuralIntegrityWarningDarkColor, m_structuralIntegrityWarningLightColor,
                         std::sin(m_life.warningPulseTimer * m_IntegrityWarningPulseRate));
        m_healthLossParticles->color = bar;
        m_life.warningPulseTimer -= dt;
    }
    // Blended last, so that a hit shows at full strength even in the middle of a pulse.
    edges = Math::Lerp(edges, m_vignetteColorHitFlash, m_life.hitFlash);
    for (Image* image : m_colourableImages) image->SetColor(bar);
    for (Graphic* edge : m_edgeVignetteImages) {
        edge->SetColor(edges);
        edge->SetEnabled(edges.a > 0);  // so many pixels are dear even when they are clear
    }
    Shake();
}

void HUDHealthBar::UpdateFill(float health, float dt) {
    using namespace hud_health_bar;
    float& fill = m_life.currentFill;
    const float target = Math::Lerp(m_fillValueMin, m_fillValueMax, health);
    // The glide slows as it nears its goal and would take very long to arrive, so a gap this small
    // counts as closed.
    if (std::abs(fill - target) <= kFillTolerance) return;
    // A negative fill means that nothing has been shown yet, and the bar jumps to its value.
    // Otherwise it covers a share of the gap: in a frame of 0.02 seconds, 4 percent of it.
    fill = fill < 0 ? target : Math::Lerp(fill, target, kGlideRate * dt);
    m_barFill->SetFillAmount(fill);

    SceneObject& sparks = m_healthLossParticles->Object();
    const float width = m_healthLossParticlesWidth.Evaluate(fill);
    // Keeps the sparks at the height of the fill's edge, while the two curves fit their width and
    // sideways place to the bar's shape there.
    sparks.SetLocalPosition({width / 2 + m_healthLossParticlesXOfs.Evaluate(fill), m_barFill->GetRect().Height() * fill,
                             sparks.LocalPosition().z});
    sparks.SetLocalScale({width, 1, 1});
    if (!m_life.lowHealthReached) m_healthLossParticles->color = m_particleStartColorGreen;
}

float HUDHealthBar::PulseAtLowHealth(float health, float dt) {
    float& phase = m_life.lowHealthPulseTimer;
    // Health above the threshold ends the pulse and rewinds it, so the next one starts from the
    // same point.
    if (health >= m_lowHealthThreshold) return phase = 0;
    const bool critical = health < m_criticalHealthThreshold;
    // Each flag lets its sound be chosen once until Reset. A drop straight to critical passes both
    // checks, and the critical sound, set second, is the one that stays.
    if (!std::exchange(m_life.lowHealthReached, true)) m_strAudioID = "HUD_Health_Low";
    if (critical && !std::exchange(m_life.criticalHealthReached, true)) {
        m_strAudioID = "HUD_Health_Critical";
        m_healthLossParticles->color = m_particleStartColorRed;
    }
    phase += dt * (critical ? m_criticalHealthPulseRate : m_lowHealthPulseRate);
    // Turns the sine into a range from 0 to 1: a pulse begins at 0.5, peaks at a quarter of the
    // wave and reaches 0 at three quarters.
    const float pulse = 0.5f + 0.5f * std::sin(phase);
    // The sound comes once for each full wave, so a higher pulse rate also makes it more frequent.
    if (phase > 2 * Math::kPi) {
        ZRAudio::Play2D(m_strAudioID);
        phase = 0;
    }
    return pulse;
}

void HUDHealthBar::Shake() {
    // The shake runs on RealTime, so it must be held back here while the game's time stands still.
    if (m_life.shakeTime <= 0 || Time::Scale() <= 0) return;
    // The reach shrinks with the time left: 5 units with one second to go, 2.5 with half a second.
    const float reach = hud_health_bar::kShakeReach * m_life.shakeTime;
    const float t = m_life.shakeTimer += RealTime::deltaTime();
    m_life.shakeTime = std::max(m_life.shakeTime - RealTime::deltaTime(), 0.f);
    // The differing frequencies keep the path from looking like a plain swing. Each axis stays
    // between -2 and 2, so the bar moves at most twice the reach along it.
    const Vec2 way(std::sin(45 * t) + std::cos(69 * t), std::sin(23 * t) + std::cos(73 * t));
    m_healthBarShakeRoot->SetAnchoredPosition(m_healthBarAnchoredPos + way * reach);
}
