void RegisterGameServerClasses();

void RegisterOnlineClasses() { RegisterGameServerClasses(); }
