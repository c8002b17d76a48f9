#pragma once

#include "engine/math/Math.h"
#include "engine/scene/Component.h"

// Where a joint stood before any clip moved it. It is added when a clip first names the joint, and stays with the joint
// so that a second player, or the copy of a figure in mid-stride, counts from the same pose.
class RestPose final : public Component {
public:
    static void Describe(Fields<RestPose>& f);
    static const RestPose& Of(SceneObject& joint);

    Vec3 position;
    Quat rotation;
    Vec3 scale{1};
};
