#pragma once

#include <string>

#include "engine/scene/Component.h"

// A sign that is shown for missions with a certain challenge.
class UIObjective final : public Component {
public:
    static void Describe(Fields<UIObjective>& f);

    void Refresh();
    void Select() {}

private:
    std::string m_objective;  // the challenge's ID
};
