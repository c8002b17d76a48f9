#pragma once

#include <string_view>

#include "engine/core/EnumNames.h"
#include "engine/scene/Component.h"

class Image;
class TextLabel;

// One knight's fury in a match, from 0 to 1. Kills raise it, time and damage taken lower it, and it multiplies the
// damage that its knight deals. Its tuning is CoreValues::MultiplayerValues.
class HUDFuryMeter final : public Component {
public:
    enum class ConstraintMode { Unconstrained, KeepLessThan, KeepMoreThan };
    friend ENUM_NAMES(ConstraintMode, Unconstrained, KeepLessThan, KeepMoreThan);

    static void Describe(Fields<HUDFuryMeter>& f);

    void IncreaseFury(float amount);
    void ApplyDamageTakeFury(float damage);
    float GetFuryDamageMultiplier() const { return 1 + (m_furyDamageMultiplier - 1) * m_match.fury; }
    float GetFuryPercentage() const { return m_match.fury; }

    void SetKnightName(std::string_view name);  // as its owner typed it
    void SetFuryMeterGainMultiplier(float multiplier) { m_match.gainMultiplier = multiplier; }
    // Holds it `delta` below or above `fraction` of the other's fury, until the match ends.
    void SetConstraints(ConstraintMode mode, HUDFuryMeter* other, float fraction, float delta);
    void Reset() { m_match = {}; }

    void OnCreated() override;
    void OnFrame(float dt) override;

private:
    struct Match {
        float fury = 0;
        float timerUntilStartFuryLoss = 0;  // seconds
        float gainMultiplier = 1;
        ConstraintMode constraintMode = ConstraintMode::Unconstrained;
        Ref<HUDFuryMeter> linkedFuryMeter;
        float constraintFraction = 1;
        float constraintDelta = 0;
    };

    void ApplyConstraint();

    Ref<Image> m_furyFillBar;
    Ref<TextLabel> m_knightNameField;

    float m_furyLossRatePerSec = 0.1f;
    float m_dammageFuryDecreaseMultiplier = 0.01f;  // fury lost for each point of damage
    float m_timeBeforeStartFuryLoss = 2;            // seconds after a gain
    float m_furyDamageMultiplier = 2;               // at full fury
    Match m_match;
};
