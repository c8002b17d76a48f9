#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Math.h"
#include "engine/scene/Component.h"
#include "game/mission/scripting/KeyEvent.h"

class KeyEventResponder;
class KeyEventSub;
class WaypointCommand;

// A box in which key events are tested while the knight is inside. Each subscriber is called once: with its event, or
// with its default when the knight leaves first. A listener serves one visit.
class KeyEventListener final : public Component {
public:
    // The target is always none. What a callback captures may die before it is called: capture Refs.
    using OnNotify = std::function<void(SceneObject* target, const std::string& data)>;
    using OnCommandNotify = std::function<void(SceneObject* target, const WaypointCommand* command)>;

    static void Describe(Fields<KeyEventListener>& f);

    // An empty `refID` is given a new one, which the caller keeps. After the event a notify subscriber gets its
    // default at once, and a command subscriber its command; after the visit both get their default.
    void Subscribe(const KeyEventSub& sub, const OnNotify& callback, const OnNotify& defaultCallback,
                   std::string& refID);
    void Subscribe(const KeyEventSub& sub, const OnCommandNotify& command, const OnCommandNotify& defaultCommand,
                   std::string& refID);
    void Unsubscribe(const std::string& eventID, const std::string& refID);
    void UnsubscribeAll(const std::string& refID);
    // These wait until this listener next finds that an event holds.
    void MarkUnsubscribe(KeyEventResponder& responder, const std::string& refID);
    void MarkUnsubscribe(const std::string& eventID, const std::string& refID, const std::string& listenerID);

    KeyEventList::Items& GetKeyEventsList() { return m_keyEventList.GetKeyEvents(); }
    const std::string& GetID() const { return m_listenerID; }
    void SetID(std::string id) { m_listenerID = std::move(id); }
    bool Contains(Vec3 position) const;  // in the world
    void DrawBox() const;

    void OnLoaded() override;
    void OnCreated() override;
    void OnFrame(float dt) override;
    void OnDestroyed() override;

private:
    struct Subscriber {
        std::string refID;
        std::function<void()> onEvent;
        std::function<void()> onDefault;
    };
    struct UnsubscribeInfo {
        std::string m_eventID, m_refID, m_listenerID;
    };

    bool IsActive() const;
    const KeyEvent* FindEvent(std::string_view id);
    void Subscribe(const KeyEventSub& sub, Subscriber subscriber, const std::function<void()>& onLate,
                   std::string& refID);
    void CheckBounds(Vec3 knight);
    void NotifySubscribers(const std::string& eventID);
    void HandleUnsubscribes();
    void CleanUpSubscriptions();

    std::string m_listenerID;  // empty: its object's name
    KeyEventList m_keyEventList;
    Vec3 center;  // of the box, in its object's space
    Vec3 size{1};

    bool m_knowsPlayer = false;
    int m_idCount = 0;
    bool m_hasBeenActive = false;
    bool m_subscriptionsDisabled = false;
    std::map<std::string, std::vector<Subscriber>> m_SubscribedListeners;  // by event
    std::vector<UnsubscribeInfo> m_UnsubscribeList;
};
