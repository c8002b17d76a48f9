#include "engine/data/ClassRegistry.h"

void RegisterGameAudioClasses();

void RegisterPresentationClasses() { RegisterGameAudioClasses(); }
