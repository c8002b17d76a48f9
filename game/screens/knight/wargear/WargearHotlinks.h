#pragma once

#include <memory>
#include <vector>

#include "game/items/Forward.h"
#include "game/items/look/WargearHotlinksBase.h"

class Image;
class Sprite;
class TextLabel;

// Warns of a slot whose item is too weak for the selected mission, with the easiest way to meet what it asks.
class WargearItemWarning final : public Component {
public:
    static void Describe(Fields<WargearItemWarning>& f);

    bool Refresh(const ItemPtr& item);  // false when the item is good enough

private:
    Ref<Image> m_iconBG, m_icon;
    Ref<TextLabel> m_gearScoreText;
};

// Links to the forge: to a new item for the slot, and to the one that is cheapest to upgrade.
class WargearHotlinks final : public WargearHotlinksBase {
public:
    static void Describe(Fields<WargearHotlinks>& f);

    void Refresh(ItemSlot selectedSlot) override;

private:
    Ref<TextLabel> m_doOneOfTheseText;
    Ref<SceneObject> m_forgeLink, m_upgradeLink, m_advisorLink;
    Ref<TextLabel> m_forgeText, m_forgeGearScore;
    Ref<Image> m_forgeIconBG, m_forgeIcon;
    Ref<TextLabel> m_upgradeText, m_upgradeGearScore;
    Ref<Image> m_upgradeIconBG, m_upgradeIcon;
};

// Icons of wargear, by sub-type.
class WargearIconList final : public Component {
public:
    using Icon = std::shared_ptr<Sprite>;

    static void Describe(Fields<WargearIconList>& f);

    Icon GetSlotIcon(ItemSubType subType) const { return At(m_slotIcons, subType); }
    Icon GetSlotIconCutout(ItemSubType subType) const { return At(m_slotIconCutouts, subType); }
    Icon GetSmallIcon(ItemSubType subType) const { return At(m_smallIcons, subType); }
    Icon GetSmallIconCutout(ItemSubType subType) const { return At(m_smallIconCutouts, subType); }

private:
    static Icon At(const std::vector<Icon>& icons, ItemSubType subType);

    std::vector<Icon> m_slotIcons, m_slotIconCutouts, m_smallIcons, m_smallIconCutouts;
};
