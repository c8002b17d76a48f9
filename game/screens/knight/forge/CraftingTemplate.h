#pragma once

#include "engine/scene/Component.h"
#include "game/items/ItemEnums.h"

class Image;
class TextLabel;
class ZRUIScreenButton;

// A button for one kind of wargear that the forge can make, with the item of that kind that the knight wears.
class CraftingTemplate final : public Component {
public:
    static void Describe(Fields<CraftingTemplate>& f);

    void SetSubType(ItemSubType subType) { m_wargearDefIndex = subType; }
    ItemSubType GetSubType() const { return m_wargearDefIndex; }
    void Refresh(ItemSlot filter);  // None: every kind can be chosen
    void OnPressed();
    bool IsAvailable() const;
    float GetCentreIfUnlocked() const;  // of its place in the row; 0 when it cannot be chosen

private:
    void ShowEquippedItem();

    ItemSubType m_wargearDefIndex = ItemSubType::None;
    Ref<Image> m_iconImageBG, m_iconImage;
    Ref<SceneObject> m_lockedImage;
    Ref<ZRUIScreenButton> m_button;
    Ref<TextLabel> m_typeText;
    Ref<Image> m_equippedItemIconBG, m_equippedItemIcon;
    Ref<TextLabel> m_gearScoreText;

    bool m_locked = false;
    bool m_available = false;
};
