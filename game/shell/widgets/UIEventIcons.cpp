/*
 * Finds the sprite for an event's ID in a list loaded through the registry, with the entry
 * "default" as the fallback.
 */
#include "game/shell/widgets/UIEventIcons.h"

#include <fmt/format.h>
#include <algorithm>

#include "engine/canvas/Sprite.h"
#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "game/foundation/data/Registry.h"

void UIEventIcons::EventIconRefMap::Describe(Fields<EventIconRefMap>& f) {
    FIELD(ID);
    FIELD(Sprite);
}

void UIEventIcons::Describe(Fields<UIEventIcons>& f) {
    f.Base<DataAsset>();
    FIELD(m_eventIconRefs);
}

const UIEventIcons& UIEventIcons::GetInstance() { return LoadRegistry<UIEventIcons>("UIEventIcons"); }

std::shared_ptr<Sprite> UIEventIcons::GetSpriteFromRef(std::string_view spriteID) const {
    // The IDs are tried in this order and the first entry found decides, even if its sprite is
    // empty. The error is logged only when neither ID has an entry.
    for (const std::string_view id : {spriteID, std::string_view("default")})
        if (const auto found = std::ranges::find(m_eventIconRefs, id, &EventIconRefMap::ID);
            found != m_eventIconRefs.end())
            return found->Sprite;
    Log::Error(fmt::format("UIEventIcons: there is neither '{}' nor a default", spriteID));
    return nullptr;
}
