#pragma once

#include <memory>
#include <vector>

#include "engine/scene/Component.h"
#include "game/foundation/text/ZRLanguages.h"

class Sprite;

// Gives the Image on its object the current language's picture, once; without one the image stays as it is.
class ZRLanguageImageSelector : public Component {
public:
    struct LocalisedImage {
        static void Describe(Fields<LocalisedImage>& f);

        ZRLanguage lang = ZRLanguage::None;
        std::shared_ptr<Sprite> image;
    };

    static void Describe(Fields<ZRLanguageImageSelector>& f);
    void OnFirstFrame() override;

    std::vector<LocalisedImage> localisedImages;
};
