#include <fmt/format.h>

#include <algorithm>

#include "engine/canvas/Image.h"
#include "engine/canvas/Sprite.h"
#include "engine/input/Input.h"
#include "engine/render/Screen.h"
#include "engine/scene/SceneObject.h"
#include "engine/session/MouseHand.h"
#include "engine/session/Onlooker.h"
#include "engine/session/Session.h"
#include "engine/session/SessionTable.h"
#include "game/hud/HUDThreatIndicator.h"

namespace hud_session_lines {
namespace {

// What the pictures of hud/Gesture on the screen show.
struct ShownGesture {
    std::vector<Vec2> places;
    std::optional<MouseButton> button;  // none: a finger at each place

    void Press(bool down) const {
        if (button) {
            MouseHand::Move(places.front());
            return MouseHand::Set(*button, down);
        }
        for (int finger = 0; finger < std::ssize(places); ++finger)
            down ? InputFeed::SetFinger(finger, places[finger]) : InputFeed::LiftFinger(finger);
    }
};

ShownGesture LookForGesture() {
    ShownGesture gesture;
    for (const SceneObject* object : Onlooker::Targets("Hand")) {
        const Image* hand = object->Get<Image>();
        if (!hand || !hand->IsRunning() || !hand->GetSprite()) continue;
        // The hand bobs in its parent, above the place that it means.
        gesture.places.push_back(UIRect::Of(*object->Parent()->Parent()).LocalToScreen({}));
        const std::string& picture = hand->GetSprite()->AssetName();
        if (picture == "MouseLeft") gesture.button = MouseButton::Left;
        if (picture == "MouseRight") gesture.button = MouseButton::Right;
    }
    return gesture;
}

void FollowTheHand(Session& session, const SessionArguments& line) {
    constexpr float kTapTime = 0.08f;  // seconds
    const ShownGesture gesture = LookForGesture();
    if (gesture.places.empty()) session.Fail("no gesture is shown");
    for (int tapsLeft = static_cast<int>(line.Number(1, 1)); tapsLeft > 0; --tapsLeft) {
        gesture.Press(true);
        session.Play(tapsLeft > 1 ? kTapTime : line.Number(0));
        gesture.Press(false);
        session.Play(kTapTime);
    }
}

bool WarnsInPlainSight(const HUDThreatIndicator* ring) {
    constexpr float kFadedIn = 0.75f;  // of its timer
    if (!ring || ring->IsMelee() || !ring->IsRunningOrHolding() || ring->GetTimerValue() > kFadedIn) return false;
    const Vec3 place = ring->GetScreenPos();
    return place.z > 0 && Screen::Area().Contains(Vec2(place));
}

Finding CheckRings(Session&, const SessionArguments& line) {
    const auto count = std::ranges::count_if(HUDThreatIndicator::ActiveInstances(), WarnsInPlainSight);
    return {count >= (line.Has(0) ? line.Int(0) : 1), fmt::format("there are {}", count)};
}

}  // namespace
}  // namespace hud_session_lines

void RegisterHUDSessionLines() {
    SessionTable::AddAction("follow the hand #SECONDS [#TAPS]", hud_session_lines::FollowTheHand);
    SessionTable::AddCheck("rings [#COUNT]", hud_session_lines::CheckRings);
}
