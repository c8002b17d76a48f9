#pragma once

#include <vector>

#include "engine/core/Recycled.h"
#include "engine/effects/EffectTextures.h"
#include "engine/math/Curve.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"

// The base of lines and trails: a band through points that turns its face to the camera. A texture runs along it once.
class RibbonRenderer : public Renderer {
public:
    static void Describe(Fields<RibbonRenderer>& f);

    Bounds WorldBounds() const override;
    void Submit(DrawList& list) override;

    float width = 0.2f;                     // metres
    Curve widthAlong = Curve::Constant(1);  // from its start at 0 to its end at 1
    ColorGradient colorAlong;
    EffectPicture picture = EffectPicture::None;

protected:
    virtual RecycledVector<Vec3> WorldPoints() const = 0;
    void PrepareFor(size_t pointCount);  // so that drawing as many allocates and reads nothing

private:
    std::string_view DefaultMaterial() const override { return "Transparent"; }

    MeshRecycler m_meshes;
};

class LineRenderer final : public RibbonRenderer {
public:
    static void Describe(Fields<LineRenderer>& f);

    std::vector<Vec3> points;  // in its object's space

    void OnLoaded() override { PrepareFor(points.size()); }

private:
    RecycledVector<Vec3> WorldPoints() const override;
};

// The way that its object has lately come, starting at the object. Hiding the object clears it.
class TrailRenderer final : public RibbonRenderer {
public:
    static void Describe(Fields<TrailRenderer>& f);
    static constexpr int kStepOrder = 1000;  // after whatever moves it

    void Clear() { m_marks.clear(); }  // after putting the object somewhere else

    float life = 1;        // seconds that the way stays
    float spacing = 0.3f;  // metres between its corners, at least

    void OnLoaded() override;
    void OnDisabled() override;
    void OnLateFrame(float dt) override;

private:
    struct Mark {
        Vec3 position;
        float age = 0;
    };

    RecycledVector<Vec3> WorldPoints() const override;

    std::vector<Mark> m_marks;  // the oldest first
};
