#pragma once

#include "engine/core/EnumNames.h"
#include "engine/scene/Component.h"
#include "game/items/Forward.h"

class TextLabel;
class UIRect;

// A panel that tells all about one item, as high as its text.
class ItemInfoPanel final : public Component {
public:
    static constexpr float kFrameMargin = 32;  // canvas units, around the text

    static void Describe(Fields<ItemInfoPanel>& f);

    void ShowItem(const ItemPtr& item);

private:
    Ref<UIRect> m_frame;
    Ref<TextLabel> m_text;
};

// The same with a title, and for a slot that is still empty.
class WargearItemInfoPanel final : public Component {
public:
    enum class TitleModes { SlotName, Equipped, Selected };
    friend ENUM_NAMES(TitleModes, SlotName, Equipped, Selected);

    static void Describe(Fields<WargearItemInfoPanel>& f);

    void ShowItem(const ItemPtr& item, TitleModes titleMode);  // none: the carapace weapon that is yet to be won
    void ShowEmpty();
    const ItemPtr& GetShownItem() const { return m_shownItem; }

private:
    void UpdateBounds();

    Ref<UIRect> m_frame;
    Ref<TextLabel> m_text;
    Ref<TextLabel> m_title;  // may be none

    ItemPtr m_shownItem;
};
