#pragma once

#include "engine/scene/Component.h"
#include "game/items/Forward.h"
#include "game/items/ItemEnums.h"

class Image;

// The icon of one crate.
class LostLootItem final : public Component {
public:
    static void Describe(Fields<LostLootItem>& f);
    void SetQuality(ItemQuality quality);

private:
    Ref<Image> m_Image;
};

// A row of the crates that a mission has brought so far, and that giving it up would lose.
class LostLootDisplay final : public Component {
public:
    static void Describe(Fields<LostLootDisplay>& f);
    void Show(ItemList& items);  // sorts them: the best comes last

private:
    void FitCells(int count) const;

    Ref<SceneObject> m_noLootMessage;  // may be none
    Ref<LostLootItem> m_itemTemplate;  // hidden; its copies stand beside it
    int m_limit = 5;                   // icons
    int m_maxSize = 0;                 // canvas units of one icon
    int m_totalWidth = 0;              // canvas units that they share; 0 leaves their size alone
};
