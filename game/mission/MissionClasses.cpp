void RegisterMissionHostClasses();
void RegisterMissionScriptingClasses();
void RegisterPatrolClasses();
void RegisterMissionSessionLines();

void RegisterMissionClasses() {
    RegisterMissionHostClasses();
    RegisterMissionScriptingClasses();
    RegisterPatrolClasses();
    RegisterMissionSessionLines();
}
