#pragma once

#include "engine/scene/Component.h"

class TextLabel;

// Shows the name of the player's knight.
class KnightName final : public Component {
public:
    static void Describe(Fields<KnightName>& f);

    void Refresh();
    float GetTextWidth() const;  // canvas units

    void OnFirstFrame() override { Refresh(); }

private:
    Ref<TextLabel> m_text;
};
