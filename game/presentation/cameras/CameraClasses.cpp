#include "engine/data/ClassRegistry.h"
#include "game/presentation/cameras/CameraAnimated.h"
#include "game/presentation/cameras/CameraCinematic.h"
#include "game/presentation/cameras/CameraFixedPoint.h"
#include "game/presentation/cameras/CameraManager.h"
#include "game/presentation/cameras/FECameraRotationLimits.h"
#include "game/presentation/cameras/OffCenterProjection.h"
#include "game/presentation/cameras/WalkerCameras.h"

void RegisterCameraSessionLines();

void RegisterCameraClasses() {
    ClassRegistry::Add<AnimatedCameraData>();
    ClassRegistry::Add<CameraAnimDriven>();
    ClassRegistry::Add<CameraAnimated>();
    ClassRegistry::Add<CameraCinematic>();
    ClassRegistry::Add<CameraDeath>();
    ClassRegistry::Add<CameraDefDefault>();
    ClassRegistry::Add<CameraDefOffsetFromPlayer>();
    ClassRegistry::Add<CameraDefault>();
    ClassRegistry::Add<CameraFixedPoint>();
    ClassRegistry::Add<CameraGun>();
    ClassRegistry::Add<CameraManager>();
    ClassRegistry::Add<CameraOffsetFromPlayer>();
    ClassRegistry::Add<CinematicCameraData>();
    ClassRegistry::Add<FECameraRotationLimits>();
    ClassRegistry::Add<FixedPointCameraData>();
    ClassRegistry::Add<OffCenterProjection>();

    RegisterCameraSessionLines();
}
