#include "engine/canvas/Mask.h"

#include "engine/canvas/CanvasBatcher.h"
#include "engine/data/Fields.h"

void Mask::Describe(Fields<Mask>& f) {
    f.Base<Component>();
    f.Base<IRectListener>();
    f.Field("padding", &Mask::m_padding);
    f.Field("chamfer", &Mask::m_chamfer);
    f.Field("showGraphic", &Mask::m_showGraphic);
}

std::vector<Vec2> Mask::Outline() const {
    const Rect rect = UIRect::Of(Object()).LocalRect();
    const Vec2 min = rect.Min() + Vec2(m_padding.left, m_padding.bottom);
    const Vec2 max = rect.Max() - Vec2(m_padding.right, m_padding.top);
    if (max.x <= min.x || max.y <= min.y) return {};

    std::vector<Vec2> outline;
    const Vec2 corners[] = {{min.x, max.y}, max, {max.x, min.y}, min};
    const Vec2 arriving[] = {{0, 1}, {1, 0}, {0, -1}, {-1, 0}};
    for (int i = 0; i < 4; ++i) {
        const float cut = Math::Clamp(m_chamfer[i], 0.f, std::min(max.x - min.x, max.y - min.y) / 2);
        outline.push_back(corners[i] - arriving[i] * cut);
        if (cut > 0) outline.push_back(corners[i] + arriving[(i + 1) % 4] * cut);
    }
    return outline;
}

void Mask::OnEnabled() {
    UIRect::Of(Object());
    Object().AddWatcher(*this);
    MarkChanged();
}

void Mask::OnDisabled() {
    Object().RemoveWatcher(*this);
    MarkChanged();
}

void Mask::MarkChanged() { CanvasBatcher::MarkTreeChanged(Object()); }
