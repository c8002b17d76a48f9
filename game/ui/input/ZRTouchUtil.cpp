/*
 * Takes one snapshot of the touches per frame and carries each finger's starting point over from
 * the last one. Update must run before the getters, or they still give the previous frame's
 * touches; further calls in the same frame return at once.
 */
#include "game/ui/input/ZRTouchUtil.h"

#include <array>
#include <utility>

#include "engine/core/PerRun.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "game/ui/input/ZRMouse.h"

namespace {

struct TouchSnapshot {
    // A finger moves up the list when an earlier one lifts, and takes its starting point along.
    void Add(const TouchSnapshot& before, int finger, Vec3 position, bool pressed, bool released) {
        Vec3 initial = position;
        // A finger that has just gone down skips the search, since its ID may have belonged to an
        // earlier touch.
        for (int i = 0; i < before.s_iNumTouches && !pressed; ++i)
            if (before.s_aTouches[i].iFingerID == finger) initial = before.s_aTouches[i].vInitialScreenPos;
        // Nothing checks for room here; Update stops at c_MaxTouches.
        s_aTouches[s_iNumTouches++] = {position, initial, pressed, released, finger};
    }

    int64_t s_iLastUpdateFrame = -1;
    std::array<ZRTouchUtil::Touch, ZRTouchUtil::c_MaxTouches> s_aTouches;
    int s_iNumTouches = 0;
};

}  // namespace

void ZRTouchUtil::Init() {
    // The frame number survives, so if Update has already run in this frame, the list stays empty
    // until the next.
    PerRun<TouchSnapshot>() = {.s_iLastUpdateFrame = PerRun<TouchSnapshot>().s_iLastUpdateFrame};
}

void ZRTouchUtil::Update() {
    auto& now = PerRun<TouchSnapshot>();
    if (now.s_iLastUpdateFrame == Time::Frame()) return;
    const TouchSnapshot before = std::exchange(now, {.s_iLastUpdateFrame = Time::Frame()});

    for (const ::Touch& touch : Input::Touches()) {
        if (now.s_iNumTouches == c_MaxTouches) break;
        now.Add(before, touch.fingerId, Vec3(touch.position, 0), touch.phase == TouchPhase::Began, touch.IsOver());
    }
    const bool down = ZRMouse::GetButtonDown(0);
    const bool up = ZRMouse::GetButtonUp(0);
    // Including the release lets the pointer appear once more with bReleased set before it
    // vanishes.
    if (now.s_iNumTouches == 0 && (down || up || ZRMouse::GetButton(0)))
        now.Add(before, 0, ZRMouse::Position(), down, up);
}

int ZRTouchUtil::GetNumTouches() { return PerRun<TouchSnapshot>().s_iNumTouches; }

// The index is checked against the array, not the count: with one touch, index 4 throws
// std::out_of_range but index 2 does not.
ZRTouchUtil::Touch ZRTouchUtil::GetTouch(int iTouch) { return PerRun<TouchSnapshot>().s_aTouches.at(iTouch); }

void ZRTouchUtil::SetInitialTouchPositionToCurrent(int iTouch) {
    Touch& touch = PerRun<TouchSnapshot>().s_aTouches.at(iTouch);
    // The next Update carries this point on by finger ID, so a drag is measured from here.
    touch.vInitialScreenPos = touch.vScreenPos;
}
