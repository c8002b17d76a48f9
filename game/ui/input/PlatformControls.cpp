/*
 * Records which input devices exist and which one was used last, in the Devices that
 * ControlsManager_Android reads. OnFrame polls the hardware first and then reports a touch or
 * mouse to WindowsInputPressed, which keeps the three in-use flags exclusive. The emulation writes
 * to the same record, so real input in a later frame can overwrite parts of it.
 */
#include "game/ui/input/PlatformControls.h"

#include <algorithm>

#include "engine/data/Fields.h"
#include "engine/input/Input.h"
#include "game/foundation/runtime/RealTime.h"
#include "game/mission/host/Game.h"
#include "game/player/PlayerWeaponControl.h"

namespace ZR {

void WindowsControlsManager::Describe(Fields<WindowsControlsManager>& f) {
    f.Base<Component>();
    FIELD(m_timeToFullZoom);
}

const WindowsControlsManager::Devices& WindowsControlsManager::Seen() {
    static constexpr Devices kNothing;
    return s_instance ? s_instance->m_devices : kNothing;
}

void WindowsControlsManager::OnCreated() {
    s_instance = this;
    // A touch screen counts as in use before the first press, though the current method stays
    // Default until then.
    m_devices.m_touchAvailable = m_devices.m_touchInUse = Input::HasTouchScreen();
}

void WindowsControlsManager::OnFrame(float) {
    // Only ever raised: once seen, a keyboard stays present.
    if (Input::IsAnythingHeld()) m_devices.m_keyboardPresent = MaybeBool::True;
    m_devices.m_mousePresent = Input::HasMouse();
    // all_of is true for an empty list, so without touches the hover decides. One real finger
    // among touches made by the mouse is enough for Touch; with neither touch nor hover the last
    // kind stays.
    if (!std::ranges::all_of(Input::Touches(), &Touch::fromMouse))
        WindowsInputPressed(PointerKind::Touch);
    else if (!Input::Touches().empty() || Input::IsHovering())
        WindowsInputPressed(PointerKind::Mouse);
    if (Game::GetWalker() && PlayerWeaponControl::GetInstance().m_playerZoomingAllowed) UpdateKeyboardZoom();
}

void WindowsControlsManager::UpdateKeyboardZoom() {
    // Letting go drops the zoom to 0 at once. With m_timeToFullZoom at 1, a quarter of a second
    // gives a factor of 0.25.
    m_zoomHoldTime = Input::IsHeld(Key::Space) ? m_zoomHoldTime + RealTime::deltaTime() : 0;
    m_zoomFactor = Math::InverseLerp(0, m_timeToFullZoom, m_zoomHoldTime);
}

void WindowsControlsManager::WindowsInputPressed(PointerKind kind) {
    m_devices.m_touchInUse = kind == PointerKind::Touch;
    m_devices.m_stylusInUse = kind == PointerKind::Pen;
    m_devices.m_mouseInUse = kind == PointerKind::Mouse;
    switch (kind) {
    case PointerKind::Touch:
        m_devices.m_touchAvailable = true;
        m_devices.m_currentInputMethod = InputMethod::Touch;
        break;
    case PointerKind::Pen:
        m_devices.m_stylusPresent = MaybeBool::True;
        m_devices.m_currentInputMethod = InputMethod::Stylus;
        break;
    case PointerKind::Mouse:
        // OnFrame has polled the mouse just before, so one in use counts as present even if the
        // poll missed it.
        m_devices.m_mousePresent = true;
        m_devices.m_currentInputMethod = InputMethod::Mouse;
        break;
    }
}

void WindowsControlsManager::UpdateEmulationState() {
    switch (m_emulationMode) {
    case EmulationMode::NoEmulation:
    case EmulationMode::Desktop_NoTouch: return EmulateSingleInput(InputMethod::Mouse);
    case EmulationMode::Phone: return EmulateSingleInput(InputMethod::Touch);
    case EmulationMode::LargeTouchscreenDevice:
        m_devices.m_touchAvailable = m_devices.m_mouseKeyboardSupported = true;
        m_devices.m_stylusSupported = m_emulateStylusSupported;
        if (m_emulateStylusSupported) return;
        // Without stylus support, the emulated pointer and the current method move from pen to
        // touch; a mouse stays as it was.
        if (m_emulatedInputType == PointerKind::Pen) m_emulatedInputType = PointerKind::Touch;
        if (m_devices.m_currentInputMethod == InputMethod::Stylus) m_devices.m_currentInputMethod = InputMethod::Touch;
        return;
    }
}

void WindowsControlsManager::EmulateSingleInput(InputMethod method) {
    const bool touch = method == InputMethod::Touch;
    m_devices.m_currentInputMethod = method;
    m_devices.m_touchAvailable = touch;
    m_devices.m_mouseKeyboardSupported = !touch;
    m_devices.m_touchInUse = m_devices.m_stylusSupported = m_devices.m_stylusInUse = false;
    // This also drops the caller's choice, so it must be set again before LargeTouchscreenDevice
    // can have a stylus.
    m_emulateStylusSupported = false;
    m_emulatedInputType = touch ? PointerKind::Touch : PointerKind::Mouse;
}

void TVOSControlsManager::Describe(Fields<TVOSControlsManager>& f) { f.Base<Component>(); }

void TVOSControlsManager::OnCreated() {
    s_instance = this;
    // Asked once; a touch screen that appears later goes unnoticed.
    m_touchAvailable = Input::HasTouchScreen();
}

}  // namespace ZR
