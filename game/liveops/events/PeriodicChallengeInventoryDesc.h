#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "engine/math/Color.h"
#include "engine/scene/Component.h"

class Image;
class InventoryItem;
class RawImage;
class Sprite;
class TextLabel;

// One weapon of the knight that fights in an event.
class PeriodicChallengeLoadoutItem final : public Component {
public:
    static void Describe(Fields<PeriodicChallengeLoadoutItem>& f);

    void Show(const InventoryItem* item);  // none hides it

private:
    Ref<TextLabel> m_text;
    Ref<Image> m_mainIcon, m_glowIcon;
};

// A line that names a weapon of an event's own knight.
class PeriodicChallengeInventoryDescListItem final : public Component {
public:
    static void Describe(Fields<PeriodicChallengeInventoryDescListItem>& f);

    void Init(std::shared_ptr<Sprite> picture, std::string_view name, int gearScore, Color quality);

private:
    Ref<Image> m_icon;
    Ref<TextLabel> m_descriptionText;
};

// The knight that the active event lends the player: who it is, its paint and its four weapons.
class PeriodicChallengeInventoryDesc final : public Component {
public:
    static void Describe(Fields<PeriodicChallengeInventoryDesc>& f);

    void Init();

private:
    Ref<RawImage> m_liveryPicture;
    Ref<TextLabel> m_introText;
    std::vector<std::shared_ptr<Sprite>> m_itemSubTypeSprites;  // by ItemSubType
    Ref<PeriodicChallengeInventoryDescListItem> m_gun, m_cannon, m_carapace, m_melee;
};
