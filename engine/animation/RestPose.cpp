/*
 * Keeps the local pose a joint had at the first call of Of, so that call must come before a clip
 * moves the joint; later calls return the same record.
 */
#include "engine/animation/RestPose.h"

#include "engine/data/Fields.h"

void RestPose::Describe(Fields<RestPose>& f) {
    f.Base<Component>();
    FIELD(position);
    FIELD(rotation);
    FIELD(scale);
}

const RestPose& RestPose::Of(SceneObject& joint) {
    if (const RestPose* known = joint.Get<RestPose>()) return *known;
    return joint.Add<RestPose>([&](RestPose& rest) {
        rest.position = joint.LocalPosition();
        rest.rotation = joint.LocalRotation();
        rest.scale = joint.LocalScale();
    });
}
