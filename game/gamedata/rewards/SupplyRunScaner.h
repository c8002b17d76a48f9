#pragma once

#include <array>

#include "engine/math/Math.h"
#include "engine/scene/Component.h"

// The four arms that sweep the supply run's map. A sweep ends when the right arm's roll in the world is between 20 and
// 40 degrees, so that arm starts just beyond.
class SupplyRunScaner final : public Component {
public:
    static void Describe(Fields<SupplyRunScaner>& f);

    void StartScanning();
    void EndScanning();
    bool IsScanning() const { return m_scanning; }
    bool IsFinishedScanning() const { return m_finished; }

    void OnCreated() override;
    void OnFrame(float dt) override;

private:
    std::array<SceneObject*, 4> Arms() const { return {m_up, m_down, m_left, m_right}; }

    Ref<SceneObject> m_up;
    Ref<SceneObject> m_down;
    Ref<SceneObject> m_left;
    Ref<SceneObject> m_right;
    float m_rotSpeed = 0;  // degrees per second, about each arm's forward axis

    bool m_scanning = false;
    bool m_finished = false;
    std::array<Quat, 4> m_originRots;
};
