#pragma once

#include <memory>

#include "engine/core/Service.h"
#include "engine/math/Math.h"

class Crowd;
class NavigationAgent;
class NavigationArea;
class NavigationMesh;

// Keeps the navigation mesh up to date with the running areas, and walks the running agents on it.
class Navigation : public Service<Navigation> {
public:
    Navigation();
    ~Navigation();

    // Both lie in areas, and no chain of areas leads from one to the other. In doubt they are not apart.
    static bool AreApart(Vec3 a, Vec3 b);
    // Areas are baked in the background. A frame in which an agent runs waits for the end of it.
    static bool IsBaking();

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
