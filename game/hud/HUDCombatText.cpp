/*
 * Shows a damage number at a world point, moves it as its style demands and hands it back to the
 * pool when its time is up. Init starts or extends a life, OnLateFrame advances it and Show places
 * it on the canvas. The label's font size is state too: a stream reads it back to grow, so the
 * return to the pool resets it along with the life. Init has to come after the object is enabled,
 * because enabling sets the timer to 0.
 */
#include "game/hud/HUDCombatText.h"

#include "engine/core/SharedRandom.h"
#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/RealTime.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/hud/HUD.h"

namespace hud_combat_text {
namespace {

constexpr float kRestingFontSize = 38;  // canvas units
constexpr float kLargestStreamSize = 200;
constexpr float kStreamGrowth = 50;  // canvas units for each second of hits
constexpr float kCritFactor = 1.5f;  // on size and duration
constexpr Color kCritColor{1, 0.92f, 0.016f};
constexpr float kFadeRate = 4;    // alpha per second
constexpr float kBounceRate = 3;  // share of the bounce, per second
constexpr float kBounceScale = 0.75f;

struct Look {
    float duration;  // seconds
    float fontSize;
    Vec2 velocity, acceleration;
    bool behindOthers;
};

Look LookOf(HUDCombatText::Style style, float fontSizeSoFar) {
    switch (style) {
    case HUDCombatText::Style::Default: break;
    case HUDCombatText::Style::RapidFire:
        return {0.5f, 38, {SharedRandom::Range(-300.f, 300.f), SharedRandom::Range(150.f, 320.f)}, {0, -300}, false};
    case HUDCombatText::Style::ContinuousStream: {
        // Hit every frame, a stream grows from 38 to 200 in about 3.2 seconds; the last step can
        // end slightly above the limit.
        const float growth = fontSizeSoFar < kLargestStreamSize ? kStreamGrowth * Time::Delta() : 0;
        return {0.5f, fontSizeSoFar + growth, {}, {}, false};
    }
    case HUDCombatText::Style::Melee:
    case HUDCombatText::Style::CriticalStrike: return {1.5f, 100, {0, 275}, {0, -100}, true};
    }
    return {1, 50, {0, 250}, {0, -200}, true};
}

}  // namespace
}  // namespace hud_combat_text

void HUDCombatText::Describe(Fields<HUDCombatText>& f) {
    f.Base<ZRPoolable>();
    FIELD(Label).Required();
}

void HUDCombatText::Init(Vec3 worldPos, int damage, Style style, bool crit) {
    using namespace hud_combat_text;
    const Look look = LookOf(style, Label->FontSize());
    // The new life is built before it replaces the old one, so the old damage can still be added:
    // 7 and then 5 shows 12. The offset starts again from zero at the new point.
    m_life = {
        .style = style,
        .worldPos = worldPos,
        .offset = {},
        .velocity = look.velocity,
        .acceleration = look.acceleration,
        .damage = m_life.damage + damage,
        .critBounce = crit ? 1.f : 0.f,
        .timer = look.duration * (crit ? kCritFactor : 1),
    };
    Label->SetText(std::to_string(m_life.damage));
    // A stream is left out because its size is read back at the next hit, and the factor would
    // pile up: 38, 57, 85.5.
    Label->SetFontSize(look.fontSize * (crit && style != Style::ContinuousStream ? kCritFactor : 1));
    Label->SetColor(crit ? kCritColor : Color::White());
    if (crit || look.behindOthers) Object().SetSiblingIndex(0);
    Show();
}

void HUDCombatText::OnReturnToPool() {
    m_life = {};
    Label->SetFontSize(hud_combat_text::kRestingFontSize);
}

void HUDCombatText::OnLateFrame(float dt) {
    const float step = Time::Scale() > 0 ? RealTime::deltaTime() : 0;
    m_life.offset += m_life.velocity * step;
    m_life.velocity += m_life.acceleration * step;
    m_life.timer -= step;
    m_life.critBounce = std::max(m_life.critBounce - hud_combat_text::kBounceRate * dt, 0.f);
    // Exactly 0 is not yet over: a number enabled while the game stands still waits at alpha 0
    // until time runs again.
    if (m_life.timer < 0) return ZRPoolManager::ReturnToPool(Object());
    Show();
}

void HUDCombatText::Show() {
    using namespace hud_combat_text;
    Object().SetLocalPosition(Vec3(HUD::WorldToCanvas(m_life.worldPos) + m_life.offset, 0));
    // The bounce peaks halfway, at 1.75 times the size, and ends at 1.
    Object().SetLocalScale(Vec3(1 + kBounceScale * std::sin(Math::kPi * m_life.critBounce)));
    // Alpha stays full until the last quarter of a second.
    Label->SetRendererAlpha(Math::Clamp01(m_life.timer * kFadeRate));
}
