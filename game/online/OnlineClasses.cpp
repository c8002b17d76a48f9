void RegisterCallClasses();
void RegisterFacadeClasses();
void RegisterGameServerClasses();

void RegisterOnlineClasses() {
    RegisterCallClasses();
    RegisterFacadeClasses();
    RegisterGameServerClasses();
}
