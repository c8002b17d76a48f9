void RegisterCallClasses();
void RegisterGameServerClasses();

void RegisterOnlineClasses() {
    RegisterCallClasses();
    RegisterGameServerClasses();
}
