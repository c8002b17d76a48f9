/*
 * Holds this platform's device detection and the adapter that presents it as an IControlsState.
 * WindowsControlsManager writes the Devices record; ControlsManager_Android has no state of its
 * own and looks the record up at the time of the question, so it works before a manager exists and
 * follows it afterwards. TVOSControlsManager shares nothing with them.
 */
#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "game/ui/input/IControlsState.h"

namespace ZR {

// Watches which devices there are, and turns the held space bar into a zoom.
class WindowsControlsManager final : public Component {
public:
    // LargeTouchscreenDevice is the only mode in which touch and mouse with keyboard are supported
    // together.
    enum class EmulationMode { NoEmulation, Desktop_NoTouch, LargeTouchscreenDevice, Phone };
    enum class PointerKind { Touch, Pen, Mouse };

    // These defaults are also the answers while there is no manager, with Unknown where nothing
    // has been detected yet.
    struct Devices {
        InputMethod m_currentInputMethod = InputMethod::Default;
        // Also raised by the first real touch, if the check at creation found no screen.
        bool m_touchAvailable = false;
        bool m_touchInUse = false;
        // Polled anew each frame, so it can fall back to false, unlike m_keyboardPresent.
        bool m_mousePresent = false;
        bool m_mouseInUse = false;
        // Changed only by UpdateEmulationState; a pen press raises m_stylusPresent instead.
        bool m_stylusSupported = false;
        MaybeBool m_stylusPresent = MaybeBool::Unknown;
        bool m_stylusInUse = false;
        MaybeBool m_keyboardPresent = MaybeBool::Unknown;
        bool m_mouseKeyboardSupported = false;
    };

    static void Describe(Fields<WindowsControlsManager>& f);
    static constexpr int kStepOrder = -100;  // a press is known for a finger's or the mouse's before anything aims
    static WindowsControlsManager* Instance() { return s_instance; }
    // With a manager this refers to its live record, so copy a value that must not change with the
    // next frame.
    static const Devices& Seen();  // nothing, while there is no manager

    static bool TouchPressureActive() { return false; }
    float NormalisedZoomAmount() const { return m_zoomFactor; }
    static std::string GetInputStateString() { return {}; }

    // OnFrame reports Touch or Mouse but never Pen, so a pen counts only when a caller reports it,
    // and until the next touch or hover.
    void WindowsInputPressed(PointerKind kind);  // it sees fingers and the mouse by itself
    // Call it after changing m_emulationMode or m_emulateStylusSupported, which have no effect on
    // the record by themselves.
    void UpdateEmulationState();
    // Each call adds the frame's time, and OnFrame may already have made one, so a second in the
    // same frame would count the time twice.
    void UpdateKeyboardZoom();
    void PeriodicUpdate() {}

    void OnCreated() override;
    void OnFrame(float dt) override;

    // What UpdateEmulationState pretends to be.
    EmulationMode m_emulationMode = EmulationMode::NoEmulation;
    bool m_emulateStylusSupported = false;
    PointerKind m_emulatedInputType = PointerKind::Mouse;

private:
    void EmulateSingleInput(InputMethod method);

    static inline Ref<WindowsControlsManager> s_instance;

    // At 2, one second of holding gives a factor of 0.5.
    float m_timeToFullZoom = 1;  // seconds

    Devices m_devices;
    // Keeps growing after the full zoom is reached, and returns to 0 when the key is up.
    float m_zoomHoldTime = 0;  // seconds
    float m_zoomFactor = 0;    // 0 to 1
};

// This platform's answers: what the WindowsControlsManager has seen.
class ControlsManager_Android : public IControlsState {
public:
    InputMethod CurrentInputMethod() const override { return Seen().m_currentInputMethod; }
    bool TouchSupported() const override { return Seen().m_touchAvailable; }
    bool TouchInUse() const override { return Seen().m_touchInUse; }
    bool TouchPressureActive() const override { return WindowsControlsManager::TouchPressureActive(); }
    // Concerns zoom by touch pressure only; the space bar's zoom is read from
    // NormalisedZoomAmount.
    bool ZoomIsAvailable() const override { return TouchPressureActive(); }
    bool MouseKeyboardSupported() const override { return Seen().m_mouseKeyboardSupported; }
    bool MousePresent() const override { return Seen().m_mousePresent; }
    bool MouseInUse() const override { return Seen().m_mouseInUse; }
    bool VirtualMouseRequired() const override { return false; }
    MaybeBool KeyboardPresent() const override { return Seen().m_keyboardPresent; }
    bool StylusSupported() const override { return Seen().m_stylusSupported; }
    bool StylusInUse() const override { return Seen().m_stylusInUse; }
    MaybeBool StylusPresent() const override { return Seen().m_stylusPresent; }

private:
    static const WindowsControlsManager::Devices& Seen() { return WindowsControlsManager::Seen(); }
};

// A television's counterpart, whose remote counts as touch. Nothing asks it on this platform.
class TVOSControlsManager final : public Component {
public:
    static void Describe(Fields<TVOSControlsManager>& f);
    static TVOSControlsManager* Instance() { return s_instance; }

    static InputMethod CurrentInputMethod() { return InputMethod::Touch; }
    bool TouchSupported() const { return m_touchAvailable; }
    // Use is not tracked here: an available touch device counts as in use.
    bool TouchInUse() const { return m_touchAvailable; }
    static bool TouchPressureActive() { return false; }
    static std::string GetInputStateString() { return {}; }

    void OnCreated() override;

private:
    static inline Ref<TVOSControlsManager> s_instance;

    bool m_touchAvailable = false;
};

}  // namespace ZR
