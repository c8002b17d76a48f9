#pragma once

#include <array>
#include <memory>
#include <string_view>

#include "engine/core/EnumNames.h"
#include "engine/scene/Component.h"

class Sprite;

// The icons of challenges, by the challenge's ID.
class MissionIcons final : public Component {
public:
    enum class SpriteID {
        UnfilledStar,
        FilledStar,
        FilledStar_All,
        Story,
        Time,
        Kill,
        Destroy,
        Assassinate,
        Escort,
        Protect,
        HardMode,
        Patrol,
        Count
    };
    friend ENUM_NAMES(SpriteID, UnfilledStar, FilledStar, FilledStar_All, Story, Time, Kill, Destroy, Assassinate,
                      Escort, Protect, HardMode, Patrol);

    static void Describe(Fields<MissionIcons>& f);

    std::shared_ptr<Sprite> GetSprite(SpriteID id) const;
    std::shared_ptr<Sprite> GetSprite(std::string_view name) const;  // none for what is no member

private:
    std::array<std::shared_ptr<Sprite>, static_cast<size_t>(SpriteID::Count)> m_sprites;
};
