#include "game/screens/mission/map/MissionIcons.h"

#include "engine/canvas/Sprite.h"
#include "engine/data/Fields.h"

void MissionIcons::Describe(Fields<MissionIcons>& f) {
    f.Base<Component>();
    FIELD(m_sprites);
}

std::shared_ptr<Sprite> MissionIcons::GetSprite(SpriteID id) const {
    return static_cast<size_t>(id) < m_sprites.size() ? m_sprites[static_cast<size_t>(id)] : nullptr;
}

std::shared_ptr<Sprite> MissionIcons::GetSprite(std::string_view name) const {
    const std::optional<SpriteID> id = EnumFromName<SpriteID>(name);
    return id ? GetSprite(*id) : nullptr;
}
