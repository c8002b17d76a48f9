/*
 * Shows the timing of an exchange, or a text in the bar's place when the enemy strikes first. Init
 * prepares each exchange, SetState feeds a position in during the wait, and SetOutcome picks the
 * result and starts the hold. OnLateFrame turns these into alpha, chevron positions and the jolt.
 * It uses up the flag that SetState raises, so a frame without a new position no longer counts as
 * waiting. Once the hold is over the alpha runs down to 0.
 */
#include "game/hud/HUDMeleeTimingIndicator.h"

#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/data/Fields.h"
#include "engine/effects/ParticleEmitter.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/hud/HUDEnemyHealthBar.h"
#include "game/mission/host/Game.h"
#include "game/player/Player.h"
#include "game/player/melee/EMeleeOutcomeType.h"

namespace hud_melee_timing {
namespace {

constexpr float kFadeInShare = 0.25f;  // of the wait
constexpr float kFadeOutRate = 2;      // alpha per second
constexpr float kJoltTime = 0.3f;      // seconds after the tap

// Hit and Critical have no text of their own here and end at the plain one, as would a value
// outside the enum.
std::string_view DetailedMissText(EMeleeOutcomeType outcome) {
    switch (outcome) {
    case EMeleeOutcomeType::ExtremelyEarly: return "STR_MELEE_MISS_EXTR_EARLY";
    case EMeleeOutcomeType::Early: return "STR_MELEE_MISS_EARLY";
    case EMeleeOutcomeType::SlightlyEarly: return "STR_MELEE_MISS_SLGHT_EARLY";
    case EMeleeOutcomeType::Late: return "STR_MELEE_MISS_LATE";
    case EMeleeOutcomeType::Hit:
    case EMeleeOutcomeType::Critical: break;
    }
    return "STR_MELEE_MISS";
}

void SetX(SceneObject& object, float x) {
    const Vec3 position = object.LocalPosition();
    object.SetLocalPosition({x, position.y, position.z});
}

}  // namespace
}  // namespace hud_melee_timing

void HUDMeleeTimingIndicator::Describe(Fields<HUDMeleeTimingIndicator>& f) {
    f.Base<Component>();
    FIELD(m_IndicatorRoot).Required();
    FIELD(m_BarRoot).Required();
    FIELD(m_IconRoot).Required();
    FIELD(m_CanvasGroup).Required();
    FIELD(m_LeftChevrons).Required();
    FIELD(m_RightChevrons).Required();
    FIELD(m_Banner).Required();
    FIELD(m_BannerText).Required();
    FIELD(m_HitRegion).Required();
    FIELD(m_CritRegion).Required();
    FIELD(m_HitParticles).Required();
    FIELD(m_CritParticles).Required();
    FIELD(m_AllChevrons).Required();
    FIELD(m_RecolourableBarImages).Required();
    FIELD(m_EnemyFirstStrike).Required();
    FIELD(m_EnemyFirstStrikeGroup).Required();
    FIELD(m_EnemyFirstStrikeText).Required();
    FIELD(m_FailIcon).Required();
    FIELD(m_SuccessIcon).Required();
    FIELD(m_DefaultColor);
    FIELD(m_CritColor);
    FIELD(m_MissColor);
    FIELD(m_HalfWidth);
}

void HUDMeleeTimingIndicator::Reset() {
    m_fAlpha = m_fHoldTimer = 0;
    m_bActive = m_bEnemyFirstStrike = false;
    m_detailedMeleeBarMissInfoEnabled = true;
    m_IndicatorRoot->SetActive(false);
    m_EnemyFirstStrike->SetActive(false);
}

void HUDMeleeTimingIndicator::Init(bool enemyFirstStrike, float hitWindow, float critWindow) {
    m_fAlpha = m_fHoldTimer = 0;  // the last exchange may have ended before its bar had faded
    m_bEnemyFirstStrike = enemyFirstStrike;
    m_BarRoot->SetActive(!enemyFirstStrike);
    m_EnemyFirstStrike->SetActive(enemyFirstStrike);
    // The bar is hidden for this exchange, so its windows, colours and icons are left alone.
    // Without an opponent the text gets an empty name.
    if (enemyFirstStrike) {
        const Player* walker = Game::GetWalker();
        const AttackableObject* opponent = walker ? walker->GetMeleeOpponent() : nullptr;
        const std::string name = opponent ? HUDEnemyHealthBar::NameOf(*opponent) : "";
        return m_EnemyFirstStrikeText->SetText(GameText::Format("STR_MELEE_ENEMYFIRSTSTRIKE", name));
    }
    // A window reaches to both sides of the middle: 0.1 with a half width of 300 gives a region 60
    // units wide.
    m_HitRegion->SetSize(Axis::Horizontal, 2 * hitWindow * m_HalfWidth);
    m_CritRegion->SetSize(Axis::Horizontal, 2 * critWindow * m_HalfWidth);
    SetBarColour(m_DefaultColor);
    SetChevronColor(Color::White());
    m_Banner->SetActive(false);
    m_SuccessIcon->Object().SetActive(false);
    // The fail icon also serves during the wait, in white. ShowMiss tints it, and a hit swaps it
    // for the success icon.
    m_FailIcon->Object().SetActive(true);
    m_FailIcon->SetColor(Color::White());
}

void HUDMeleeTimingIndicator::SetState(float timeOffset) {
    m_eState = EState::Active;
    m_bActive = true;
    m_fNormalizedTime = timeOffset;
}

void HUDMeleeTimingIndicator::SetOutcome(EMeleeOutcomeType outcome) {
    const bool critical = outcome == EMeleeOutcomeType::Critical;
    // After an enemy's first strike the outcome counts as a failure whatever was passed in, and
    // only the hold and the fade are left to run.
    const bool hit = !m_bEnemyFirstStrike && (critical || outcome == EMeleeOutcomeType::Hit);
    m_fHoldTimer = k_fHoldTimerDuration;
    m_eState = hit ? EState::Success : EState::Failure;
    if (m_bEnemyFirstStrike) return;
    m_SuccessIcon->Object().SetActive(hit);
    m_FailIcon->Object().SetActive(!hit);
    m_Banner->SetActive(true);
    if (hit)
        ShowHit(critical);
    else
        ShowMiss(outcome);
}

void HUDMeleeTimingIndicator::ShowHit(bool critical) {
    if (critical) SetBarColour(m_CritColor);
    for (ParticleEmitter* sparks : critical ? m_CritParticles : m_HitParticles) sparks->Play();
    m_BannerText->SetText(GameText::Get(critical ? "STR_MELEE_CRITICAL" : "STR_MELEE_HIT"));
}

void HUDMeleeTimingIndicator::ShowMiss(EMeleeOutcomeType outcome) {
    const bool detailed = m_detailedMeleeBarMissInfoEnabled;
    m_FailIcon->SetColor(m_MissColor);
    SetBarColour(m_MissColor);
    m_BannerText->SetText(GameText::Get(detailed ? hud_melee_timing::DetailedMissText(outcome) : "STR_MELEE_MISS"));
    if (detailed && outcome == EMeleeOutcomeType::ExtremelyEarly) m_fAlpha = 1;  // the bar had barely begun to show
}

void HUDMeleeTimingIndicator::SetBarColour(Color color) {
    for (Image* image : m_RecolourableBarImages) image->SetColor(color);
}

void HUDMeleeTimingIndicator::SetChevronColor(Color color) {
    for (Image* chevron : m_AllChevrons) chevron->SetColor(color);
}

void HUDMeleeTimingIndicator::OnLateFrame(float dt) {
    using namespace hud_melee_timing;
    // A tap comes before the frame's steps or after them; either way its outcome holds over the last position.
    const bool waiting = std::exchange(m_bActive, false) && m_eState == EState::Active;
    if (waiting) {
        // The alpha rises over the first quarter of the way: a time of 1 gives 0, 0.9 gives 0.4,
        // and 0.75 or less gives 1.
        m_fAlpha = Math::Clamp01((1 - m_fNormalizedTime) / kFadeInShare);
    } else {
        // If the wait stops without an outcome, the timer is still 0 from Init and the fade begins
        // at once. From full alpha it takes half a second.
        m_fHoldTimer = std::max(m_fHoldTimer - dt, 0.f);
        if (m_fHoldTimer <= 0) m_fAlpha = std::max(m_fAlpha - kFadeOutRate * dt, 0.f);
    }
    if (m_bEnemyFirstStrike) return m_EnemyFirstStrikeGroup->SetAlpha(m_fAlpha);

    // The timer counts down, so the time since the tap is the duration less what is left: 1.35
    // left gives 0.15 / 0.3, or 0.5. During the wait 1 is passed, which keeps all at rest.
    Jolt(waiting ? 1 : Math::Clamp01((k_fHoldTimerDuration - m_fHoldTimer) / kJoltTime));
    // A time of 1 puts the chevrons at the two ends of the bar and 0 puts both in the middle.
    SetX(*m_LeftChevrons, -m_fNormalizedTime * m_HalfWidth);
    SetX(*m_RightChevrons, m_fNormalizedTime * m_HalfWidth);
    m_IndicatorRoot->SetActive(m_fAlpha > 0);
    m_CanvasGroup->SetAlpha(m_fAlpha);
}

void HUDMeleeTimingIndicator::Jolt(float t) {
    // At t = 0 the offset is 30 by 10 units. The factor (1 - t) below brings it to nothing at 1,
    // so the bar ends exactly at its origin.
    const Vec2 shake(30 * (std::sin(10 * t) + std::cos(17 * t)), 10 * (std::sin(7 * t) + std::cos(23 * t)));
    // The sine is 0 at both ends, so the icon swells to 1.5 halfway through and returns to its own
    // size.
    m_IconRoot->SetLocalScale(Vec3(1 + 0.5f * std::sin(Math::kPi * t)));
    m_BarRoot->SetLocalPosition(m_eState == EState::Failure ? Vec3(shake * (1 - t), 0) : Vec3());
}
