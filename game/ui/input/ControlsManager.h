#pragma once

#include "engine/core/EnumNames.h"
#include "engine/core/PerRun.h"
#include "engine/math/Curve.h"

enum class InputMethod { Default, Touch, Mouse, Stylus };
ENUM_NAMES(InputMethod, Default, Touch, Mouse, Stylus);

namespace ZR {

// Which kind of input the player is using. Nothing watches the devices yet.
class ControlsManager {
public:
    struct ZoomAttributeList {
        float m_maxZoom = 3.5f;
        float m_maxZoomDeltaPerSec = 2;
        Curve m_zoomBlurByZoom;
        float m_zoomBlurNarrowSize = 1;
        float m_zoomBlurWideSize = 2;
        float m_zoomBlurMaxIntensity = 0.9f;
    };

    static const ZoomAttributeList& ZoomAttributes() { return PerRun<ControlsManager>().m_zoomAttributes; }
    static InputMethod CurrentInputMethod() { return PerRun<ControlsManager>().m_currentInputMethod; }
    static void SetCurrentInputMethod(InputMethod method) { PerRun<ControlsManager>().m_currentInputMethod = method; }

private:
    ZoomAttributeList m_zoomAttributes;
    InputMethod m_currentInputMethod = InputMethod::Default;
};

}  // namespace ZR
