#pragma once

#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"

// The arrow with which the front end's guidance points. Unturned, it points down.
class InterventionArrow final : public Component {
public:
    static void Describe(Fields<InterventionArrow>& f) { f.Base<Component>(); }

    // Stands `offset` away from the point of its parent's space, and points at it.
    void SetRotationAndOffset(float x, float y, float angle, float offset) {
        Object().SetLocalEuler({0, 0, angle});
        Object().SetLocalPosition(Vec3(x, y, 0) + Object().LocalRotation() * Math::kUp * offset);
    }
};
