#pragma once

#include <string_view>

#include "engine/math/Geometry.h"
#include "engine/scene/Component.h"

// Shows one model or template from all round: a quarter turn every two seconds, until a drag takes over. The wheel
// goes nearer. It stands on the camera of the scene "View", which has the light and the floor.
class Turntable final : public Component {
public:
    static constexpr const char* kScene = "View";

    static void Describe(Fields<Turntable>& f);

    // Says what that scene is to show. `file` is an asset's path or a file's name: "props/Crate",
    // "assets/models/props/Crate.model". False, with an error in the log, when there is no such thing.
    static bool Choose(std::string_view file);

    void OnFirstFrame() override;
    void OnLateFrame(float dt) override;

private:
    void Steer(float dt);

    Ref<SceneObject> m_floor;
    float m_turnRate = 45;  // degrees per second

    Ref<SceneObject> m_subject;
    Bounds m_bounds;  // from the subject's own place, which it may leave by root motion
    Vec2 m_angles{14, 210};
    float m_zoom = 1;
    bool m_dragged = false;
};
