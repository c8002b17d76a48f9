#include "game/ui/screens/ZRUICommon.h"

#include "engine/data/Fields.h"
#include "engine/input/PointerEvents.h"
#include "engine/platform/Device.h"
#include "engine/render/Camera.h"
#include "game/presentation/input/ForceTouchProcessor.h"

namespace {

// Dots an inch.
constexpr float kNormalDensity = 300;
constexpr float kHighDensity = 600;

}  // namespace

void ZRUICommon::Describe(Fields<ZRUICommon>& f) {
    f.Base<Component>();
    FIELD(m_UIBackgroundCamera);
    FIELD(m_UIMainCamera);
    FIELD(m_UIDialogCamera);
    FIELD(m_EventSystem);
}

void ZRUICommon::OnFrame(float) {
    if (ForceTouchProcessor::IsPencilInUse() != pencilMode) {
        pencilMode = !pencilMode;
        PointerEvents::SetDragThreshold(pencilMode ? PIXEL_THRESHOLD_PENCIL : PIXEL_THRESHOLD_NORMAL);
    }

    const float dpi = Device::Facts().dotsPerInch;
    if (dpi <= 0 || dpi == m_dpi) return;
    m_dpi = dpi;
    const float density = Math::InverseLerp(kNormalDensity, kHighDensity, dpi);
    PointerEvents::SetDragThreshold(
        std::trunc(Math::Lerp<float>(PIXEL_THRESHOLD_NORMAL, PIXEL_THRESHOLD_HIGHDPI, density)));
}
