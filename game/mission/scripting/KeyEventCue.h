#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

// One wait of an action or a sequence for a key event. Its handler runs once: when the event holds, or when it can no
// longer come because the knight has left the listener. It does not run once the cue is gone.
class KeyEventCue {
public:
    static bool ReadAddress(std::string_view text, std::string& listenerID, std::string& eventID);  // "Gate.Cleared"

    void Subscribe(std::string_view owner, const std::string& listenerID, const std::string& eventID,
                   std::function<void()> handler);
    bool WasSubscribed() const { return m_handler != nullptr; }

private:
    std::shared_ptr<const std::function<void()>> m_handler;
};
