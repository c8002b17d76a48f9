#pragma once

#include <fmt/format.h>

#include <map>
#include <string>
#include <string_view>

#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "engine/core/Ref.h"

class KeyEventListener;

// The mission's listeners by their IDs, and the one in whose box the knight is.
class KeyEventManager {
public:
    static KeyEventManager& GetInstance() { return PerRun<KeyEventManager>(); }

    void AddListener(const std::string& id, Ref<KeyEventListener> listener) { m_listeners[id] = listener; }
    void RemoveListener(const std::string& id) { m_listeners.erase(id); }
    KeyEventListener* GetListenerByID(std::string_view id) const {
        const auto found = m_listeners.find(id);
        return found == m_listeners.end() ? nullptr : found->second.Get();
    }

    // To subscribe to. Whoever waits for one that is not there waits for ever, so the log names it.
    KeyEventListener* GetListenerToAwait(std::string_view id) const {
        KeyEventListener* listener = GetListenerByID(id);
        if (!listener && !id.empty()) Log::Error(fmt::format("there is no key-event listener \"{}\"", id));
        return listener;
    }

    void SetActiveListener(Ref<KeyEventListener> listener) { m_activeListener = listener; }
    KeyEventListener* GetActiveListener() const { return m_activeListener; }

private:
    Ref<KeyEventListener> m_activeListener;
    std::map<std::string, Ref<KeyEventListener>, std::less<>> m_listeners;
};
