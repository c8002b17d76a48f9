#pragma once

#include <optional>
#include <vector>

#include "engine/math/Math.h"
#include "engine/scene/Component.h"

class ParticleEmitter;
class Renderer;
class ZRPointLight;

// The fire at a muzzle: particles, a spinning mesh and a light, any of which may be missing. It hides its own object
// between shots, so it needs one to itself.
class MuzzleFlash : public Component {
public:
    static void Describe(Fields<MuzzleFlash>& f);

    virtual void Init();  // by its weapon, before the first shot of each life
    void Play();
    void Play(Vec3 shotDir);  // and keeps pointing that way
    virtual void Stop();

    void OnFrame(float dt) override;

protected:
    void NoteAuthoredLook();
    void DimLight();
    void Extinguish();

    float m_effectLength = 1;  // seconds. The light is as bright as its own intensity times the seconds left.
    float m_currentEffectTimer = 0;

private:
    void UpdateEffect(float dt);
    void SetMeshAlpha(float alpha);

    std::vector<Ref<ParticleEmitter>> MuzzleFlashParticles;
    Ref<Renderer> MuzzleFlashMesh;
    Ref<ZRPointLight> MuzzleFlashLight;

    bool m_lookNoted = false;
    float m_ptLightInitialIntensity = 0;
    Vec3 m_scale{1};  // the mesh's own
    bool m_playing = false;
    std::optional<Vec3> m_shotDir;
    float m_rot = 0;  // degrees
    float m_rotDir = 1;
};

// That of a beam: it burns from Play until Stop.
class ContinuousMuzzleFlash final : public MuzzleFlash {
public:
    static void Describe(Fields<ContinuousMuzzleFlash>& f);

    void Init() override { NoteAuthoredLook(); }
    void Stop() override;
    void OnFrame(float dt) override;
};
