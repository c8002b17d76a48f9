/*
 * Draws the margins of the gameplay area as four lines and four filled blocks inside a container.
 * They are built once, when the component is first enabled, and placed by anchors that are
 * fractions of the container, so they follow its size. On each frame the container takes over the
 * camera's zoom, which moves lines and blocks together.
 */
#include "game/hud/HUDDevBorders.h"

#include <fmt/format.h>

#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/data/Fields.h"
#include "game/gamedata/hub/GameData.h"
#include "game/presentation/cameras/CameraManager.h"

void HUDDevBorders::Borders::Describe(Fields<Borders>& f) {
    FIELD(LeftPercent);
    FIELD(RightPercent);
    FIELD(TopPercent);
    FIELD(BottomPercent);
    FIELD(LineWidth);
    FIELD(LineAlpha);
    FIELD(FillAlpha);
    FIELD(RefreshVisuals);
}

void HUDDevBorders::Describe(Fields<HUDDevBorders>& f) {
    f.Base<Component>();
    FIELD(m_container).Required();
    FIELD(m_borders);
    FIELD(m_zoomWithCamera);
}

void HUDDevBorders::OnCreated() {
    if (!GameData::GetInstance().ShowGameplaySafezone) Object().SetActive(false);
}

void HUDDevBorders::OnEnabled() {
    // The component can be enabled many times, and the line group doubles as the sign that
    // everything is built.
    if (m_lineGroup) return;
    m_lineGroup = &BuildGroup("Lines", "Line_", m_lineRects);
    m_fillGroup = &BuildGroup("Fills", "Block_", m_fillRects);
    ApplyBorders();
}

CanvasGroup& HUDDevBorders::BuildGroup(std::string_view name, std::string_view prefix, Rects& rects) {
    // Must keep the order of Borders::Types, since ApplyBorders finds the rects by those values.
    constexpr std::array kSides{"Left", "Right", "Top", "Bottom"};
    const int layer = m_container->Object().Layer();
    SceneObject& group = UIRect::Create(name, m_container->Object()).Object();
    group.SetLayer(layer);
    for (size_t side = 0; side < kSides.size(); ++side) {
        rects[side] = &UIRect::Create(fmt::format("{}{}", prefix, kSides[side]), group);
        rects[side]->Object().SetLayer(layer);
        rects[side]->Object().Add<Image>();
    }
    return group.Add<CanvasGroup>([](CanvasGroup& added) { added.SetBlocksPointer(false); });
}

void HUDDevBorders::ApplyBorders() {
    m_lineGroup->SetAlpha(m_borders.LineAlpha);
    m_fillGroup->SetAlpha(m_borders.FillAlpha);

    // Anchors run from 0 to 1, upwards from the bottom. The default margins of 10, 5, 2 and 10
    // percent for left, right, top and bottom give l = 0.1, r = 0.95, t = 0.98 and b = 0.1.
    const float l = m_borders.LeftPercent / 100, r = 1 - m_borders.RightPercent / 100;
    const float b = m_borders.BottomPercent / 100, t = 1 - m_borders.TopPercent / 100;
    const auto place = [](UIRect* rect, Vec2 min, Vec2 max, Vec2 size = {}, Vec2 pivot = Vec2(0.5f)) {
        rect->SetPivot(pivot);
        rect->SetAnchors(min, max);
        rect->SetSizeDelta(size);
    };
    const Vec2 upright(m_borders.LineWidth, 0), level(0, m_borders.LineWidth);
    // A line's two anchors coincide across its width, so the size alone makes it thick. Each pivot
    // sits on the outer edge, which keeps the whole thickness inside the margins.
    place(m_lineRects[Borders::Left], {l, b}, {l, t}, upright, {0, 0.5f});
    place(m_lineRects[Borders::Right], {r, b}, {r, t}, upright, {1, 0.5f});
    place(m_lineRects[Borders::Top], {l, t}, {r, t}, level, {0.5f, 1});
    place(m_lineRects[Borders::Bottom], {l, b}, {r, b}, level, {0.5f, 0});
    // The side blocks take the full height and the other two only the span between them.
    // Overlapping corners would look darker, as the blocks are half transparent by default.
    place(m_fillRects[Borders::Left], {0, 0}, {l, 1});
    place(m_fillRects[Borders::Right], {r, 0}, {1, 1});
    place(m_fillRects[Borders::Top], {l, t}, {r, 1});
    place(m_fillRects[Borders::Bottom], {l, 0}, {r, b});
}

void HUDDevBorders::OnFrame(float) {
    if (m_borders.RefreshVisuals) ApplyBorders();
    const CameraManager* cameras = CameraManager::GetInstance();
    if (!m_zoomWithCamera || !cameras) return;
    // The pivot is the point that stays still under scaling, so the borders grow around the spot
    // the camera zooms on.
    m_container->SetPivot(cameras->GetCurrentZoomPosition());
    m_container->Object().SetLocalScale(Vec3(cameras->GetCurrentZoom()));
}
