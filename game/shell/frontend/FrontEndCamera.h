#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/core/Ref.h"
#include "engine/math/Math.h"

class Camera;
class FECameraRotationLimits;
class SceneObject;
class ZRUIScreen;

// Films the hangar. It stands at one of the named positions, glides to the next or cuts there while the screens change,
// and circles the knight when the player drags.
class FrontEndCamera {
public:
    static constexpr float DEFAULT_CAMERA_TRANSITION_SPEED = 2;  // share of the way, per second

    static float AspectModifier();  // 0 at 16:9 and 1 at 4:3; below 0 on wider screens

    void Bind(Camera* camera, SceneObject* positions, SceneObject* knight);

    SceneObject* FindPosition(std::string_view name) const;
    bool CanBlend(std::string_view source, std::string_view target) const;  // by their tags
    // The offset is in the position's own axes. For an unknown name the view stays.
    void Change(std::string_view name, bool instant, Vec3 offset = {}, float speed = DEFAULT_CAMERA_TRANSITION_SPEED);

    bool IsDragging() const { return m_isDraggingCamera > 0; }
    void EndDrag() { m_cameraDragStart.reset(); }

    void EnablePhotoMode(bool enable, std::string_view zoomedName, std::string_view pivotName);
    void SetPhotoModeParams(float zoom, float roll, Vec2 pan);

    void MeasureAspect() const;
    void Step(float dt);  // late in the frame

private:
    struct View {
        Vec3 position;
        Quat rotation;
    };
    struct PhotoMode {
        bool enabled = false;
        Ref<SceneObject> zoomed, pivot;
        Ref<FECameraRotationLimits> zoomedLimits;
        float zoom = 0;  // 0 to 1
        float roll = 0;  // -1 to 1
        Vec2 pan;        // degrees
    };
    struct ClipPlanes {
        Vec2 source, target;  // near and far
    };

    SceneObject* PositionFor(std::string_view name) const;
    void GlideFromHere();
    void FollowWindow();
    void FollowPointer(float dt);
    void Turn(float dt);
    View OrbitView() const;
    float AdvanceChange(float dt);  // gives the share of the old view

    Ref<Camera> m_camera;
    Ref<SceneObject> m_positions;
    Ref<SceneObject> m_knight;

    std::string m_cameraName;
    Ref<SceneObject> m_3DCamTarget;
    Vec3 m_3DCamTargetOffset;
    Ref<FECameraRotationLimits> m_camRotLimits;
    View m_source;
    float m_sourceYOfs = 0;  // of the projection, which the photo mode moves
    float m_sourceFieldOfView = 0;
    float m_f3DCamLerp = 0;  // 1 at the source, 0 at the target
    float m_cameraTransitionSpeed = DEFAULT_CAMERA_TRANSITION_SPEED;
    bool m_cameraChangeWithFade = false;
    Ref<ZRUIScreen> m_screenAtStartOfCamChange;
    std::optional<ClipPlanes> m_clipPlanes;  // while they are blended

    std::optional<Vec2> m_cameraDragStart;  // while dragging; it trails the pointer
    int m_isDraggingCamera = 0;             // frames for which a tap is still taken for the end of a drag
    Vec2 m_cameraRot;                       // yaw and pitch, in degrees
    Vec2 m_cameraRotVel;                    // degrees per second
    PhotoMode m_photoMode;
};
