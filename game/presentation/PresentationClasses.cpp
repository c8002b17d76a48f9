void RegisterCameraClasses();
void RegisterDeviceInputClasses();
void RegisterGameAudioClasses();
void RegisterGameRenderingClasses();

void RegisterPresentationClasses() {
    RegisterCameraClasses();
    RegisterDeviceInputClasses();
    RegisterGameAudioClasses();
    RegisterGameRenderingClasses();
}
