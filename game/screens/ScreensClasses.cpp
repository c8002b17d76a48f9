void RegisterCustomisationClasses();
void RegisterForgeClasses();
void RegisterLootClasses();
void RegisterMissionScreenClasses();
void RegisterStatusClasses();
void RegisterWargearClasses();

void RegisterScreensClasses() {
    RegisterMissionScreenClasses();
    RegisterForgeClasses();
    RegisterWargearClasses();
    RegisterLootClasses();
    RegisterStatusClasses();
    RegisterCustomisationClasses();
}
