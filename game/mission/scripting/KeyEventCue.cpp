/*
 * Connects a waiting action or sequence to an event of a listener, in such a way that the wait
 * ends with the cue that owns the handler.
 */
#include "game/mission/scripting/KeyEventCue.h"

#include <fmt/format.h>

#include "engine/core/PerRun.h"
#include "game/mission/scripting/KeyEventListener.h"
#include "game/mission/scripting/KeyEventManager.h"
#include "game/mission/scripting/KeyEventSub.h"

namespace key_event_cue {

struct Counter {
    int s_iKeyEventSubID = 0;
};

}  // namespace key_event_cue

bool KeyEventCue::ReadAddress(std::string_view text, std::string& listenerID, std::string& eventID) {
    // Splits at the first dot, so "Gate.Wave.2" gives "Gate" and "Wave.2". If either part is
    // empty, both outputs stay untouched.
    const size_t dot = text.find('.');
    if (dot == text.npos || dot == 0 || dot + 1 == text.size()) return false;
    listenerID = text.substr(0, dot);
    eventID = text.substr(dot + 1);
    return true;
}

void KeyEventCue::Subscribe(std::string_view owner, const std::string& listenerID, const std::string& eventID,
                            std::function<void()> handler) {
    // Set before the listener is looked up, so WasSubscribed is true even when none is found.
    // Subscribing again releases the earlier handler.
    m_handler = std::make_shared<const std::function<void()>>(std::move(handler));
    KeyEventListener* listener = KeyEventManager::GetInstance().GetListenerToAwait(listenerID);
    if (!listener) return;

    // The listener gets only a weak reference; the lock keeps the handler alive during its call,
    // even if that destroys the cue.
    const KeyEventListener::OnNotify notify = [weak = std::weak_ptr(m_handler)](SceneObject*, const std::string&) {
        if (const auto kept = weak.lock()) (*kept)();
    };
    std::string refID = fmt::format("{}[KE{}]", owner, PerRun<key_event_cue::Counter>().s_iKeyEventSubID++);
    KeyEventSub_Cue cue;
    cue.SetEventID(eventID);
    listener->Subscribe(cue, notify, notify, refID);
}
