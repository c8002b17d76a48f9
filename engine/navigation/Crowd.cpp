/*
 * Moves the agents in each step, by way of Detour's crowd where they stand on the mesh and in a
 * straight line elsewhere. HandOver passes each agent's state to Detour, one update steers them
 * together, TakeBack fetches the results, and PlaceObject moves the scene objects. What is known
 * of an agent between steps lies in its m_walk, where a set `place` means that Detour holds it.
 */
#include "engine/navigation/Crowd.h"

#include <recastnavigation/DetourCrowd.h>
#include <algorithm>
#include <utility>

#include <glm/gtc/type_ptr.hpp>

#include "engine/navigation/NavigationAgent.h"
#include "engine/navigation/NavigationMesh.h"
#include "engine/navigation/TileBaker.h"
#include "engine/physics/ColliderShape.h"
#include "engine/render/DebugDraw.h"
#include "engine/scene/SceneObject.h"

namespace {

constexpr int kMostAgents = 128;  // any more walk straight
constexpr float kLargestAgentRadius = 1;
constexpr float kFastestAgent = 100;         // metres per second
// Detour takes these as half the size of the box, so it searches 8 metres to either side.
constexpr Vec3 kDestinationSearch{8, 8, 8};  // metres around a destination that is off the mesh
constexpr Vec3 kLevel{1, 0, 1};

dtCrowdAgentParams SteeringOf(const NavigationAgent& agent) {
    constexpr float kRadiiWatched = 8, kRadiiLookedAhead = 30;
    const float radius = Math::Clamp(agent.radius, 0.05f, kLargestAgentRadius);
    return {.radius = radius,
            .height = TileBaker::kWalkerHeight,
            .maxAcceleration = std::max(agent.acceleration, 0.f),
            .maxSpeed = Math::Clamp(agent.speed, 0.f, kFastestAgent),
            .collisionQueryRange = radius * kRadiiWatched,
            .pathOptimizationRange = radius * kRadiiLookedAhead,
            .updateFlags = DT_CROWD_ANTICIPATE_TURNS | DT_CROWD_OBSTACLE_AVOIDANCE | DT_CROWD_OPTIMIZE_VIS |
                           DT_CROWD_OPTIMIZE_TOPO};
}

}  // namespace

Crowd::Crowd(NavigationMesh& mesh) : m_mesh(mesh), m_steering(std::make_unique<dtCrowd>()) {
    m_steering->init(kMostAgents, kLargestAgentRadius, &mesh.Polygons());
}

// Stands here because the header merely declares dtCrowd, and unique_ptr needs the whole type to
// delete it.
Crowd::~Crowd() = default;

void Crowd::Add(NavigationAgent& agent) { m_agents.push_back(&agent); }

void Crowd::Remove(NavigationAgent& agent) {
    // Gives up the place first, or Detour would go on steering round an agent that is gone.
    Leave(agent);
    std::erase(m_agents, &agent);
}

void Crowd::Step(float dt) {
    if (m_agents.empty()) return;
    // All are handed over before the update, because they avoid each other in it.
    for (NavigationAgent* agent : m_agents) HandOver(*agent);
    m_steering->update(dt, nullptr);
    for (NavigationAgent* agent : m_agents) {
        if (agent->m_walk.place) TakeBack(*agent);
        // Not an else: TakeBack may have given up the place, and the agent then walks straight in
        // this same step.
        if (!agent->m_walk.place) WalkStraight(*agent, dt);
        PlaceObject(*agent, dt);
    }
}

void Crowd::Draw() const {
    constexpr Color kPath = Color::FromRgb(0xff5ce1);
    for (const NavigationAgent* agent : m_agents) {
        const auto& walk = agent->m_walk;
        DebugDraw::Circle(walk.position, Math::kUp, agent->radius, kPath);
        if (!walk.destination) continue;
        Vec3 from = walk.position;
        const dtCrowdAgent* steered = walk.place ? m_steering->getAgent(*walk.place) : nullptr;
        for (int i = 0; steered && i < steered->ncorners; ++i) {
            const Vec3 corner = glm::make_vec3(&steered->cornerVerts[3 * i]);
            DebugDraw::Line(std::exchange(from, corner), corner, kPath);
        }
        // The path ends on the mesh, while the destination may lie beside it. Without a place this
        // is the whole line.
        DebugDraw::Line(from, *walk.destination, kPath);
    }
}

void Crowd::HandOver(NavigationAgent& agent) {
    auto& walk = agent.m_walk;
    // A position other than the one last left means that something else moved the object, so the
    // agent starts afresh from there. An empty objectAt, as in the first step, differs too.
    if (const Vec3 position = agent.Object().Position(); position != walk.objectAt) {
        Leave(agent);
        walk.position = position;
    }
    if (!walk.place) Join(agent);
    if (!walk.place) return;

    const dtCrowdAgentParams steering = SteeringOf(agent);
    m_steering->updateAgentParameters(*walk.place, &steering);
    // Written back in each step, so a velocity set from outside carries into the steering.
    const Vec3 velocity = IsWithinReach(walk.velocity) ? Math::ClampLength(walk.velocity, kFastestAgent) : Vec3();
    std::copy_n(&velocity.x, 3, m_steering->getEditableAgent(*walk.place)->vel);
    if (std::exchange(walk.destinationIsNew, false)) Aim(agent);
}

void Crowd::Join(NavigationAgent& agent) {
    auto& walk = agent.m_walk;
    if (!IsWithinReach(walk.position)) return;
    const dtCrowdAgentParams steering = SteeringOf(agent);
    const int place = m_steering->addAgent(&walk.position.x, &steering);
    // Detour is full. The agent walks straight and tries again in the next step.
    if (place < 0) return;
    walk.place = place;
    // A fresh place knows no target, even if the agent's destination is an old one.
    walk.destinationIsNew = true;
    // Detour hands out a place even where it finds no ground, and marks it invalid.
    if (m_steering->getAgent(place)->state == DT_CROWDAGENT_STATE_INVALID) Leave(agent);
}

void Crowd::Leave(NavigationAgent& agent) {
    if (const std::optional<int> place = std::exchange(agent.m_walk.place, {})) m_steering->removeAgent(*place);
}

void Crowd::Aim(NavigationAgent& agent) {
    const auto& walk = agent.m_walk;
    m_steering->resetMoveTarget(*walk.place);
    if (!walk.destination) return;

    dtPolyRef polygon = 0;
    Vec3 nearest;
    m_steering->getNavMeshQuery()->findNearestPoly(&walk.destination->x, &kDestinationSearch.x,
                                                   m_steering->getFilter(0), &polygon, &nearest.x);
    // With no polygon in reach the reference is still 0, which Detour refuses; the agent then goes
    // straight.
    if (!m_steering->requestMoveTarget(*walk.place, polygon, &nearest.x)) Leave(agent);
}

void Crowd::TakeBack(NavigationAgent& agent) {
    auto& walk = agent.m_walk;
    const dtCrowdAgent& steered = *m_steering->getAgent(*walk.place);
    const bool lostDestination = walk.destination && steered.targetState == DT_CROWDAGENT_TARGET_NONE;
    if (steered.state == DT_CROWDAGENT_STATE_INVALID || lostDestination) return Leave(agent);  // its ground is gone
    // The mesh only approximates the ground, so the height is taken from the colliders.
    walk.position = m_mesh.OnGround(glm::make_vec3(steered.npos));
    walk.velocity = glm::make_vec3(steered.vel);
}

void Crowd::WalkStraight(NavigationAgent& agent, float dt) {
    auto& walk = agent.m_walk;
    const Vec3 next =
        Math::MoveTowards(walk.position, walk.destination.value_or(walk.position), std::max(agent.speed, 0.f) * dt);
    // Needs a dt above zero. Without a destination `next` is the old position and the velocity
    // becomes zero.
    walk.velocity = (next - walk.position) / dt;
    walk.position = next;
}

void Crowd::PlaceObject(NavigationAgent& agent, float dt) {
    // In metres per second. Who comes on much slower than he could is in a throng, and would spin.
    const float slowestTurning = std::min(1.f, agent.speed / 4);
    auto& walk = agent.m_walk;
    SceneObject& object = agent.Object();
    object.SetPosition(walk.position);
    if (agent.turnsObject && glm::length(walk.velocity * kLevel) > slowestTurning)
        object.SetRotation(
            Math::RotateTowards(object.Rotation(), Math::LookRotation(walk.velocity * kLevel), agent.turnSpeed * dt));
    // Read back rather than copied, as HandOver compares exactly and a rounding on the way would
    // pass for a move from outside.
    walk.objectAt = object.Position();
}
