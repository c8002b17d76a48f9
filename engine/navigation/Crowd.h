/*
 * Declares the crowd that walks the agents over a navigation mesh. Agents are added and removed as
 * they come and go, and Step moves all of them at once.
 */
#pragma once

#include <memory>
#include <vector>

#include "engine/core/Ref.h"

class NavigationAgent;
class NavigationMesh;
class dtCrowd;

// The running agents, steered along their paths and past each other.
class Crowd {
public:
    explicit Crowd(NavigationMesh& mesh);
    ~Crowd();

    void Add(NavigationAgent& agent);
    void Remove(NavigationAgent& agent);
    bool IsEmpty() const { return m_agents.empty(); }
    // Needs a dt above zero, since straight walking divides by it.
    void Step(float dt);
    void Draw() const;

private:
    void HandOver(NavigationAgent& agent);
    void Join(NavigationAgent& agent);
    void Leave(NavigationAgent& agent);
    void Aim(NavigationAgent& agent);
    void TakeBack(NavigationAgent& agent);
    static void WalkStraight(NavigationAgent& agent, float dt);
    static void PlaceObject(NavigationAgent& agent, float dt);

    // Must outlive the crowd, whose steering works on its polygons.
    NavigationMesh& m_mesh;
    std::unique_ptr<dtCrowd> m_steering;
    std::vector<Ref<NavigationAgent>> m_agents;
};
