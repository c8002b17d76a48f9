#pragma once

#include "game/presentation/cameras/CameraDef.h"
#include "game/presentation/cameras/ConfigurableCamera.h"

// The cameras that follow the player's walker. Without one, each keeps its last view.

// Trails behind and above it, facing the look-towards point.
class CameraDefault final : public ConfigurableCamera<CameraDefDefault> {
public:
    static void Describe(Fields<CameraDefault>& f);
    void Process(float fTimeStep) override;

private:
    Vec3 m_vCamOfs;  // from the framing origin; this and the next lag behind their targets
    Vec3 m_vCamPos;
};

// Rigidly fixed to the way it faces.
class CameraOffsetFromPlayer final : public ConfigurableCamera<CameraDefOffsetFromPlayer> {
public:
    static void Describe(Fields<CameraOffsetFromPlayer>& f);
    void Process(float fTimeStep) override;
};

// Sees through its animated camera rig, in duels and cut-scenes.
class CameraAnimDriven final : public CameraBase {
public:
    static void Describe(Fields<CameraAnimDriven>& f);
    bool CanBeReturnedTo() const override { return false; }
    static CameraAnimDriven* GetInstance() { return s_Instance; }

    void Process(float fTimeStep) override;
    void OnLoaded() override { s_Instance = this; }

private:
    static inline Ref<CameraAnimDriven> s_Instance;
};

// Looks down on it from high up, keeping the heading that the view had when it fell.
class CameraDeath final : public CameraBase {
public:
    static void Describe(Fields<CameraDeath>& f);
    bool CanBeReturnedTo() const override { return false; }
    void Process(float fTimeStep) override;

private:
    Vec3 m_vFwd;
};

// Rides on its gun.
class CameraGun final : public CameraBase {
public:
    static void Describe(Fields<CameraGun>& f);
    void Process(float fTimeStep) override;

private:
    float m_FieldOfView = 85;  // degrees
    float m_BlendRate = 8;     // share of the way caught up, per second

    Vec3 m_vLookAt;
    Vec3 m_vCamPos;
};
