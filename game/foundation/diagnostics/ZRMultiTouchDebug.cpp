#include "game/foundation/diagnostics/ZRMultiTouchDebug.h"

#include <glm/ext/matrix_transform.hpp>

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

void ZRMultiTouchDebug::OnDrawOverlay() {
    ZRTouchUtil::Update();
    for (int i = 0; i < ZRTouchUtil::GetNumTouches(); ++i) {
        const ZRTouchUtil::Touch touch = ZRTouchUtil::GetTouch(i);
        const float thickness = touch.bPressed || touch.bReleased ? c_BoxSize : c_CrossWidth;
        DrawRect(Vec2(touch.vScreenPos), c_BoxSize, thickness, ColorOfFinger(touch.iFingerID));
        DrawRect(Vec2(touch.vScreenPos), thickness, c_BoxSize, ColorOfFinger(touch.iFingerID));
    }
}

void ZRMultiTouchDebug::DrawRect(Vec2 center, float width, float height, Color color) const {
    if (!m_Material) return Graphics::DrawOverlay({center.x - width / 2, center.y - height / 2, width, height}, color);
    Graphics::DrawOverlay({.mesh = Assets::Load<Mesh>("Quad").get(),
                           .material = m_Material.get(),
                           .matrix = glm::scale(glm::translate(Mat4(), Vec3(center, 0)), Vec3(width, height, 1)),
                           .tint = color});
}
