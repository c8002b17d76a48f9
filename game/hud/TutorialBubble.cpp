#include "game/hud/TutorialBubble.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/UIRect.h"
#include "engine/data/Fields.h"

void TutorialBubble::Describe(Fields<TutorialBubble>& f) {
    f.Base<Component>();
    FIELD(m_gapAbove);
    FIELD(m_gapBelow);
    FIELD(m_headroom);
}

void TutorialBubble::OnLateFrame(float) {
    constexpr float kMargin = 24;  // canvas units
    const Canvas* root = Canvas::RootOf(Object());
    if (!root || !Object().Parent()) return;
    SceneObject& canvas = root->Object();
    const Vec2 half = UIRect::Of(Object()).Size() / 2.f;
    const Vec2 reach = UIRect::Of(canvas).Size() / 2.f - half - kMargin;  // from the canvas's middle
    const Vec2 place = canvas.PointToLocal(Object().Parent()->Position());
    const float above = place.y + m_gapAbove + half.y;
    const Vec2 wanted(place.x, above <= reach.y - m_headroom ? above : place.y - m_gapBelow - half.y);
    Object().SetLocalPosition(Vec3(glm::clamp(wanted, -reach, reach) - place, 0));
}
