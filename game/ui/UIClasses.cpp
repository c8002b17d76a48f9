void RegisterActionClasses();
void RegisterScreenClasses();

void RegisterUIClasses() {
    RegisterScreenClasses();
    RegisterActionClasses();
}
