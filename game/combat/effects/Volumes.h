#pragma once

#include <vector>

#include "engine/math/Curve.h"
#include "engine/math/Math.h"
#include "engine/scene/Component.h"

// The solid shapes of an explosion. Their shader reads "_EffectParams" (how strong, how far burnt) and "_CentrePos";
// between two triggers they rest unseen. The curves run over 0 to 1.

// A shell that swells and burns away, on the mesh beside it.
class VolumeExplosion final : public Component {
public:
    static void Describe(Fields<VolumeExplosion>& f);

    void Trigger();

    void OnCreated() override;
    void OnFrame(float dt) override;

    float m_expandTime = 1;  // seconds
    float m_startScale = 0.3f;
    float m_endScale = 1.5f;
    Curve m_scale;
    Curve m_fade;
    Curve m_noiseBlend;
    bool m_cameraFacing = true;
    bool m_constrainX = true;  // the first of these that is set keeps its authored angle
    bool m_constrainY = false;
    bool m_constrainZ = true;

    bool isPlaying = false;

private:
    void FaceCamera();

    Vec3 m_rotationOffset;  // degrees
    float timer = 0;
};

// Spikes that shoot out, each after a delay of its own.
class VolumeTrails final : public Component {
public:
    static void Describe(Fields<VolumeTrails>& f);

    void Trigger();

    void OnCreated() override;
    void OnFrame(float dt) override;

    std::vector<Ref<SceneObject>> m_trails;
    Curve m_scale;
    Curve m_alpha;
    float m_animationTime = 0;  // seconds that one takes to grow
    Vec3 m_minScale;
    Vec3 m_maxScale;
    float m_minStartDelay = 0;  // seconds, both
    float m_maxStartDelay = 0;

    bool isPlaying = false;  // while any of them waits or grows

private:
    struct Growth {
        float delay = 0;  // seconds, all
        float waited = 0;
        float grown = 0;
    };

    std::vector<Growth> m_growth;  // by trail
};
