#pragma once

#include <memory>

#include "engine/canvas/UIMesh.h"
#include "engine/canvas/UIRect.h"
#include "engine/scene/Transform.h"

class Canvas;

// The base of all that a canvas draws and a pointer can hit. Its triangles are built when they are first needed and
// kept until it says that they changed. A subclass that overrides a step calls this one's as well.
class Graphic : public Component, public IRectListener, private PlacementWatcher {
public:
    static void Describe(Fields<Graphic>& f);
    Graphic();
    ~Graphic() override;

    UIRect& GetRect() const;      // adds one when the object has none
    Canvas* GetCanvas() const;    // the nearest at or above it
    float PixelsPerUnit() const;  // of its canvas; the mesh is built anew when this changes

    Color GetColor() const { return m_color; }
    void SetColor(Color color);
    void SetAlpha(float alpha) { SetColor(m_color.WithAlpha(alpha)); }

    // Multiplied in after the triangles are built, and not authored: for fades and the states of buttons.
    // The renderer alpha is the tint's alpha. Fades run in unscaled time; a hidden graphic takes the end at once.
    Color Tint() const { return m_tint; }
    void SetTint(Color tint);
    void FadeTint(Color tint, float seconds);
    float RendererAlpha() const { return m_tint.a; }
    void SetRendererAlpha(float alpha) { SetTint(m_tint.WithAlpha(alpha)); }
    void FadeRendererAlpha(float alpha, float seconds) { FadeTint(m_tint.WithAlpha(alpha), seconds); }

    const std::shared_ptr<Material>& GetMaterial() const { return m_material; }  // none: the canvas's plain one
    void SetMaterial(std::shared_ptr<Material> material);

    bool BlocksPointer() const { return m_blocksPointer; }
    void SetBlocksPointer(bool blocks) { m_blocksPointer = blocks; }
    virtual bool IsHitAt(Vec2 localPoint) const;  // inside the rectangle, widened by the hit margin

    void MarkMeshDirty();
    void MarkMaterialDirty();   // the main texture or the material for drawing
    const UIMesh& Triangles();  // as they are now, after the mesh effects

    virtual std::shared_ptr<Texture> MainTexture() const { return nullptr; }  // none: white
    virtual std::shared_ptr<Material> MaterialForDrawing() { return m_material; }

    void OnEnabled() override;
    void OnDisabled() override;
    void OnReparented() override;
    void OnFieldsWritten() override;
    void OnRectChanged() override;

protected:
    // Into an empty mesh, with GetColor() in the vertices. This one fills the rectangle.
    virtual void BuildMesh(UIMesh& mesh);

    bool m_blocksPointer = true;

private:
    friend class CanvasBatcher;
    struct Drawing;

    void OnMoved() override;
    void MarkDrawingDirty();
    void MarkPlaceInTreeChanged();
    void ApplyTint(Color tint);
    Routine Fade(Color from, float seconds);

    Color m_color = Color::White();
    std::shared_ptr<Material> m_material;
    float m_hitMargin = 0;  // canvas units around the rectangle that count as a hit

    Color m_tint = Color::White();
    Color m_fadeTarget = Color::White();
    uint32_t m_fadeNumber = 0;
    bool m_meshDirty = true;
    std::unique_ptr<Drawing> m_drawing;
};

// Draws nothing, but takes the pointer: a larger target, or a sheet that keeps taps from what lies under it.
class HitArea final : public Graphic {
public:
    static void Describe(Fields<HitArea>& f);

private:
    void BuildMesh(UIMesh&) override {}
};
