#pragma once

#include "engine/math/Geometry.h"
#include "engine/scene/Component.h"
#include "engine/scene/Layers.h"

class Collider;

// A box in which agents find their way. It is baked once it runs, from the colliders that are there at that time, and
// joins the areas that it meets, so a section of a level brings its own. Baking costs about half a second for a
// hundred thousand square metres: put areas where infantry walks.
class NavigationArea final : public Component {
public:
    static void Describe(Fields<NavigationArea>& f);

    Bounds WorldBounds() const;
    // Ground and obstacles are the colliders of static objects and those on its layers, but for triggers and bodies.
    bool IsMadeOf(const Collider& collider) const;

    void OnEnabled() override;
    void OnDisabled() override;

private:
    Vec3 m_center;
    Vec3 m_size{100, 40, 100};
    LayerMask m_layers = LayerMask::Of(0);
};
