#include "engine/data/ClassRegistry.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/ScrollArea.h"
#include "engine/widgets/ScrollBar.h"
#include "engine/widgets/Slider.h"
#include "engine/widgets/Toggle.h"

void RegisterWidgetClasses() {
    ClassRegistry::Add<Selectable>();
    ClassRegistry::Add<Button>();
    ClassRegistry::Add<Toggle>();
    ClassRegistry::Add<ToggleGroup>();
    ClassRegistry::Add<Slider>();
    ClassRegistry::Add<ScrollBar>();
    ClassRegistry::Add<ScrollArea>();
}
