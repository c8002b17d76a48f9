#pragma once

#include <vector>

#include "engine/math/Color.h"
#include "engine/scene/Component.h"
#include "game/foundation/runtime/tweeners/ZRValueTweener.h"

class Image;

// The way to the repair dialog: a gauge of how sound the knight is, with a border that pulses when that is little.
class KnightRepairButton final : public Component {
public:
    static void Describe(Fields<KnightRepairButton>& f);

    static void RepairKnight();

    void OnFirstFrame() override;
    void OnFrame(float dt) override;

private:
    Ref<Image> m_borderBG, m_border;
    Ref<Image> m_fill, m_invertedFill;  // what is sound, and what is not
    std::vector<float> m_divisions;     // rising; integrity below the first has the first colour, and so on
    std::vector<Color> m_colours;       // one more than those

    ZRValueTweener m_inOutAlpha{4, false, false};
    ZRValueTweener m_pulse{8, true, true};
};
