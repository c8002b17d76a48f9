void RegisterCallClasses();
void RegisterFacadeClasses();
void RegisterGameServerClasses();
void RegisterLegacyOnlineClasses();

void RegisterOnlineClasses() {
    RegisterCallClasses();
    RegisterFacadeClasses();
    RegisterGameServerClasses();
    RegisterLegacyOnlineClasses();
}
