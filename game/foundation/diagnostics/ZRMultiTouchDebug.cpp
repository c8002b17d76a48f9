#include "game/foundation/diagnostics/ZRMultiTouchDebug.h"

#include <limits>

#include "engine/data/Fields.h"
#include "engine/render/Graphics.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "game/ui/input/ZRTouchUtil.h"

namespace {

Color ColorOfFinger(int fingerId) {
    constexpr Color kFirstThree[] = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}};
    constexpr Color kOthers{0.5f, 0.5f, 0.5f};
    return fingerId >= 0 && fingerId < std::ssize(kFirstThree) ? kFirstThree[fingerId] : kOthers;
}

}  // namespace

void ZRMultiTouchDebug::Describe(Fields<ZRMultiTouchDebug>& f) {
    f.Base<Component>();
    FIELD(m_Material);
}

void ZRMultiTouchDebug::OnEnabled() {
    m_drawing = Graphics::Instance().overlayDrawing.Listen([this](DrawList& list) { DrawTouches(list); });
}

void ZRMultiTouchDebug::DrawTouches(DrawList& list) const {
    ZRTouchUtil::Update();
    for (int i = 0; i < ZRTouchUtil::GetNumTouches(); ++i) {
        const ZRTouchUtil::Touch touch = ZRTouchUtil::GetTouch(i);
        const float thickness = touch.bPressed || touch.bReleased ? c_BoxSize : c_CrossWidth;
        DrawRect(list, Vec2(touch.vScreenPos), {c_BoxSize, thickness}, ColorOfFinger(touch.iFingerID));
        DrawRect(list, Vec2(touch.vScreenPos), {thickness, c_BoxSize}, ColorOfFinger(touch.iFingerID));
    }
}

void ZRMultiTouchDebug::DrawRect(DrawList& list, Vec2 center, Vec2 size, Color color) const {
    list.Add({.mesh = Assets::Load<Mesh>("Quad").get(),
              .material = m_Material ? m_Material.get() : Material::Find("Transparent").get(),
              .matrix = Math::Compose(Vec3(center, 0), Quat(), Vec3(size, 1)),
              .tint = color,
              .sortingLayer = std::numeric_limits<int>::max()});  // over all canvases
}
