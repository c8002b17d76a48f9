#pragma once

#include "engine/core/PerRun.h"
#include "engine/scene/Component.h"

class TextLabel;

// What testers see of the server in the corner of the screen while the developer menu's switch is on.
class BackEndDebug final : public Component {
public:
    static void Describe(Fields<BackEndDebug>& f);
    static bool& ShowBackEndDebug() { return PerRun<Switch>().on; }

    void OnFirstFrame() override;
    void OnFrame(float dt) override;

private:
    struct Switch {
        bool on = false;
    };

    Ref<TextLabel> m_label;
};
