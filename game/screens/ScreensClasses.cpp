// Puts the registration of eight groups of screen classes behind a single call. A new group needs
// both a declaration and a call here, or its classes stay unregistered.
void RegisterCustomisationClasses();
void RegisterForgeClasses();
void RegisterHangarSessionLines();
void RegisterKnightPhotoClasses();
void RegisterLootClasses();
void RegisterMissionScreenClasses();
void RegisterStatusClasses();
void RegisterWargearClasses();

void RegisterScreensClasses() {
    RegisterMissionScreenClasses();
    RegisterForgeClasses();
    RegisterKnightPhotoClasses();
    RegisterWargearClasses();
    RegisterLootClasses();
    RegisterStatusClasses();
    RegisterCustomisationClasses();
    RegisterHangarSessionLines();
}
