#pragma once

#include "engine/core/EnumNames.h"
#include "game/presentation/cameras/CameraActionTracker.h"
#include "game/presentation/cameras/ShotCamera.h"

// A tracking shot in a level: an arc through its object, from its right to its left, around a point ahead of it.
class CinematicCameraData final : public Component {
public:
    enum class ETarget { Player, Action, Fixed };
    friend ENUM_NAMES(ETarget, Player, Action, Fixed);

    static void Describe(Fields<CinematicCameraData>& f);

    Vec3 SampleAtPoint(float fT) const;  // in the world, from 0 to 1

    float FOV = 60;         // degrees
    float Duration = 5;     // seconds
    float PathRadius = 20;  // metres
    float PathLength = 10;
    Vec3 TargetPos;  // in the world, for the Fixed target
    ETarget TargetType = ETarget::Player;
};

// Glides along such an arc, slow at both ends, then cuts back.
class CameraCinematic final : public ShotCamera {
public:
    static void Describe(Fields<CameraCinematic>& f);

    void SetData(const std::string& strPrevCamera, CinematicCameraData& data);
    void Process(float fTimeStep) override;

private:
    Vec3 Target() const;

    Ref<CinematicCameraData> m_Data;  // none between shots
    CameraActionTracker m_ActionTracker;
};
