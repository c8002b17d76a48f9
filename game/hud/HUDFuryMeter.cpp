/*
 * Holds one knight's fury and shows it as a fill. Gains and damage change the value whenever they
 * are reported, while OnFrame applies the loss over time, then the tie to the other meter, and
 * only then draws. What belongs to one match sits in a single struct, so Reset can drop it whole
 * and leave the tuning alone.
 */
#include "game/hud/HUDFuryMeter.h"

#include "engine/canvas/Image.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/gamedata/hub/CoreValues.h"

void HUDFuryMeter::Describe(Fields<HUDFuryMeter>& f) {
    f.Base<Component>();
    FIELD(m_furyFillBar).Required();
    FIELD(m_knightNameField).Required();
}

void HUDFuryMeter::OnCreated() {
    const auto& tuning = CoreValues::Get().MultiplayerValues;
    m_timeBeforeStartFuryLoss = tuning.TimeBeforeFuryMeterLoss;
    m_furyLossRatePerSec = tuning.FuryLossPerSeconds;
    m_dammageFuryDecreaseMultiplier = tuning.DammageFuryDecreaseMultiplier;
    m_furyDamageMultiplier = tuning.FuryDamageMultiplier;
}

void HUDFuryMeter::IncreaseFury(float amount) {
    m_match.fury = std::min(m_match.fury + m_match.gainMultiplier * amount, 1.f);
    // Each gain starts the wait anew, even when the fury was already at its limit.
    m_match.timerUntilStartFuryLoss = m_timeBeforeStartFuryLoss;
}

void HUDFuryMeter::ApplyDamageTakeFury(float damage) {
    m_match.fury = std::max(m_match.fury - m_dammageFuryDecreaseMultiplier * damage, 0.f);
}

void HUDFuryMeter::SetKnightName(std::string_view name) { m_knightNameField->SetPlainText(name); }

void HUDFuryMeter::SetConstraints(ConstraintMode mode, HUDFuryMeter* other, float fraction, float delta) {
    // Without another meter the call is ignored, and an earlier constraint stays in force.
    if (!other) return;
    m_match.constraintMode = mode;
    m_match.linkedFuryMeter = other;
    m_match.constraintFraction = fraction;
    m_match.constraintDelta = delta;
}

void HUDFuryMeter::OnFrame(float dt) {
    m_match.timerUntilStartFuryLoss = std::max(m_match.timerUntilStartFuryLoss - dt, 0.f);
    // Loss begins once the wait has run out. At a rate of 0.1 a full meter is then empty after 10
    // seconds.
    if (m_match.timerUntilStartFuryLoss == 0) m_match.fury = std::max(m_match.fury - m_furyLossRatePerSec * dt, 0.f);
    // Comes after the loss, so that the bound holds for the value that is shown.
    ApplyConstraint();
    m_furyFillBar->SetFillAmount(m_match.fury);
}

void HUDFuryMeter::ApplyConstraint() {
    if (!m_match.linkedFuryMeter) return;
    // With the other meter at 0.8, a fraction of 0.5 and a delta of 0.1, KeepLessThan caps this
    // one at 0.3 and KeepMoreThan lifts it to at least 0.5.
    const float other = m_match.linkedFuryMeter->GetFuryPercentage() * m_match.constraintFraction;
    float& fury = m_match.fury;
    switch (m_match.constraintMode) {
    case ConstraintMode::Unconstrained: break;
    case ConstraintMode::KeepLessThan: fury = std::min(fury, other - m_match.constraintDelta); break;  // even below 0
    case ConstraintMode::KeepMoreThan: fury = std::min(std::max(fury, other + m_match.constraintDelta), 1.f); break;
    }
}
