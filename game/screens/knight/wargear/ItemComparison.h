#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "game/items/Forward.h"
#include "game/items/ItemStats.h"

class Image;
class ScrollArea;
class TextLabel;
class UIRect;
class ZRUIScreenButton;

// A table that sets two items of a slot against each other, a line for each number.
class ItemComparison final : public Component {
public:
    static void Describe(Fields<ItemComparison>& f);

    void Show(ItemSlot slot, const ItemPtr& item1, const ItemPtr& item2);  // either may be none

    void OnCreated() override;

private:
    struct Side {
        static void Describe(Fields<Side>& f);
        void Show(const ItemPtr& item) const;

        Ref<TextLabel> name;
        Ref<Image> iconBG, icon;
        Ref<TextLabel> column;
    };

    void PlaceScrollView();
    void FillColumns(ItemSlot slot, const ItemPtr& item1, const ItemPtr& item2);
    static std::string ArrowFor(ItemStats::StatID stat, const ItemPtr& item1, const ItemPtr& item2);

    Side m_item1, m_item2;
    Ref<TextLabel> m_headingsColumn, m_arrowsColumn;
    Ref<UIRect> m_scrollArea;
    Ref<ZRUIScreenButton> m_cancelButton;

    Ref<ScrollArea> m_scrollView;  // on the parent of the scroll area
    float m_viewY = 0;
    float m_viewHeight = 0;
};
