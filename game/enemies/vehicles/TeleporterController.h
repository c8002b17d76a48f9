#pragma once

#include <vector>

#include "engine/scene/Component.h"

class Animator;
class ClipPlayer;
class ParticleEmitter;

// A portal through which enemies come. It opens when it is switched on, and after its time destroys the scenery that
// held it open.
class TeleporterController final : public Component {
public:
    static void Describe(Fields<TeleporterController>& f);

    void OnEnabled() override;
    void OnDisabled() override;
    void OnFrame(float dt) override;

private:
    void ShutDown();

    std::vector<Ref<ClipPlayer>> m_animationsToPlay;
    std::vector<Ref<ParticleEmitter>> m_particlesToPlay;
    std::vector<Ref<SceneObject>> m_objectsToActivate;
    std::vector<Ref<SceneObject>> m_objectsToDestroy;  // each with an AttackableSceneryItem
    Ref<SceneObject> m_shield;
    Ref<Animator> m_portalAnimController;  // with the triggers "OpenPortal" and "ClosePortal"
    float m_teleporterLifetime = 0;        // seconds; 0 is without end

    float m_secondsOpen = 0;  // in all, however often it was switched on
    bool m_startTimer = false;
};
