#include "game/mission/scripting/KeyEventCue.h"

#include <fmt/core.h>

#include <utility>

#include "engine/core/PerRun.h"
#include "game/mission/scripting/KeyEventListener.h"
#include "game/mission/scripting/KeyEventManager.h"
#include "game/mission/scripting/KeyEventSub.h"

struct KeyEventCue::Wait {
    struct Counter {
        int s_iKeyEventSubID = 0;
    };

    void Unsubscribe() const {
        if (KeyEventListener* listener = KeyEventManager::GetInstance().GetListenerByID(listenerID))
            listener->MarkUnsubscribe(eventID, refID, listenerID);
    }

    std::string listenerID, eventID, refID;
    std::function<void()> handler;
};

bool KeyEventCue::ReadAddress(std::string_view text, std::string& listenerID, std::string& eventID) {
    const size_t dot = text.find('.');
    if (dot == text.npos) return false;
    listenerID = text.substr(0, dot);
    eventID = text.substr(dot + 1);
    return true;
}

void KeyEventCue::Subscribe(std::string_view owner, const std::string& listenerID, const std::string& eventID,
                            std::function<void()> handler) {
    std::string refID = fmt::format("{}[KE{}]", owner, PerRun<Wait::Counter>().s_iKeyEventSubID++);
    m_wait = std::make_shared<Wait>(Wait{listenerID, eventID, refID, std::move(handler)});
    KeyEventListener* listener = KeyEventManager::GetInstance().GetListenerByID(listenerID);
    if (!listener) return;

    const KeyEventListener::OnNotify notify = [weak = std::weak_ptr(m_wait)](SceneObject*, const std::string&) {
        const std::shared_ptr<Wait> wait = weak.lock();
        if (!wait) return;
        wait->handler();
        wait->Unsubscribe();
    };
    KeyEventSub_Cue cue;
    cue.SetEventID(eventID);
    listener->Subscribe(cue, notify, notify, refID);
}

void KeyEventCue::End() {
    if (const std::shared_ptr<Wait> wait = std::exchange(m_wait, nullptr)) wait->Unsubscribe();
}
