#pragma once

#include "engine/core/PerRun.h"
#include "engine/core/Signal.h"
#include "engine/math/Math.h"

// What a television's remote control reports: its small touch pad and its buttons. A desktop has none to feed it.
class ControllerInput {
public:
    enum class Button { A, B, X, Y };

    static ControllerInput& Instance() { return PerRun<ControllerInput>(); }

    Signal<> touchStarted;
    Signal<Vec2> touched;  // with each sample; both axes run from -1 to 1
    Signal<> touchEnded;
    Signal<Button> clickStarted;
    Signal<Button> clickEnded;
};
