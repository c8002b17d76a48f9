#pragma once

#include "engine/math/Math.h"
#include "engine/scene/Component.h"

// A place on the supply run's map. While it is shown its marker spins and the team's pod swings down to it.
class SupplyRunDropsite final : public Component {
public:
    static void Describe(Fields<SupplyRunDropsite>& f);

    int GetID() const { return m_ID; }
    SceneObject* GetLocaterInner() const { return m_locaterInner; }
    SceneObject* GetLocaterOutter() const { return m_locaterOutter; }
    SceneObject* GetLocationPivot() const { return m_locationPivot; }

    void OnEnabled() override;
    void OnDisabled() override;
    void OnFrame(float dt) override;

private:
    int m_ID = 0;  // that of its marker on the screen
    Ref<SceneObject> m_locaterInner;
    Ref<SceneObject> m_locaterOutter;
    Ref<SceneObject> m_locationPivot;
    Ref<SceneObject> m_launchPod;     // the pivot of the pod's arc
    float m_launchPodEndDegree = 10;  // its roll after
    float m_launchPodTime = 3;        // seconds
    float m_rotSpeed = 60;            // degrees per second

    float m_launchPodSpeed = 5;  // degrees per second
    Quat m_launchPodOriginalRot;
};
