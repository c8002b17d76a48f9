/*
 * Looks up the current language in a list of pictures and sets the match on a neighbouring Image.
 */
#include "game/foundation/text/ZRLanguageImageSelector.h"

#include <algorithm>

#include "engine/canvas/Image.h"
#include "engine/canvas/Sprite.h"
#include "engine/data/Fields.h"

void ZRLanguageImageSelector::LocalisedImage::Describe(Fields<LocalisedImage>& f) {
    FIELD(lang);
    FIELD(image);
}

void ZRLanguageImageSelector::Describe(Fields<ZRLanguageImageSelector>& f) {
    f.Base<Component>();
    FIELD(localisedImages);
}

void ZRLanguageImageSelector::OnFirstFrame() {
    // The first matching entry wins. ZRLanguages must be initialised by now, or the entry for
    // en_GB is taken.
    const auto entry = std::ranges::find(localisedImages, ZRLanguages::GetCurrentLanguage(), &LocalisedImage::lang);
    Image* image = Object().Get<Image>();
    if (image && entry != localisedImages.end()) image->SetSprite(entry->image);
}
