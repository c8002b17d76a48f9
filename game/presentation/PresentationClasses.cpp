#include "engine/data/ClassRegistry.h"

void RegisterCameraClasses();
void RegisterDeviceInputClasses();
void RegisterGameAudioClasses();

void RegisterPresentationClasses() {
    RegisterCameraClasses();
    RegisterDeviceInputClasses();
    RegisterGameAudioClasses();
}
