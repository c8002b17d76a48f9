/*
 * Registers the label and field classes and the loader for ".font" assets.
 */
#include "engine/data/ClassRegistry.h"
#include "engine/text/Font.h"
#include "engine/text/TextField.h"
#include "engine/text/TextLabel.h"

void RegisterTextClasses() {
    ClassRegistry::Add<TextLabel>();
    ClassRegistry::Add<TextField>();
    Assets::AddLoader<Font>(".font", Font::Load);
}
