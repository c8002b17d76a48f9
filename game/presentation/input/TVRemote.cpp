#include "game/presentation/input/TVRemote.h"

#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/render/Screen.h"

namespace {

constexpr int kFramesOfBeginning = 2;

Vec2 PadToScreen(Vec2 onPad) {
    return Vec2(Math::InverseLerp(1, -1, onPad.y), Math::InverseLerp(-1, 1, onPad.x)) * Screen::Size();
}

}  // namespace

void TVRemoteInteraction::Describe(Fields<TVRemoteInteraction>& f) { f.Base<Component>(); }

void AbsoluteTouchPad::Describe(Fields<AbsoluteTouchPad>& f) { f.Base<TVRemoteInteraction>(); }

void AbsoluteTouchPad::OnCreated() {
    ControllerInput& remote = ControllerInput::Instance();
    remote.touchStarted.Listen(*this, [this] {
        phase = TouchPhase::Began;
        m_startCount = 0;
    });
    remote.touched.Listen(*this, [this](Vec2 onPad) { OnTouch(onPad); });
    remote.touchEnded.Listen(*this, [this] {
        phase = TouchPhase::Ended;
        m_hasSample = false;
    });
}

void AbsoluteTouchPad::OnTouch(Vec2 onPad) {
    if (!m_hasSample) {
        m_hasSample = true;  // the first moves nothing
        return;
    }
    m_touchPosition = PadToScreen(onPad);
    m_touchPositionWithDeadZone = PadToScreen(onPad * kDeadZoneMultiplier);
    if (phase == TouchPhase::Stationary) phase = TouchPhase::Moved;
    m_hasMoved = true;
}

void AbsoluteTouchPad::OnLateFrame(float) {
    if (phase == TouchPhase::Began && ++m_startCount >= kFramesOfBeginning) phase = TouchPhase::Stationary;
    if (phase == TouchPhase::Moved && !m_hasMoved) phase = TouchPhase::Stationary;
    m_hasMoved = false;
}

void TVRemoteButtonListener::Describe(Fields<TVRemoteButtonListener>& f) { f.Base<TVRemoteInteraction>(); }

Vec2 TVRemoteButtonListener::position() const {
    const AbsoluteTouchPad* pad = AbsoluteTouchPad::Instance();
    return pad ? pad->position() : Vec2();
}

void TVRemoteButtonListener::OnCreated() {
    ControllerInput& remote = ControllerInput::Instance();
    remote.clickStarted.Listen(*this, [this](ControllerInput::Button button) { OnClickStart(button); });
    remote.clickEnded.Listen(*this, [this](ControllerInput::Button button) { OnClickEnd(button); });
}

void TVRemoteButtonListener::OnClickStart(ControllerInput::Button button) {
    using enum ControllerInput::Button;
    if (m_press || (button != A && button != X)) return;
    m_press = Press{button};
    (button == A ? OnAButtonDown : OnXButtonDown).Emit();
}

void TVRemoteButtonListener::OnFrame(float) {
    if (!IsQuickPressOfA()) return;
    m_press->tapTime += Time::UnscaledDelta();
    if (!IsQuickPressOfA()) OnAButtonLongClick.Emit();
}

void TVRemoteButtonListener::OnClickEnd(ControllerInput::Button button) {
    if (!m_press || m_press->button != button) return;
    if (IsQuickPressOfA()) OnAButtonQuickClick.Emit();
    m_press.reset();
}

bool TVRemoteButtonListener::IsQuickPressOfA() const {
    return m_press && m_press->button == ControllerInput::Button::A && m_press->tapTime < QUICK_TAP_TIME_THRESHOLD;
}

void TVRemoteTouchpadListener::Describe(Fields<TVRemoteTouchpadListener>& f) { f.Base<TVRemoteInteraction>(); }

bool TVRemoteTouchpadListener::isReleased() const {
    const AbsoluteTouchPad* pad = AbsoluteTouchPad::Instance();
    return !pad || pad->isReleased();
}

bool TVRemoteTouchpadListener::isAnyButtonDown() const {
    const AbsoluteTouchPad* pad = AbsoluteTouchPad::Instance();
    return pad && pad->phase != TouchPhase::Ended && pad->phase != TouchPhase::Canceled;
}

Vec2 TVRemoteTouchpadListener::position() const {
    const AbsoluteTouchPad* pad = AbsoluteTouchPad::Instance();
    return pad ? pad->positionWithDeadZone() : Vec2();
}
