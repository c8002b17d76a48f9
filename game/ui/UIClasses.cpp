void RegisterActionClasses();
void RegisterScreenClasses();
void RegisterControlsClasses();
void RegisterUIWidgetClasses();
void RegisterDialogClasses();
void RegisterTutorialClasses();
void RegisterAccentClasses();

void RegisterUIClasses() {
    RegisterControlsClasses();
    RegisterUIWidgetClasses();
    RegisterDialogClasses();
    RegisterTutorialClasses();
    RegisterAccentClasses();
    RegisterScreenClasses();
    RegisterActionClasses();
}
