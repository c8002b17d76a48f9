#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/core/EnumNames.h"
#include "engine/core/Recycled.h"
#include "engine/math/Color.h"
#include "engine/math/Geometry.h"
#include "engine/scene/Component.h"
#include "engine/scene/Layers.h"

// Draws what it sees along its object's +z, in every frame while it runs. Components on its object get OnBeforeRender,
// OnAfterRender and then, in their order, OnRenderImage.
class Camera final : public Component {
public:
    enum class Clear {
        Sky,  // the Environment's, or else the background colour
        Color,
        Depth,  // drawn over the cameras before it
        Nothing,
    };
    friend ENUM_NAMES(Clear, Sky, Color, Depth, Nothing);

    static void Describe(Fields<Camera>& f);
    static Camera* Main();                 // the first running one whose object is tagged "MainCamera"
    static RecycledVector<Camera*> All();  // the running ones, in the order of drawing

    void Render();                       // now, running or not
    void CopyFrom(const Camera& other);  // every setting, and its place

    Rect PixelRect() const;  // on the screen or the target
    float Aspect() const;    // of PixelRect, unless set
    void SetAspect(float aspect) { m_aspect = aspect; }

    // View space is left-handed like the world, with +z ahead; the object's scale plays no part.
    Mat4 WorldToView() const;
    Mat4 Projection() const;
    Mat4 WorldToClip() const { return Projection() * WorldToView(); }
    Frustum GetFrustum() const { return Frustum::FromMatrix(WorldToClip()); }
    void SetProjection(const Mat4& projection) { m_projection = projection; }
    void ResetProjection() { m_projection.reset(); }
    // The sides are those of the window in the near plane.
    static Mat4 OffCenterPerspective(float left, float right, float bottom, float top, float nearClip, float farClip);

    // A viewport point runs from 0 to 1 across PixelRect. z is the distance ahead of the camera, negative behind it.
    Vec3 WorldToViewport(Vec3 point) const;
    Vec3 WorldToScreen(Vec3 point) const;
    Vec3 ViewportToWorld(Vec3 point) const;
    Vec3 ScreenToWorld(Vec3 point) const;
    Vec2 ViewportToScreen(Vec2 point) const;
    Vec2 ScreenToViewport(Vec2 point) const;
    Ray ViewportToRay(Vec2 point) const;  // from the near plane
    Ray ScreenToRay(Vec2 point) const { return ViewportToRay(ScreenToViewport(point)); }

    void OnEnabled() override;
    void OnDisabled() override;

    float depth = 0;  // lower ones draw first
    Clear clear = Clear::Sky;
    Color background = Color::Black();
    LayerMask layers = LayerMask::Everything();
    Rect viewport{0, 0, 1, 1};
    float fieldOfView = 60;  // degrees from bottom to top
    bool orthographic = false;
    float orthographicSize = 5;  // half the height
    float nearClip = 0.3f;
    float farClip = 1000;
    bool hdr = true;                        // image effects get what is brighter than 1
    std::shared_ptr<RenderTexture> target;  // none: the screen

private:
    std::optional<float> m_aspect;
    std::optional<Mat4> m_projection;
};
