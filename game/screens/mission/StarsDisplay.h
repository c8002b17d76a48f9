#pragma once

#include "engine/scene/Component.h"

class TextLabel;

// How many stars the player has won in all.
class StarsDisplay final : public Component {
public:
    static void Describe(Fields<StarsDisplay>& f);

    void Refresh();

private:
    Ref<TextLabel> m_numberText;
};
