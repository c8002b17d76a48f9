/*
 * Answers questions about input through a state object made on first demand, and switches the
 * pointer's picture. The static accessors fall back on defaults while there is no manager, so
 * callers need not test for one.
 */
#include "game/ui/input/ControlsManager.h"

#include <utility>

#include "engine/data/Fields.h"
#include "engine/platform/Window.h"
#include "engine/render/Texture.h"
#include "game/ui/input/PlatformControls.h"

namespace ZR {

void ControlsManager::ZoomAttributeList::Describe(Fields<ZoomAttributeList>& f) {
    FIELD(m_maxZoom);
    FIELD(m_maxZoomDeltaPerSec);
    FIELD(m_zoomBlurByZoom);
    FIELD(m_zoomBlurNarrowSize);
    FIELD(m_zoomBlurWideSize);
    FIELD(m_zoomBlurMaxIntensity);
}

void ControlsManager::Describe(Fields<ControlsManager>& f) {
    f.Base<Component>();
    FIELD(m_mouseCursorTex);
    FIELD(m_zoomAttributes);
}

const IControlsState& ControlsManager::State() {
    // Even this fallback reports real devices if a WindowsControlsManager exists, because it reads
    // that manager's record.
    static const ControlsManager_Android withoutManager;
    return s_instance ? s_instance->GetStateObject() : withoutManager;
}

const ControlsManager::ZoomAttributeList& ControlsManager::ZoomAttributes() {
    static const ZoomAttributeList withoutManager;
    return s_instance ? s_instance->m_zoomAttributes : withoutManager;
}

// Replaces the previous state object, so a reference taken earlier from GetStateObject is no
// longer valid.
void ControlsManager::Init(std::unique_ptr<IControlsState> state) {
    s_stateObject = state ? std::move(state) : std::make_unique<ControlsManager_Android>();
}

const IControlsState& ControlsManager::GetStateObject() {
    if (!s_stateObject) Init();
    return *s_stateObject;
}

void ControlsManager::OnFrame(float) {
    if (m_updateCursor) RefreshCursor();
}

void ControlsManager::RefreshCursor() { ToggleCursor(GetStateObject().MouseInUse()); }

void ControlsManager::ToggleCursor(bool enabled) {
    constexpr int kHotSpot = 16;  // pixels from the picture's top left
    // The exchange stores the new value and returns the old one, so the window is called only on a
    // change, not in each frame.
    if (std::exchange(m_cursorEnabled, enabled) == enabled) return;
    Window::Instance().SetCursorPicture(enabled ? m_mouseCursorTex.get() : nullptr, kHotSpot, kHotSpot);
}

}  // namespace ZR
