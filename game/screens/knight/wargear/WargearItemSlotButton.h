#pragma once

#include "engine/scene/Component.h"
#include "game/items/Forward.h"
#include "game/items/ItemEnums.h"

class Image;
class TextLabel;
class UINavButton;
class WargearSlotNotification;

// The button of one of the knight's slots: what is worn there, whether it is good enough, and how much is new.
class WargearItemSlotButton final : public Component {
public:
    static void Describe(Fields<WargearItemSlotButton>& f);

    void Refresh(ItemSlot selectedSlot, bool suppressWarnings, bool autoEquipHighlighted);
    ItemSlot GetSlotType() const { return m_slot; }
    void OnPressed();

private:
    void ShowItem(bool warns);
    void ShowEmptySlot();
    void ShowBadge(bool warns, ItemSlot selectedSlot);

    ItemSlot m_slot = ItemSlot::None;
    Ref<Image> m_icon;
    Ref<Image> m_frame;
    Ref<TextLabel> m_gearScoreText;
    Ref<UINavButton> m_button;
    Ref<SceneObject> m_lockedImage;
    Ref<Image> m_pvpFlames;
    Ref<WargearSlotNotification> m_badge;
    Ref<SceneObject> m_strongerInStore;  // an arrow

    ItemPtr m_equippedItem;
};

// The knight as a whole: leads back from a slot.
class WargearOverallSlot final : public Component {
public:
    static void Describe(Fields<WargearOverallSlot>& f);

    void Refresh(bool selected);
    void OnPressed();

private:
    Ref<TextLabel> m_gearRatingText;
    Ref<SceneObject> m_selectedImage;
};
