#include "engine/canvas/Graphic.h"

#include <algorithm>
#include <utility>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasBatcher.h"
#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/render/Material.h"
#include "engine/scene/Routine.h"

void Graphic::Describe(Fields<Graphic>& f) {
    f.Base<Component>();
    f.Base<IRectListener>();
    f.Field("color", &Graphic::m_color);
    f.Field("material", &Graphic::m_material);
    f.Field("blocksPointer", &Graphic::m_blocksPointer);
    f.Field("hitMargin", &Graphic::m_hitMargin);
    OPERATION(SetAlpha);
}

Graphic::Graphic() : m_drawing(std::make_unique<Drawing>()) {}

Graphic::~Graphic() = default;

UIRect& Graphic::GetRect() const { return UIRect::Of(Object()); }

Canvas* Graphic::GetCanvas() const { return Object().GetAbove<Canvas>(); }

float Graphic::PixelsPerUnit() const {
    const Canvas* canvas = GetCanvas();
    return canvas ? canvas->PixelsPerUnit() : 1;
}

void Graphic::SetColor(Color color) {
    if (std::exchange(m_color, color) != color) MarkMeshDirty();
}

void Graphic::SetTint(Color tint) {
    ++m_fadeNumber;
    ApplyTint(m_fadeTarget = tint);
}

void Graphic::FadeTint(Color tint, float seconds) {
    if (seconds <= 0 || !IsRunning() || tint == m_tint) return SetTint(tint);
    ++m_fadeNumber;
    m_fadeTarget = tint;
    StartRoutine(Fade(m_tint, seconds));
}

Routine Graphic::Fade(Color from, float seconds) {
    const uint32_t number = m_fadeNumber;
    for (float elapsed = 0; elapsed < seconds;) {
        co_await Wait::NextFrame();
        if (number != m_fadeNumber) co_return;
        elapsed += Time::UnscaledDelta();
        ApplyTint(elapsed < seconds ? Math::Lerp(from, m_fadeTarget, elapsed / seconds) : m_fadeTarget);
    }
}

void Graphic::ApplyTint(Color tint) {
    if (std::exchange(m_tint, tint) != tint) MarkDrawingDirty();
}

void Graphic::SetMaterial(std::shared_ptr<Material> material) {
    m_material = std::move(material);
    MarkMaterialDirty();
}

bool Graphic::IsHitAt(Vec2 localPoint) const {
    const Rect rect = GetRect().LocalRect();
    return Rect::FromMinMax(rect.Min() - m_hitMargin, rect.Max() + m_hitMargin).Contains(localPoint);
}

void Graphic::MarkMeshDirty() {
    m_meshDirty = true;
    MarkDrawingDirty();
}

void Graphic::MarkMaterialDirty() { MarkDrawingDirty(); }

void Graphic::MarkDrawingDirty() {
    m_drawing->stale = true;
    if (m_drawing->canvas) CanvasBatcher::MarkGraphicChanged(*m_drawing->canvas);
}

void Graphic::OnMoved() {
    m_drawing->moved = true;
    if (m_drawing->canvas) CanvasBatcher::MarkGraphicChanged(*m_drawing->canvas);
}

const UIMesh& Graphic::Triangles() {
    UIMesh& mesh = m_drawing->own;
    // While it does not run it hears of no change to its rectangle.
    if (!std::exchange(m_meshDirty, false) && IsRunning()) return mesh;

    mesh.Clear();
    BuildMesh(mesh);
    for (const Component* component : Object().Components())
        if (IMeshEffect* effect = component->IsEnabled() ? component->As<IMeshEffect>() : nullptr)
            effect->ModifyMesh(mesh);
    assert(std::ranges::all_of(mesh.indices, [&](uint32_t index) { return index < mesh.vertices.size(); }));
    return mesh;
}

void Graphic::BuildMesh(UIMesh& mesh) { mesh.AddRect(GetRect().LocalRect(), {0, 0, 1, 1}, Color32::From(m_color)); }

void Graphic::OnEnabled() {
    GetRect();
    Object().AddWatcher(*this);
    MarkMeshDirty();
    MarkPlaceInTreeChanged();
}

void Graphic::OnDisabled() {
    Object().RemoveWatcher(*this);
    SetTint(m_fadeTarget);
    m_drawing->pieces.clear();  // or what is hidden would keep its pictures in memory
    m_drawing->stale = true;
    MarkPlaceInTreeChanged();
}

void Graphic::OnReparented() { MarkPlaceInTreeChanged(); }

void Graphic::MarkPlaceInTreeChanged() {
    m_drawing->moved = true;
    if (m_drawing->canvas) CanvasBatcher::MarkTreeChanged(m_drawing->canvas->Object());
    m_drawing->canvas = nullptr;
    CanvasBatcher::MarkTreeChanged(Object());
    Layout::MarkDirty(Object());
}

void Graphic::OnFieldsWritten() {
    MarkMeshDirty();
    Layout::MarkDirty(Object());
}

void Graphic::OnRectChanged() { MarkMeshDirty(); }

void HitArea::Describe(Fields<HitArea>& f) { f.Base<Graphic>(); }
