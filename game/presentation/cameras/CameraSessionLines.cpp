#include "engine/session/SessionTable.h"
#include "game/presentation/cameras/CameraBase.h"
#include "game/presentation/cameras/CameraManager.h"

namespace {

Finding IsCameraShown(Session&, const SessionArguments& arguments) {
    const CameraManager* manager = CameraManager::GetInstance();
    const CameraBase* camera = manager ? manager->FindCamera(arguments.Text(0)) : nullptr;
    if (!camera) return {false, "there is no such camera"};
    if (!camera->IsActive()) return {false, "another camera is active"};
    const bool isShown = camera->GetBlendWeight() >= 1;
    return {isShown, isShown ? "it is shown" : "it is still blending in"};
}

}  // namespace

void RegisterCameraSessionLines() { SessionTable::AddCheck("camera NAME", IsCameraShown); }
