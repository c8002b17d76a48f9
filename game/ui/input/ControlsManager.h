#pragma once

#include "engine/core/EnumNames.h"
#include "engine/core/PerRun.h"

enum class InputMethod { Default, Touch, Mouse, Stylus };
ENUM_NAMES(InputMethod, Default, Touch, Mouse, Stylus);

namespace ZR {

// Which kind of input the player is using. Nothing watches the devices yet.
class ControlsManager {
public:
    static InputMethod CurrentInputMethod() { return PerRun<ControlsManager>().m_currentInputMethod; }
    static void SetCurrentInputMethod(InputMethod method) { PerRun<ControlsManager>().m_currentInputMethod = method; }

private:
    InputMethod m_currentInputMethod = InputMethod::Default;
};

}  // namespace ZR
