#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/core/Recycled.h"
#include "engine/core/Ref.h"

namespace detail {

struct SignalListener {
    bool ended = false;
    bool owned = false;
    Ref<const Referable> owner;

    bool IsLive() const { return !ended && (!owned || owner); }
};

}  // namespace detail

// Keeps one listener on a Signal, and takes it off when it is destroyed, replaced or ended. It may outlive the signal.
class [[nodiscard]] Subscription {
public:
    Subscription() = default;
    explicit Subscription(std::weak_ptr<detail::SignalListener> listener) : m_listener(std::move(listener)) {}
    Subscription(Subscription&&) = default;
    Subscription& operator=(Subscription&& other) noexcept;
    ~Subscription() { End(); }

    void End();
    bool IsListening() const;

private:
    std::weak_ptr<detail::SignalListener> m_listener;
};

// Something that happens and can be listened to. Listeners are called in the order in which they came; while they run
// they may come and go, and may destroy the signal. One that comes during an emission hears the next.
template <class... Args>
class Signal {
public:
    using Handler = std::function<void(Args...)>;

    Signal() = default;
    Signal(Signal&&) = default;
    Signal& operator=(Signal&&) = default;
    ~Signal() { RemoveAllListeners(); }

    // Listens while the result is kept.
    Subscription Listen(Handler handler) { return Subscription(Add(std::move(handler))); }

    // Listens until `owner` is destroyed or passed to RemoveListeners. The form for components.
    void Listen(const Referable& owner, Handler handler) {
        const auto listener = Add(std::move(handler));
        listener->owned = true;
        listener->owner = &owner;
    }

    void RemoveListeners(const Referable& owner) {
        for (const auto& listener : m_listeners) listener->ended |= listener->owner == &owner;
    }
    void RemoveAllListeners() {
        for (const auto& listener : m_listeners) listener->ended = true;
        m_listeners.clear();
    }
    bool HasListeners() const {
        for (const auto& listener : m_listeners)
            if (listener->IsLive()) return true;
        return false;
    }

    void Emit(Args... args) const {
        for (const auto& listener : RecycledVector<std::shared_ptr<Listener>>(m_listeners.begin(), m_listeners.end()))
            if (listener->IsLive()) listener->handler(args...);
    }

private:
    struct Listener : detail::SignalListener {
        Handler handler;
    };

    std::shared_ptr<Listener> Add(Handler handler) {
        std::erase_if(m_listeners, [](const auto& listener) { return !listener->IsLive(); });
        m_listeners.push_back(std::make_shared<Listener>());
        m_listeners.back()->handler = std::move(handler);
        return m_listeners.back();
    }

    std::vector<std::shared_ptr<Listener>> m_listeners;
};
