/*
 * Colours a small knight by the state of its integrity and makes a glow throb faster as the state
 * worsens. OnFrame reads the integrity, derives a state from it and uses that as an index for both
 * the colour and the glow rate. In the mission display the state comes from the player record's
 * own tests, elsewhere from the bare number.
 */
#include "game/screens/knight/status/UIKnightIntegrityMeter.h"

#include <cmath>

#include "engine/canvas/Image.h"
#include "engine/data/Fields.h"
#include "game/foundation/runtime/RealTime.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/screens/knight/status/UIDialog_RepairKnight.h"

void UIKnightIntegrityMeter::Describe(Fields<UIKnightIntegrityMeter>& f) {
    f.Base<Component>();
    FIELD(m_outerImage).Required();
    FIELD(m_innerImage).Required();
    FIELD(m_glowImage).Required();
    FIELD(m_KnightHead);
    FIELD(m_integrityColors);
    FIELD(m_isInGameplayHud);
    OPERATION(RepairKnight);
}

// Tests from worst to best, so that the first that applies decides.
UIKnightIntegrityMeter::State UIKnightIntegrityMeter::StateInMission() {
    const GameDataPlayer& player = GameData::GetInstance().GetPlayerData();
    if (!player.IsStructuralIntegrityAboveMinimumAllowed()) return Critical;
    if (player.IsStructuralIntegrityNearMinimumAllowed()) return NearCritical;
    return player.IsStructuralIntegrityBelowPenaltyThreshold() ? Reduced : FullStrength;
}

// The near-critical band is the lower half of the stretch between the two levels. With MH 0.2 and
// TFP 0.6 the middle is 0.4: 0.1 is critical, 0.3 near critical, 0.5 reduced, and 0.6 full
// strength.
UIKnightIntegrityMeter::State UIKnightIntegrityMeter::StateOf(float integrity) {
    const CoreValues::SI& levels = CoreValues::Get().StrInt;
    if (integrity < levels.MH) return Critical;
    if (integrity < (levels.TFP + levels.MH) * 0.5f) return NearCritical;
    return integrity < levels.TFP ? Reduced : FullStrength;
}

void UIKnightIntegrityMeter::RepairKnight() { UIDialog_RepairKnight::Request(); }

void UIKnightIntegrityMeter::OnFrame(float) {
    m_integrity = GameData::GetInstance().GetPlayerData().GetStructuralIntegrity();
    m_iState = m_isInGameplayHud ? StateInMission() : StateOf(m_integrity);
    // Acts only when the visibility has to change, so the images aren't switched each frame.
    if (m_isInGameplayHud && m_isVisible != (m_iState > 0)) ShowInHud(m_iState > 0);
    // A state without a colour leaves the images as they are instead of reading past the end of
    // the list.
    if (m_iState >= std::ssize(m_integrityColors)) return;

    const Color color = m_integrityColors[m_iState];
    m_innerImage->SetColor(color);
    m_glowImage->SetEnabled(m_iState > 0);
    // Indexed by State, so the order must follow the enum.
    constexpr float kRates[] = {0, c_glowRateYellow, c_glowRateOrange, c_glowRateRed};
    // Moves the sine from -1..1 to 0..1 for use as alpha. At 12 radians per second a cycle takes
    // about half a second, at 3 about two.
    const float glow = 0.5f + 0.5f * std::sin(kRates[m_iState] * RealTime::time());
    m_glowImage->SetColor(color.WithAlpha(glow));
}

void UIKnightIntegrityMeter::ShowInHud(bool visible) {
    m_isVisible = visible;
    for (Image* image : {m_outerImage.Get(), m_innerImage.Get(), m_glowImage.Get()}) image->SetEnabled(visible);
    if (m_KnightHead) m_KnightHead->SetEnabled(!visible);
}
