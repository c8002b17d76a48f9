/*
 * Drives the mesh and the crowd from one step and passes areas and agents on to them. Until the
 * first of either arrives there is no mesh, and queries answer false.
 */
#include "engine/navigation/Navigation.h"

#include "engine/navigation/Crowd.h"
#include "engine/navigation/NavigationMesh.h"
#include "engine/render/DebugDraw.h"

Navigation::Navigation() = default;
Navigation::~Navigation() = default;

bool Navigation::AreApart(Vec3 a, Vec3 b) { return Instance().m_mesh && Instance().m_mesh->AreApart(a, b); }

bool Navigation::IsBaking() { return Instance().m_mesh && Instance().m_mesh->IsBaking(); }

void Navigation::Step(float dt) {
    if (!m_mesh) return;
    m_mesh->BakeChanges();
    // Comes after BakeChanges, so agents step on ground that includes this frame's new areas.
    if (!m_crowd->IsEmpty()) m_mesh->FinishBaking();
    if (dt > 0) m_crowd->Step(dt);
}

void Navigation::DrawIfShown() const {
    if (!m_mesh || !DebugDraw::IsShown("paths")) return;
    m_mesh->Draw();
    m_crowd->Draw();
}

void Navigation::AddArea(NavigationArea& area) {
    Prepare();
    m_mesh->Add(area);
}

void Navigation::RemoveArea(NavigationArea& area) { m_mesh->Remove(area); }

void Navigation::AddAgent(NavigationAgent& agent) {
    Prepare();
    m_crowd->Add(agent);
}

void Navigation::RemoveAgent(NavigationAgent& agent) { m_crowd->Remove(agent); }

void Navigation::Prepare() {
    // Both are made together, so a mesh implies a crowd.
    if (m_mesh) return;
    m_mesh = std::make_unique<NavigationMesh>();
    m_crowd = std::make_unique<Crowd>(*m_mesh);
}
