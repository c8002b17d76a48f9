#include "engine/core/Signal.h"

Subscription& Subscription::operator=(Subscription&& other) noexcept {
    if (this == &other) return *this;
    End();
    m_listener = std::move(other.m_listener);
    return *this;
}

void Subscription::End() {
    if (const auto listener = m_listener.lock()) listener->ended = true;
    m_listener.reset();
}

bool Subscription::IsListening() const {
    const auto listener = m_listener.lock();
    return listener && listener->IsLive();
}
