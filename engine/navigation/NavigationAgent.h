#pragma once

#include <optional>

#include "engine/math/Math.h"
#include "engine/scene/Component.h"

// Walks its object to a point, around obstacles and other agents, as near as the ground allows. Where no NavigationArea
// has ground for it, it walks straight. Switching it off ends the walk.
class NavigationAgent final : public Component {
public:
    static void Describe(Fields<NavigationAgent>& f);

    void SetDestination(Vec3 point);

    Vec3 Velocity() const { return m_walk.velocity; }
    void SetVelocity(Vec3 velocity) { m_walk.velocity = velocity; }

    float speed = 3.5f;      // metres per second
    float acceleration = 8;  // metres per second squared
    float turnSpeed = 360;   // degrees per second
    float radius = 0.5f;     // metres that other agents keep clear of
    bool turnsObject = true;

    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class Crowd;

    struct Walk {
        std::optional<Vec3> destination;
        bool destinationIsNew = false;
        Vec3 velocity;
        Vec3 position;                 // where it believes it is
        std::optional<Vec3> objectAt;  // where it last left its object
        std::optional<int> place;      // in the crowd, while it is on the navigation mesh
    } m_walk;
};
