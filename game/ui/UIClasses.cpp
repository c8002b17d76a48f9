// Registers the classes of the user interface by calling one function for each group of them in
// turn.
void RegisterActionClasses();
void RegisterControlsClasses();
void RegisterDialogClasses();
void RegisterScreenClasses();
void RegisterTutorialClasses();
void RegisterUIWidgetClasses();

void RegisterUIClasses() {
    RegisterActionClasses();
    RegisterControlsClasses();
    RegisterDialogClasses();
    RegisterScreenClasses();
    RegisterTutorialClasses();
    RegisterUIWidgetClasses();
}
