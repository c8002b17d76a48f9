#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/Asset.h"

class Sprite;

// The icons that the server's events name, from the asset "UIEventIcons".
class UIEventIcons final : public DataAsset {
public:
    struct EventIconRefMap {
        static void Describe(Fields<EventIconRefMap>& f);

        std::string ID = "ref";
        std::shared_ptr<::Sprite> Sprite;
    };

    static void Describe(Fields<UIEventIcons>& f);
    static const UIEventIcons& GetInstance();

    std::shared_ptr<Sprite> GetSpriteFromRef(std::string_view spriteID) const;  // for an unknown one, "default"

private:
    std::vector<EventIconRefMap> m_eventIconRefs;
};
