#pragma once

#include <memory>

#include "engine/math/Math.h"
#include "game/foundation/runtime/ZRPoolable.h"

class Material;
class MeshRenderer;
struct ExplosionDebrisElement;

// A giant's body, blown apart. The blank pieces of the ExplosionDebris beside it become the body's largest joints, just
// as they stand, so one template serves every kind in every pose.
class Wreckage final : public ZRPoolable {
public:
    static void Describe(Fields<Wreckage>& f);

    void TakeApart(const SceneObject& body);  // away from this object's place. The body itself is left as it is

    void OnFrame(float dt) override;

private:
    void Throw(const ExplosionDebrisElement& piece, const MeshRenderer& joint) const;

    Vec2 m_outwardSpeed{4, 8};  // metres per second, least and most, as is the next
    Vec2 m_upwardSpeed{6, 12};
    float m_spin = 220;                    // degrees per second about each axis, at most
    std::shared_ptr<Material> m_scorched;  // of pieces without a picture of their own
};
