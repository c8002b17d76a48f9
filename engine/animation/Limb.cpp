/*
 * Bends a two-part limb at its middle joint until it spans the distance to the place, then swings
 * the whole limb from its upper joint towards it.
 */
#include "engine/animation/Limb.h"

#include <cmath>

#include "engine/scene/SceneObject.h"

void ReachFor(SceneObject& end, Vec3 place, float weight) {
    SceneObject* middle = end.Parent();
    SceneObject* upper = middle ? middle->Parent() : nullptr;
    if (!upper) return;

    const Vec3 base = upper->Position();
    const Vec3 first = middle->Position() - base, second = end.Position() - middle->Position();
    const float lengths = 2 * glm::length(first) * glm::length(second);
    if (lengths <= 0) return;

    constexpr float kStraightest = 0.9995f;  // a cosine; a limb that is quite straight forgets which way it bends
    // By the law of cosines: parts of length 1 and 1 with the place 1 away give (1 - 1 - 1) / 2 =
    // -0.5, a bend of 120 degrees, where 0 is straight.
    const float cosine =
        (Math::LengthSquared(place - base) - Math::LengthSquared(first) - Math::LengthSquared(second)) / lengths;
    const float bend = std::acos(Math::Clamp(cosine, -kStraightest, kStraightest)) * Math::kDegreesPerRadian;
    const Vec3 bentAbout = Math::Normalized(glm::cross(first, second));
    const Quat hinge =
        Math::AngleAxis(bend - Math::Angle(first, second), bentAbout == Vec3() ? middle->Right() : bentAbout);
    const Quat swing = Math::FromToRotation(first + hinge * second, place - base);

    // The middle turns first, since its hinge was worked out before the swing that the upper one
    // then passes down.
    middle->SetRotation(Math::Lerp(Quat(), hinge, weight) * middle->Rotation());
    upper->SetRotation(Math::Lerp(Quat(), swing, weight) * upper->Rotation());
}
