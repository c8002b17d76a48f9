#pragma once

#include <vector>
#include "engine/core/EnumNames.h"
#include "engine/scene/Component.h"

class UIRect;

// Spreads the shown buttons of a bar over its width. None gets more than a third, unless two are stretched.
class UIButtonBarLayout : public Component {
public:
    enum class OneButtonAlignment { Left, Right, Center };
    friend ENUM_NAMES(OneButtonAlignment, Left, Right, Center);
    enum class TwoButtonAlignment { Left, Right, Center, Split, Stretch };
    friend ENUM_NAMES(TwoButtonAlignment, Left, Right, Center, Split, Stretch);

    static void Describe(Fields<UIButtonBarLayout>& f);

    void Refresh();
    void OnLateFrame(float) override { Refresh(); }

private:
    float ShareOfSpareBefore(size_t buttons) const;

    OneButtonAlignment m_oneButtonAlign = OneButtonAlignment::Center;
    TwoButtonAlignment m_twoButtonAlign = TwoButtonAlignment::Center;

    std::vector<Ref<UIRect>> m_rects;
};
