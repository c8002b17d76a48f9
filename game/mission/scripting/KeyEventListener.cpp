#include "game/mission/scripting/KeyEventListener.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/data/Fields.h"
#include "engine/render/DebugDraw.h"
#include "game/mission/host/Game.h"
#include "game/mission/scripting/KeyEventManager.h"
#include "game/mission/scripting/KeyEventResponder.h"
#include "game/mission/scripting/KeyEventSub.h"
#include "game/player/Player.h"

void KeyEventListener::Describe(Fields<KeyEventListener>& f) {
    f.Base<Component>();
    FIELD(m_listenerID);
    FIELD(m_keyEventList).Unwrapped();
    FIELD(center);
    FIELD(size);
}

void KeyEventListener::OnLoaded() {
    if (m_listenerID.empty()) m_listenerID = Object().Name();
}

void KeyEventListener::OnCreated() {
    KeyEventManager::GetInstance().AddListener(m_listenerID, this);
    for (const auto& event : GetKeyEventsList()) m_SubscribedListeners[event->GetID()];
}

void KeyEventListener::OnDestroyed() {
    m_SubscribedListeners.clear();
    KeyEventManager& manager = KeyEventManager::GetInstance();
    if (IsActive()) manager.SetActiveListener(nullptr);
    if (manager.GetListenerByID(m_listenerID) == this) manager.RemoveListener(m_listenerID);
}

bool KeyEventListener::IsActive() const { return KeyEventManager::GetInstance().GetActiveListener() == this; }

bool KeyEventListener::Contains(Vec3 position) const {
    return glm::all(glm::lessThan(glm::abs(Object().PointToLocal(position) - center), size / 2.f));
}

void KeyEventListener::DrawBox() const {
    DebugDraw::Box({center, size / 2.f}, IsActive() ? Color(1, 1, 0) : Color(0.5f, 0.5f, 0.5f),
                   Object().LocalToWorld());
}

void KeyEventListener::OnFrame(float) {
    const Player* knight = Game::GetWalker();
    if (!knight || !std::exchange(m_knowsPlayer, true)) return;
    CheckBounds(knight->Object().Position());
    if (!IsActive()) return;
    for (const auto& event : GetKeyEventsList())
        if (event->Process() && m_SubscribedListeners.contains(event->GetID())) NotifySubscribers(event->GetID());
}

void KeyEventListener::CheckBounds(Vec3 knight) {
    const bool inside = Contains(knight);
    if (inside == IsActive()) return;
    KeyEventManager& manager = KeyEventManager::GetInstance();
    if (KeyEventListener* active = manager.GetActiveListener()) active->CleanUpSubscriptions();
    manager.SetActiveListener(inside ? this : nullptr);
    m_hasBeenActive = true;
}

void KeyEventListener::NotifySubscribers(const std::string& eventID) {
    for (const Subscriber& subscriber : std::exchange(m_SubscribedListeners[eventID], {})) subscriber.onEvent();
    HandleUnsubscribes();
}

void KeyEventListener::HandleUnsubscribes() {
    for (const UnsubscribeInfo& info : std::exchange(m_UnsubscribeList, {}))
        if (KeyEventListener* listener = KeyEventManager::GetInstance().GetListenerByID(info.m_listenerID))
            listener->Unsubscribe(info.m_eventID, info.m_refID);
}

void KeyEventListener::CleanUpSubscriptions() {
    auto waiting = std::exchange(m_SubscribedListeners, {});
    for (const auto& event : GetKeyEventsList())
        for (const Subscriber& subscriber : std::exchange(waiting[event->GetID()], {})) subscriber.onDefault();
}

const KeyEvent* KeyEventListener::FindEvent(std::string_view id) {
    for (const auto& event : GetKeyEventsList())
        if (event->GetID() == id) return event.get();
    return nullptr;
}

void KeyEventListener::Subscribe(const KeyEventSub& sub, const OnNotify& callback, const OnNotify& defaultCallback,
                                 std::string& refID) {
    Subscriber subscriber;
    if (callback) subscriber.onEvent = [callback, data = sub.GetData()] { callback(nullptr, data); };
    subscriber.onDefault = [defaultCallback] {
        if (defaultCallback) defaultCallback(nullptr, {});
    };
    Subscribe(sub, subscriber, subscriber.onDefault, refID);
}

void KeyEventListener::Subscribe(const KeyEventSub& sub, const OnCommandNotify& command,
                                 const OnCommandNotify& defaultCommand, std::string& refID) {
    Subscriber subscriber;
    if (const auto* order = dynamic_cast<const KeyEventSub_Command*>(&sub); order && command)
        subscriber.onEvent = [command, data = order->GetWaypointData()] { command(nullptr, data.get()); };
    subscriber.onDefault = [defaultCommand] {
        if (defaultCommand) defaultCommand(nullptr, nullptr);
    };
    Subscribe(sub, subscriber, command ? subscriber.onEvent : subscriber.onDefault, refID);
}

void KeyEventListener::Subscribe(const KeyEventSub& sub, Subscriber subscriber, const std::function<void()>& onLate,
                                 std::string& refID) {
    const std::string& eventID = sub.GetEventID();
    if (eventID.empty() || m_subscriptionsDisabled) return;
    if (m_hasBeenActive && !IsActive()) return subscriber.onDefault();
    const KeyEvent* event = FindEvent(eventID);
    if (!event)
        return Log::Slip(Object().AuthoredAt(),
                         fmt::format("{} has no event \"{}\" to wait for", m_listenerID, eventID));
    const auto waiting = m_SubscribedListeners.find(eventID);
    if (waiting == m_SubscribedListeners.end()) return;
    if (refID.empty()) refID = fmt::format("{}_{}", eventID, m_idCount++);

    if (IsActive() && event->IsDone()) {
        if (onLate) onLate();
        m_subscriptionsDisabled |= sub.GetUnsubscribeAll();
    } else if (subscriber.onEvent && std::ranges::count(waiting->second, refID, &Subscriber::refID) == 0) {
        subscriber.refID = refID;
        waiting->second.push_back(std::move(subscriber));
    }
}

void KeyEventListener::Unsubscribe(const std::string& eventID, const std::string& refID) {
    if (const auto waiting = m_SubscribedListeners.find(eventID); waiting != m_SubscribedListeners.end())
        std::erase_if(waiting->second, [&](const Subscriber& subscriber) { return subscriber.refID == refID; });
}

void KeyEventListener::UnsubscribeAll(const std::string& refID) {
    for (const auto& waiting : m_SubscribedListeners) Unsubscribe(waiting.first, refID);
}

void KeyEventListener::MarkUnsubscribe(KeyEventResponder& responder, const std::string& refID) {
    for (const auto& sub : responder.GetKeyEventSubs())
        MarkUnsubscribe(sub->GetEventID(), refID, responder.GetListenerID());
}

void KeyEventListener::MarkUnsubscribe(const std::string& eventID, const std::string& refID,
                                       const std::string& listenerID) {
    m_UnsubscribeList.push_back({eventID, refID, listenerID});
}
