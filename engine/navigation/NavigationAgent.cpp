/*
 * Keeps an agent's destination and signs it in and out of the navigation; the walking itself is
 * done by Crowd.
 */
#include "engine/navigation/NavigationAgent.h"

#include "engine/data/Fields.h"
#include "engine/navigation/Navigation.h"
#include "engine/physics/ColliderShape.h"

void NavigationAgent::Describe(Fields<NavigationAgent>& f) {
    f.Base<Component>();
    FIELD(speed);
    FIELD(acceleration);
    FIELD(turnSpeed);
    FIELD(radius);
    FIELD(turnsObject);
}

void NavigationAgent::SetDestination(Vec3 point) {
    // Repeating the same point costs nothing, as no new path is asked for.
    if (m_walk.destination == point || !IsWithinReach(point)) return;
    m_walk.destination = point;
    m_walk.destinationIsNew = true;
}

void NavigationAgent::OnEnabled() { Navigation::Instance().AddAgent(*this); }

void NavigationAgent::OnDisabled() {
    Navigation::Instance().RemoveAgent(*this);
    // Cleared last, because the removal still needs the place held in it.
    m_walk = {};
}
