/*
 * Edits a working copy of the pressure curve through pairs of buttons. The first frame copies the
 * processor's curve into it; after that each click changes one value within its range, and Apply
 * rewrites the labels, replots the graph and hands the whole curve back to the processor. The live
 * point is moved separately, each frame, from the force the processor last read.
 */
#include "game/presentation/input/ForceTouchDevSetup.h"

#include <fmt/format.h>

#include "engine/canvas/UIRect.h"
#include "engine/core/PerRun.h"
#include "engine/data/Fields.h"
#include "engine/effects/RibbonRenderer.h"
#include "engine/text/TextLabel.h"
#include "engine/widgets/Button.h"
#include "game/presentation/input/ForceTouchProcessor.h"

namespace {

constexpr float kMaxRawForce = ForceTouchProcessor::MAX_RAW_FORCE;
constexpr float kForceStep = 0.1f;
constexpr float kLeastMaxForce = 0.5f;
constexpr float kWidestDeadzone = 4;
constexpr float kBendStep = 0.02f;
constexpr float kLeastBendGap = 0.05f;
constexpr float kGraphTail = 0.1f;  // canvas units; keeps the last two points apart at the greatest force

// It outlives the panel.
ForceTouchCurve& DevCurve() {
    struct Tuning {
        ForceTouchCurve m_devCurve;
    };
    return PerRun<Tuning>().m_devCurve;
}

void ChangeMaxForce(float direction) {
    float& force = DevCurve().MaxForce;
    force = Math::Clamp(force + direction * kForceStep, kLeastMaxForce, kMaxRawForce);
    // Rounding to tenths stops small float errors from piling up over many clicks. The greatest
    // force is left out because 6.66 would round to 6.7, beyond the clamp; one step down from it
    // gives 6.56, which becomes 6.6.
    if (force != kMaxRawForce) force = Math::Round(force / kForceStep) * kForceStep;
}

void ChangeDeadzone(float direction) {
    float& force = DevCurve().DeadzoneForce;
    force = Math::Clamp(force + direction * kForceStep, 0.f, kWidestDeadzone);
}

void ChangeLowPoint(float direction) {
    float& bend = DevCurve().LowCurveXFraction;
    // The gap keeps the bends from meeting or crossing, which would leave the middle piece without
    // width. With the high bend at 0.66, this one stops at 0.61.
    bend = Math::Clamp(bend + direction * kBendStep, 0.f, DevCurve().HighCurveXFraction - kLeastBendGap);
}

void ChangeHighPoint(float direction) {
    float& bend = DevCurve().HighCurveXFraction;
    bend = Math::Clamp(bend + direction * kBendStep, DevCurve().LowCurveXFraction + kLeastBendGap, 1.f);
}

std::vector<Vec3> PlotCurve(const ForceTouchCurve& curve, Vec2 size) {
    const auto at = [&](float along, float effect) {
        // The x axis is raw force as a share of the greatest, not the distance along the curve. By
        // default the dead zone ends at 0.03 of the width and full effect comes at 0.72.
        return Vec3(Vec2(Math::Lerp(curve.DeadzoneForce, curve.MaxForce, along) / kMaxRawForce, effect) * size, 0);
    };
    // The line runs flat from the corner through the dead zone, climbs in three pieces, then runs
    // flat at full effect to the right edge.
    return {Vec3(),
            at(0, 0),
            at(curve.LowCurveXFraction, curve.LowCurveYFraction),
            at(curve.HighCurveXFraction, curve.HighCurveYFraction),
            at(1, 1),
            Vec3(size.x + kGraphTail, size.y, 0)};
}

}  // namespace

void ForceTouchDevSetup::Row::Describe(Fields<Row>& f) {
    FIELD(less);
    FIELD(more);
    FIELD(label);
}

void ForceTouchDevSetup::Describe(Fields<ForceTouchDevSetup>& f) {
    f.Base<Component>();
    FIELD(m_deadzone);
    FIELD(m_maxForce);
    FIELD(m_lowPoint);
    FIELD(m_highPoint);
    FIELD(m_graphCanvas);
    FIELD(m_graphLine);
    FIELD(m_livePoint);
}

void ForceTouchDevSetup::OnCreated() {
    Wire(m_deadzone, ChangeDeadzone);
    Wire(m_maxForce, ChangeMaxForce);
    Wire(m_lowPoint, ChangeLowPoint);
    Wire(m_highPoint, ChangeHighPoint);
    // Measured once, so the plot keeps this scale; without a canvas the default size stands.
    if (m_graphCanvas) m_graphSize = m_graphCanvas->Size();
}

void ForceTouchDevSetup::Wire(const Row& row, void (*change)(float direction)) {
    if (row.less) row.less->onClick.Listen(*this, [this, change] { change(-1), Apply(); });
    if (row.more) row.more->onClick.Listen(*this, [this, change] { change(1), Apply(); });
}

void ForceTouchDevSetup::OnFirstFrame() {
    // This has to come before Apply, which would otherwise overwrite the processor's curve with
    // the one left in DevCurve.
    DevCurve() = ForceTouchProcessor::ForceCurve();
    Apply();
}

void ForceTouchDevSetup::OnFrame(float) {
    // Both axes match PlotCurve, so the point rides on the line: a raw force of 3.33 puts it at
    // half the width. The height is the curve's answer, not the zoom, which lags behind it.
    const Vec2 now(ForceTouchProcessor::DEBUG_GetRawForce() / kMaxRawForce,
                   ForceTouchProcessor::DEBUG_GetEvaluatedEffect());
    if (m_livePoint) m_livePoint->SetLocalPosition(Vec3(now * m_graphSize, 0));
}

void ForceTouchDevSetup::Apply() {
    const auto show = [](const Row& row, std::string_view name, float value) {
        if (row.label) row.label->SetText(fmt::format("{}: \n {:.2f}", name, value));
    };
    const ForceTouchCurve& curve = DevCurve();
    show(m_deadzone, "Deadzone Force", curve.DeadzoneForce);
    show(m_maxForce, "Cannon Force", curve.MaxForce);
    show(m_lowPoint, "Low Curve Point", curve.LowCurveXFraction);
    show(m_highPoint, "High Curve Point", curve.HighCurveXFraction);
    if (m_graphLine) m_graphLine->points = PlotCurve(curve, m_graphSize);
    // MaxForce is also the force that fires the cannon, so this changes firing as well as zoom.
    ForceTouchProcessor::SetForceCurve(curve);
}
