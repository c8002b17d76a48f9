#pragma once

#include <string_view>
#include <vector>

#include "engine/scene/Component.h"
#include "game/items/Forward.h"

class Image;
class TextLabel;

// What the selected mission asks of one slot: a kind of item and its gear score, or another, or another.
class WargearRequirements : public Component {
public:
    static constexpr std::string_view GEAR_ICON_CODE = "<sprite=8>";

    static void Describe(Fields<WargearRequirements>& f);

    // Whether it shows requirements that the item fails.
    bool Refresh(const ItemPtr& item);

protected:
    Ref<TextLabel> m_requiresText;

private:
    // A place for each condition.
    std::vector<Ref<Image>> m_iconBGs;
    std::vector<Ref<Image>> m_icons;
    std::vector<Ref<TextLabel>> m_gearScoreTexts;
    std::vector<Ref<SceneObject>> m_orSeparators;  // between two places
};
