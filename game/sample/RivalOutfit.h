#pragma once

#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "game/items/ItemEnums.h"

class NPCKnight;

// What the opponent of a match wears on its lane of the unit range, where no other player has dressed it.
class RivalOutfit final : public Component {
public:
    static void Describe(Fields<RivalOutfit>& f);

    void PutOn(NPCKnight& knight) const;

private:
    std::string m_livery;  // a special one, of the knight's family
    std::vector<ItemSubType> m_weapons;
};
