#include "engine/data/ClassRegistry.h"

void RegisterDeviceInputClasses();
void RegisterGameAudioClasses();

void RegisterPresentationClasses() {
    RegisterDeviceInputClasses();
    RegisterGameAudioClasses();
}
