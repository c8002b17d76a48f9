#pragma once

#include <memory>

#include "engine/core/Service.h"

class Crowd;
class NavigationAgent;
class NavigationArea;
class NavigationMesh;

// Keeps the navigation mesh up to date with the running areas, and walks the running agents on it.
class Navigation : public Service<Navigation> {
public:
    Navigation();
    ~Navigation();

    void Step(float dt);
    void DrawIfShown() const;  // "paths"

private:
    friend class NavigationAgent;
    friend class NavigationArea;

    void AddArea(NavigationArea& area);
    void RemoveArea(NavigationArea& area);
    void AddAgent(NavigationAgent& agent);
    void RemoveAgent(NavigationAgent& agent);
    void Prepare();

    // Made when first needed: most scenes have nobody who walks.
    std::unique_ptr<NavigationMesh> m_mesh;
    std::unique_ptr<Crowd> m_crowd;
};
