/*
 * Answers each question about the pointer from the virtual cursor or from the mouse, choosing anew
 * at every call.
 */
#include "game/ui/input/ZRMouse.h"

#include "engine/input/Input.h"
#include "game/ui/input/ZRVirtualCursor.h"

namespace {
bool AskPointerButton(int button, ZRVirtualCursor::State state, bool (*askMouse)(MouseButton)) {
    // The virtual cursor has only the primary button: while it is available, button 1 reads as up
    // even if the mouse's is held.
    if (ZRVirtualCursor::IsAvailable()) return button == 0 && ZRVirtualCursor::CurrentState() == state;
    return askMouse(static_cast<MouseButton>(button));
}
}  // namespace

Vec3 ZRMouse::Position() {
    return {ZRVirtualCursor::IsAvailable() ? ZRVirtualCursor::Position() : Input::MousePosition(), 0};
}

bool ZRMouse::GetButtonDown(int button) {
    return AskPointerButton(button, ZRVirtualCursor::State::Down, Input::WentDown);
}

bool ZRMouse::GetButton(int button) { return AskPointerButton(button, ZRVirtualCursor::State::Drag, Input::IsHeld); }

bool ZRMouse::GetButtonUp(int button) { return AskPointerButton(button, ZRVirtualCursor::State::Up, Input::WentUp); }
