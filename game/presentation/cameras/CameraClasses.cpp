#include "engine/data/ClassRegistry.h"
#include "engine/session/SessionTable.h"
#include "game/presentation/cameras/CameraAnimated.h"
#include "game/presentation/cameras/CameraCinematic.h"
#include "game/presentation/cameras/CameraFixedPoint.h"
#include "game/presentation/cameras/CameraManager.h"
#include "game/presentation/cameras/FECameraRotationLimits.h"
#include "game/presentation/cameras/OffCenterProjection.h"
#include "game/presentation/cameras/WalkerCameras.h"

namespace {

Finding IsCameraShown(Session&, const SessionArguments& arguments) {
    const CameraManager* manager = CameraManager::GetInstance();
    const CameraBase* camera = manager ? manager->FindCamera(arguments.Text(0)) : nullptr;
    if (!camera) return {false, "there is no such camera"};
    if (!camera->IsActive()) return {false, "another camera is active"};
    return {camera->GetBlendWeight() >= 1, "it is still blending in"};
}

}  // namespace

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

    SessionTable::AddCheck("camera NAME", IsCameraShown);
}
