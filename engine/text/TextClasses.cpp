#include "engine/data/ClassRegistry.h"
#include "engine/text/Font.h"
#include "engine/text/TextLabel.h"

void RegisterTextClasses() {
    ClassRegistry::Add<TextLabel>();
    Assets::AddLoader<Font>(".font", Font::Load);
}
