void RegisterMissionHostClasses();
void RegisterMissionScriptingClasses();

void RegisterMissionClasses() {
    RegisterMissionHostClasses();
    RegisterMissionScriptingClasses();
}
