#include "game/gamedata/rewards/SupplyRunScaner.h"

#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"

namespace {

constexpr float kSweepEndsAbove = 20;  // degrees of roll
constexpr float kSweepEndsBelow = 40;

}  // namespace

void SupplyRunScaner::Describe(Fields<SupplyRunScaner>& f) {
    f.Base<Component>();
    FIELD(m_up);
    FIELD(m_down);
    FIELD(m_left);
    FIELD(m_right);
    FIELD(m_rotSpeed);
}

void SupplyRunScaner::OnCreated() {
    for (size_t i = 0; i < m_originRots.size(); ++i)
        if (const SceneObject* arm = Arms()[i]) m_originRots[i] = arm->LocalRotation();
}

void SupplyRunScaner::StartScanning() {
    m_scanning = true;
    m_finished = false;
}

void SupplyRunScaner::EndScanning() {
    for (size_t i = 0; i < m_originRots.size(); ++i)
        if (SceneObject* arm = Arms()[i]) arm->SetLocalRotation(m_originRots[i]);
    m_scanning = false;
    m_finished = true;
}

void SupplyRunScaner::OnFrame(float dt) {
    if (!m_scanning) return;
    for (SceneObject* arm : Arms())
        if (arm) arm->Turn(Math::AngleAxis(m_rotSpeed * dt, Math::kForward));
    if (!m_right || (m_right->Euler().z > kSweepEndsAbove && m_right->Euler().z < kSweepEndsBelow)) EndScanning();
}
