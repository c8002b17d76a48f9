#include "game/ui/screens/UINavButtonBadges.h"

#include <cmath>

#include "engine/canvas/Image.h"
#include "engine/canvas/Sprite.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/RealTime.h"
#include "game/mission/score/ScoreData.h"
#include "game/ui/screens/UINavButton.h"

namespace {

// Degrees per second.
constexpr float kFrontSpikesTurn = 40;
constexpr float kBackSpikesTurn = -20;

void PulseGlow(Image* glow, double seconds) {
    constexpr float kRate = 6;  // radians per second
    constexpr float kSwing = 0.05f;
    if (glow) glow->Object().SetLocalScale(Vec3(1 + kSwing * std::sin(kRate * seconds) - kSwing));
}

// Whole turns are left out, or a float would turn in jerks after some days.
void TurnTo(SceneObject* spikes, double degrees) {
    if (spikes) spikes->SetLocalEuler({0, 0, static_cast<float>(std::fmod(degrees, 360))});
}

}  // namespace

void UINavButtonNotifier::Describe(Fields<UINavButtonNotifier>& f) {
    f.Base<Component>();
    FIELD(m_button);
    FIELD(m_root);
    FIELD(m_label);
    FIELD(m_glow);
    FIELD(m_glowNormal);
    FIELD(m_glowAlt);
    FIELD(m_spikes1);
    FIELD(m_spikes2);
}

void UINavButtonNotifier::SetState(bool enabled, int count, bool altColor) {
    m_wanted = enabled;
    if (std::exchange(m_count, count) != count && m_label) m_label->SetText(std::to_string(count));
    if (std::exchange(m_altColor, altColor) != altColor && m_glow)
        m_glow->SetSprite(altColor ? m_glowAlt : m_glowNormal);
}

UINavButton* UINavButtonNotifier::GetNavButton() const {
    return m_button ? m_button->Object().Get<UINavButton>() : nullptr;
}

void UINavButtonNotifier::OnLateFrame(float) {
    m_spikeSpin += RealTime::deltaTime();
    if (!m_root || !m_button) return;
    const bool allowed = m_wanted && m_button->InteractableFlag();
    if (!m_root->IsActive()) return m_root->SetActive(allowed && m_count > 0);

    Object().SetLocalScale(m_button->Object().LocalScale());
    m_root->SetActive(allowed);
    TurnTo(m_spikes1, m_spikeSpin * kFrontSpikesTurn);
    TurnTo(m_spikes2, m_spikeSpin * kBackSpikesTurn);
    PulseGlow(m_glow, m_spikeSpin);
}

void UINavButtonTimer::Describe(Fields<UINavButtonTimer>& f) {
    f.Base<Component>();
    FIELD(m_button);
    FIELD(m_root);
    FIELD(m_label);
    FIELD(m_glow);
    FIELD(m_glow2);
}

void UINavButtonTimer::SetState(bool enabled, TimeSpan time, bool glowType1Active, bool glowType2Active) {
    m_wanted = enabled && time != TimeSpan::Zero();
    if (std::exchange(m_time, time) != time && m_label) m_label->SetText(ScoreData::FormatTimeSpan(time, true));

    if (glowType1Active && glowType2Active) return;
    if (m_glow) m_glow->Object().SetActive(glowType1Active);
    if (m_glow2) m_glow2->Object().SetActive(glowType2Active);
    m_glowing = (m_glow && glowType1Active) || (m_glow2 && glowType2Active);
}

void UINavButtonTimer::OnLateFrame(float) {
    m_spikeSpin += RealTime::deltaTime();
    if (!m_root) return;
    const bool allowed = m_wanted && (!m_button || m_button->InteractableFlag());
    if (!m_root->IsActive()) return m_root->SetActive(allowed && m_time > TimeSpan::Zero());

    if (m_button) Object().SetLocalScale(m_button->Object().LocalScale());
    m_root->SetActive(allowed);
    PulseGlow(m_glow, m_spikeSpin);
    PulseGlow(m_glow2, m_spikeSpin);
}
