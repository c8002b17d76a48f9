#include "game/hud/HUDThreatIndicator.h"

#include <algorithm>
#include <utility>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/core/PerRun.h"
#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/render/Screen.h"
#include "game/foundation/runtime/RealTime.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/hud/HUD.h"
#include "game/hud/HUDThreatChevrons.h"
#include "game/mission/host/Game.h"
#include "game/player/Player.h"
#include "game/player/PlayerShield.h"
#include "game/player/melee/MeleeEnemy.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/input/Haptics.h"

namespace hud_threat_indicator {
namespace {

constexpr float k_fRingScale = 1.1f;
constexpr float k_fRingShadowScale = 1.2f;
constexpr float kRingWidth = 140;      // canvas units
constexpr float kBurstGrowth = 2.5f;   // of a blocked ring's size
constexpr float kFadeInRate = 4;       // alpha per second
constexpr float kFadeOutTime = 0.1f;   // seconds
constexpr float kBurstTime = 0.4f;     // seconds
constexpr float kReactionTime = 0.2f;  // seconds; nobody can mean a ring that has only just come up
constexpr float kLateTapTime = 0.4f;   // seconds after its end in which excited people tap again, or tap late
constexpr float kOfferDelay = 0.1f;    // seconds; long enough for a lesson to hide it before it is seen
constexpr float kBlinks = 3;           // in a countdown

struct Instances {
    std::vector<Ref<HUDThreatIndicator>> s_ActiveInstances;
};

bool IsUnderButton(Vec2 canvasPos) {
    const HUD& hud = *HUD::GetInstance();
    return hud.IsTouchOverHUDButton(canvasPos * Canvas::RootOf(hud.Object())->PixelsPerUnit());
}

// Canvas units to the edge of the screen, or half a ring's width if that is less: nearer to it, a part is cut off.
float MarginAt(Vec2 canvasPos) {
    const Vec2 screen = Screen::Size() / Canvas::RootOf(HUD::GetInstance()->Object())->PixelsPerUnit();
    const Vec2 toEdge = glm::min(canvasPos, screen - canvasPos);
    return std::min({toEdge.x, toEdge.y, kRingWidth / 2});
}

PlayerShield* ChargedShield() {
    const Player* walker = Game::GetWalker();
    PlayerShield* shield = walker ? walker->GetShield() : nullptr;
    return shield && !shield->IsOnCooldown() ? shield : nullptr;
}

}  // namespace
}  // namespace hud_threat_indicator

void HUDThreatIndicator::Describe(Fields<HUDThreatIndicator>& f) {
    f.Base<ZRPoolable>();
    FIELD(m_IsMelee);
    FIELD(m_Ring).Required();
    FIELD(m_RingShadow).Required();
    FIELD(m_RingPulse).Required();
    FIELD(m_IconPulse).Required();
    FIELD(m_IconParent).Required();
    FIELD(m_aChevrons).Required();
    FIELD(m_aChevronRotations).Required();
    FIELD(m_PulseCurve);
}

const std::vector<Ref<HUDThreatIndicator>>& HUDThreatIndicator::ActiveInstances() {
    return PerRun<hud_threat_indicator::Instances>().s_ActiveInstances;
}

void HUDThreatIndicator::OnCreated() { m_CanvasGroup = &Object().GetOrAdd<CanvasGroup>(); }

void HUDThreatIndicator::OnAllocFromPool() {
    m_life = {};
    PerRun<hud_threat_indicator::Instances>().s_ActiveInstances.emplace_back(this);
}

void HUDThreatIndicator::OnReturnToPool() {
    TogglePulsing(false);
    m_life.canDespawn = false;
    std::erase(PerRun<hud_threat_indicator::Instances>().s_ActiveInstances, this);
}

// A threat that ended behind a cinematic has nothing left to show, and takes no tap.
void HUDThreatIndicator::OnEnabled() {
    if (m_life.threatActive) return;
    m_life.holdTimer = m_life.fade = 0;
    m_CanvasGroup->SetAlpha(0);
}

void HUDThreatIndicator::OnDestroyed() { OnReturnToPool(); }

void HUDThreatIndicator::OnThreatStart(int npcAttackID, float duration) {
    m_life = {};
    m_life.rate = duration > 0 ? 1 / duration : 1;
    m_life.npcAttackID = npcAttackID;
    Start();
    if (const Player* walker = Game::GetWalker(); walker && UnitOf(walker->GetRef()))
        ZRAudio::Play("Player_DmgImminent", walker->GetPosition());
}

void HUDThreatIndicator::OnMeleeIndicatorStart(AttackableObject* attackable, MeleeEnemy* meleeEnemy) {
    m_life = {};
    m_life.meleeHold = true;
    m_life.shownFor = -hud_threat_indicator::kOfferDelay;
    m_life.attackable = attackable;
    m_life.meleeEnemy = meleeEnemy;
    Start();
}

void HUDThreatIndicator::Start() {
    m_life.threatActive = true;
    UpdateVisuals(0);
    Object().SetActive(true);
}

void HUDThreatIndicator::UpdateState(Vec3 worldPos, float normalisedTimer) {
    m_life.worldPos = worldPos;
    m_life.timer = normalisedTimer;
    if (!m_life.aside && HUD::WorldToScreen(worldPos).z > 0) m_life.aside = FindRoom();
}

Vec2 HUDThreatIndicator::CanvasPos() const {
    return HUD::WorldToCanvas(m_life.worldPos) + m_life.aside.value_or(Vec2());
}

// Soldiers who stand close together warn side by side, or nobody could tell how many shots are coming, nor which of
// them a tap blocks. The latest ring makes way, once and for all: those that are up may be under a finger already.
Vec2 HUDThreatIndicator::FindRoom() const {
    using namespace hud_threat_indicator;
    const Vec2 muzzle = CanvasPos();
    const bool isUnderButton = IsUnderButton(muzzle);
    const float margin = MarginAt(muzzle);
    Vec2 best;
    float mostRoom = 0;
    for (float distance = 0; distance <= kRingWidth; distance += kRingWidth / 8) {
        for (float angle = 0; angle < 2 * Math::kPi; angle += Math::kPi / 6) {
            const Vec2 aside = distance * Vec2(std::cos(angle), std::sin(angle));
            const float room = RoomAt(muzzle + aside);
            if (room <= mostRoom || MarginAt(muzzle + aside) < margin) continue;
            if (!isUnderButton && IsUnderButton(muzzle + aside)) continue;
            if (room >= kRingWidth) return aside;
            mostRoom = room;
            best = aside;
        }
    }
    return best;
}

// Canvas units to the nearest of the other rings, or the width of one if that is less.
float HUDThreatIndicator::RoomAt(Vec2 canvasPos) const {
    float room = hud_threat_indicator::kRingWidth;
    for (const HUDThreatIndicator* ring : ActiveInstances())
        if (ring != this && ring->m_life.aside && ring->IsRunningOrHolding())
            room = std::min(room, glm::distance(ring->CanvasPos(), canvasPos));
    return room;
}

void HUDThreatIndicator::OnThreatEnded() {
    // One that is over already may have hidden itself, and its hold would never run out.
    const bool wasRunning = std::exchange(m_life.threatActive, false);
    m_life.holdTimer = wasRunning && m_life.npcAttackID > 0 ? k_fHoldTime : 0;
    if (m_IsMelee && !m_life.blocked) Release();
}

void HUDThreatIndicator::OnAttackReachedPlayerShield(int npcAttackID) {
    for (HUDThreatIndicator* threat : ActiveInstances())
        if (threat->m_life.npcAttackID == npcAttackID) threat->m_life.holdTimer = 0;
}

void HUDThreatIndicator::OnThreatEliminated() {
    // In the middle of a burst neither timer runs, but the threat does.
    if (IsStillBlockable() && (m_life.timer > 0 || IsRunningOrHolding())) {
        (m_life.timer > 0 ? m_life.blocked : m_life.missed) = true;
        m_life.timer = m_life.holdTimer = 0;
        m_life.threatActive = false;
    }
    Release();
}

void HUDThreatIndicator::Release() {
    m_life.canDespawn = true;
    if (!Object().IsActiveInHierarchy()) ZRPoolManager::ReturnToPool(Object());  // it takes no steps to fade in
}

bool HUDThreatIndicator::AcceptsTap() const {
    using namespace hud_threat_indicator;
    if (m_life.blocked || !IsRunningOrHolding() || !IsRunning()) return false;  // a cinematic hides it with the HUD
    return m_life.shownFor > kReactionTime && (m_IsMelee || ChargedShield());
}

bool HUDThreatIndicator::HasJustEnded() const {
    return !IsRunningOrHolding() && Time::UnscaledNow() < m_life.lateTapsUntil;
}

bool HUDThreatIndicator::ThreatBlocked() {
    if (!AcceptsTap()) return false;
    m_life.timer = m_life.holdTimer = 0;
    m_life.threatActive = false;
    m_life.blocked = true;
    if (Haptics* haptics = Haptics::Instance()) haptics->TriggerImpact(Haptics::ImpactTypes::Light);

    Player* walker = Game::GetWalker();
    if (walker && m_life.npcAttackID > 0)
        walker->GetShield()->BlockNPCAttackID(m_life.npcAttackID);
    else if (walker && m_life.attackable && m_life.meleeEnemy)
        walker->BeginMelee(*m_life.attackable, *m_life.meleeEnemy, false, false);
    return true;
}

void HUDThreatIndicator::TogglePulsing(bool pulsing) {
    m_life.pulsing = pulsing;
    m_life.pulseTimer = 0;
    Object().SetLocalScale(Vec3(1));
}

Vec3 HUDThreatIndicator::GetScreenPos() const {
    const Vec2 aside = m_life.aside.value_or(Vec2()) * Canvas::RootOf(Object())->PixelsPerUnit();
    return HUD::WorldToScreen(m_life.worldPos) + Vec3(aside, 0);
}

void HUDThreatIndicator::OnFrame(float dt) {
    m_life.shownFor += RealTime::deltaTime();
    if (!m_life.meleeHold) m_life.timer = std::max(m_life.timer - dt * m_life.rate, 0.f);
    if (m_life.timer <= 0) m_life.holdTimer -= dt;
    UpdateVisuals(dt);

    // Its place still takes late taps when nothing is left to see.
    const bool isOver = m_life.fade <= 0 && Time::UnscaledNow() >= m_life.lateTapsUntil;
    Object().SetActive(!isOver || m_life.timer > 0 || m_life.threatActive);
    if (m_life.canDespawn && isOver) return ZRPoolManager::ReturnToPool(Object());
    if (!m_life.pulsing) return;
    m_life.pulseTimer = Math::Repeat(m_life.pulseTimer + RealTime::deltaTime(), 1);
    Object().SetLocalScale(Vec3(m_PulseCurve.Evaluate(m_life.pulseTimer)));
}

void HUDThreatIndicator::OnLateFrame(float) { Object().SetLocalPosition(Vec3(CanvasPos(), 0)); }

// Begins before the hold time is over, so that a ring that runs out is seen for no longer than it takes taps.
bool HUDThreatIndicator::IsFadingOut() const {
    return !m_life.threatActive && m_life.holdTimer < hud_threat_indicator::kFadeOutTime;
}

void HUDThreatIndicator::UpdateFade(float dt) {
    using namespace hud_threat_indicator;
    float& fade = m_life.fade;
    if (m_life.blocked)
        fade -= RealTime::deltaTime() / kBurstTime;
    else if (IsFadingOut())
        fade -= dt / kFadeOutTime;
    else if (m_IsMelee)
        fade = m_life.shownFor * kFadeInRate;
    else
        fade = (1 - m_life.timer) * kFadeInRate;
    fade = Math::Clamp01(fade);
}

void HUDThreatIndicator::UpdateVisuals(float dt) {
    using namespace hud_threat_indicator;
    UpdateFade(dt);
    if (m_life.timer <= 0)
        m_life.firePulseTimer = std::max(m_life.firePulseTimer - HUDThreatChevrons::kKickRate * dt, 0.f);
    if (!m_IsMelee && !m_life.blocked && !ChargedShield()) {
        m_life.threatActive = false;
        m_life.holdTimer = 0;
    }
    ScaleRing();

    const float blink = 0.5f - 0.5f * std::cos(Math::Clamp01(m_life.timer) * kBlinks * 2 * Math::kPi);
    const Color pulse = m_RingPulse->GetColor().WithAlpha(blink);
    m_RingPulse->SetColor(pulse);
    m_IconPulse->SetColor(pulse);

    // While rings take no press, a duel's is not shown: the first one comes up with its lesson.
    const Player* walker = Game::GetWalker();
    const bool hidden = walker && (walker->IsDuelShown() || (m_IsMelee && !walker->IsThreatIndicatorTapEnabled()));
    m_CanvasGroup->SetAlpha(hidden ? 0 : m_life.fade);
    if (hidden) m_life.shownFor = 0;
    if (AcceptsTap()) m_life.lateTapsUntil = Time::UnscaledNow() + kLateTapTime;
    const HUDThreatChevrons chevrons{.timer = m_life.timer,
                                     .scale = 0.7f + 0.4f * std::sin(Math::kPi * m_life.firePulseTimer),
                                     .color = m_Ring->GetColor(),
                                     .shown = !m_life.blocked};
    chevrons.Apply(m_aChevrons, m_aChevronRotations);
}

// A ring that was not blocked shrinks away; a blocked one bursts.
void HUDThreatIndicator::ScaleRing() {
    using namespace hud_threat_indicator;
    const float fade = m_life.fade;
    float ring = 1, icon = 1;
    if (m_life.blocked) {
        ring = 1 + kBurstGrowth * (1 - fade);
        icon = 1 + std::sin(Math::kPi * fade);
    } else if (IsFadingOut()) {
        ring = fade;
    }
    m_Ring->Object().SetLocalScale(Vec3(Vec2(ring * k_fRingScale), 1));
    m_RingShadow->Object().SetLocalScale(Vec3(Vec2(ring * k_fRingShadowScale), 1));
    m_IconParent->SetLocalScale({icon, icon, 1});
}
