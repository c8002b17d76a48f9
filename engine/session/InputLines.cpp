// The lines of a session that stand for a player's hands.
#include <fmt/ranges.h>

#include <algorithm>
#include <cstdlib>

#include "engine/app/Engine.h"
#include "engine/canvas/UIRect.h"
#include "engine/input/Input.h"
#include "engine/platform/Window.h"
#include "engine/render/Screen.h"
#include "engine/scene/SceneObject.h"
#include "engine/session/MouseHand.h"
#include "engine/session/Onlooker.h"
#include "engine/session/Session.h"
#include "engine/session/SessionTable.h"
#include "engine/widgets/ScrollArea.h"

namespace {

constexpr float kUsualDragSeconds = 0.25f;
constexpr float kDragRestSeconds = 0.3f;  // before the finger lifts, so that nothing is flung
constexpr float kUsualSwipeSeconds = 0.1f;
constexpr float kLongestGlideSeconds = 5;

Vec2 ScreenPoint(Session& session, const SessionPoint& point) {
    if (point.target.empty()) {
        const bool inside = Screen::Area().Contains(point.pixels);
        if (!inside) session.Fail(fmt::format("that is off the screen of {} x {}", Screen::Width(), Screen::Height()));
        return {point.pixels.x, std::min(Screen::Height() - point.pixels.y, Screen::Height() - 0.5f)};
    }
    const Onlooker::Aim aim = Onlooker::AimAt(point.target);
    if (!aim.point) session.Fail(aim.whyNot);
    return *aim.point;
}

template <class Control>
Control ControlNamed(Session& session, std::string_view name) {
    if (const std::optional<Control> control = EnumFromName<Control>(name)) return *control;
    session.Fail(fmt::format("there is no {}, only {}", name, fmt::join(NamesOf(Control{}).names, ", ")));
}

void PutFinger(Session& session, int fingerId, Vec2 position, float pressure = 0) {
    InputFeed::SetFinger(fingerId, position, pressure);
    session.PlayFedInput();
}

void LiftFinger(Session& session, int fingerId) {
    InputFeed::LiftFinger(fingerId);
    session.PlayFedInput();
}

// The lowest that "finger" lines have left free, as on a real screen.
int FreeFinger() {
    int fingerId = 0;
    while (Input::FindTouch(fingerId) && !Input::FindTouch(fingerId)->IsOver()) ++fingerId;
    return fingerId;
}

void HoldFinger(Session& session, const SessionPoint& at, float seconds) {
    const int finger = FreeFinger();
    PutFinger(session, finger, ScreenPoint(session, at));
    session.Play(seconds);
    LiftFinger(session, finger);
}

void Stroke(Session& session, const SessionArguments& line, float usualSeconds, float restSeconds) {
    const Vec2 from = ScreenPoint(session, line.Point(0)), to = ScreenPoint(session, line.Point(1));
    const int frames = std::max(1, Engine::Instance().FramesIn(line.Number(2, usualSeconds)));
    const int finger = FreeFinger();
    for (int frame = 0; frame <= frames; ++frame)
        PutFinger(session, finger, Math::Lerp(from, to, static_cast<float>(frame) / frames));
    session.Play(restSeconds);
    LiftFinger(session, finger);
}

template <class Control>
void SwitchControl(Session& session, Control control, bool down) {
    if constexpr (std::is_same_v<Control, MouseButton>)
        MouseHand::Set(control, down);
    else
        InputFeed::Set(control, down);
    session.PlayFedInput();
}

// "key Escape", "key Space 1.5", "key down LeftShift", "key up LeftShift", and the same for the other devices.
template <class Control>
void AddSwitchLines(const std::string& device) {
    SessionTable::AddAction(device + " NAME [#SECONDS]", [](Session& session, const SessionArguments& line) {
        const auto control = ControlNamed<Control>(session, line.Text(0));
        SwitchControl(session, control, true);
        session.Play(line.Number(1));
        SwitchControl(session, control, false);
    });
    for (const bool down : {true, false})
        SessionTable::AddAction(device + (down ? " down NAME" : " up NAME"),
                                [down](Session& session, const SessionArguments& line) {
                                    SwitchControl(session, ControlNamed<Control>(session, line.Text(0)), down);
                                });
}

void ScrollTo(Session& session, const SessionArguments& line) {
    for (SceneObject* target : Onlooker::Targets(line.Text(0))) {
        const Ref<ScrollArea> list = target->GetAbove<ScrollArea>();
        if (!list || !target->Get<UIRect>()) continue;
        list->Reveal(*target->Get<UIRect>());
        session.PlayUntil([&] { return !list || !list->IsMoving(); }, kLongestGlideSeconds);
        return;
    }
    session.Fail("no scroll area holds that name or text");
}

void AddFingerLines() {
    SessionTable::AddAction(
        "tap @TARGET", [](Session& session, const SessionArguments& line) { HoldFinger(session, line.Point(0), 0); });
    SessionTable::AddAction("tap TARGET if reachable", [](Session& session, const SessionArguments& line) {
        if (Onlooker::AimAt(line.Text(0)).point) HoldFinger(session, line.Point(0), 0);
    });
    SessionTable::AddAction("hold @TARGET #SECONDS", [](Session& session, const SessionArguments& line) {
        HoldFinger(session, line.Point(0), line.Number(1));
    });
    SessionTable::AddAction("drag @FROM @TO [#SECONDS]", [](Session& session, const SessionArguments& line) {
        Stroke(session, line, kUsualDragSeconds, kDragRestSeconds);
    });
    SessionTable::AddAction("swipe @FROM @TO [#SECONDS]", [](Session& session, const SessionArguments& line) {
        Stroke(session, line, kUsualSwipeSeconds, 0);
    });
    SessionTable::AddAction("finger #ID at @TARGET [#PRESSURE]", [](Session& session, const SessionArguments& line) {
        PutFinger(session, line.Int(0), ScreenPoint(session, line.Point(1)), line.Number(2));
    });
    SessionTable::AddAction("finger #ID up",
                            [](Session& session, const SessionArguments& line) { LiftFinger(session, line.Int(0)); });
    SessionTable::AddAction("scroll to TARGET", ScrollTo);
    SessionTable::AddCheck("reachable TARGET", [](Session&, const SessionArguments& line) {
        const Onlooker::Aim aim = Onlooker::AimAt(line.Text(0));
        return Finding{aim.point.has_value(), aim.point ? "it can be reached" : aim.whyNot};
    });
}

}  // namespace

void RegisterInputLines() {
    AddFingerLines();
    AddSwitchLines<Key>("key");
    AddSwitchLines<MouseButton>("mouse");
    AddSwitchLines<PadButton>("pad");
    SessionTable::AddAction("mouse at @TARGET", [](Session& session, const SessionArguments& line) {
        MouseHand::Move(ScreenPoint(session, line.Point(0)));
        session.PlayFedInput();
    });
    SessionTable::AddAction("take the real mouse", [](Session& session, const SessionArguments&) {
        if (!Window::Instance().IsShown()) session.Fail("the game has no window");
        if (std::system("command -v xdotool >/dev/null") != 0) session.Fail("xdotool is not installed");
        MouseHand::TakeRealPointer();
    });
    SessionTable::AddAction("wheel #NOTCHES", [](Session& session, const SessionArguments& line) {
        InputFeed::TurnWheel({0, line.Number(0)});
        session.PlayFedInput();
    });
    SessionTable::AddAction("pad axis NAME #VALUE", [](Session& session, const SessionArguments& line) {
        InputFeed::Set(ControlNamed<PadAxis>(session, line.Text(0)), line.Number(1));
        session.PlayFedInput();
    });
    SessionTable::AddAction("type TEXT", [](Session& session, const SessionArguments& line) {
        if (!Input::IsEnteringText()) session.Fail("nothing is waiting for text");
        InputFeed::Type(line.Text(0));
        session.PlayFedInput();
    });
}
