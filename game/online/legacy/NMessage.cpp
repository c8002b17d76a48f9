/*
 * Hands each incoming message to its listeners: the general one first, then the one for its own
 * kind. Each is a single function slot, so setting a listener replaces the one before.
 */
#include "game/online/legacy/NMessage.h"

#include "engine/core/Log.h"

namespace n_message {

struct Listeners {
    std::function<void(const NScriptMessage&)> script;
    std::function<void(const NTypedResponse&)> all;
};

}  // namespace n_message

std::function<void(const NScriptMessage&)>& NScriptMessage::Listener() { return PerRun<n_message::Listeners>().script; }

void NScriptMessage::NotifyListeners() const {
    if (Listener()) Listener()(*this);
}

void NAllMessageTypes::RegisterAllMessageTypes() { Log::Warning("Message types not yet implemented"); }

std::function<void(const NTypedResponse&)>& NMessageHandler::_AllMessages() {
    return PerRun<n_message::Listeners>().all;
}

void NMessageHandler::HandleMessage(NInstance& instance, const NObject& data) {
    const std::unique_ptr<GSMessage> message = GSMessage::CreateMessageFromObject(instance, data);
    // Thrown before any listener is called, so an unknown kind does not reach the general listener
    // either.
    if (!message) throw std::invalid_argument("no message is called " + data.Type().value_or(""));
    if (_AllMessages()) _AllMessages()(*message);
    message->NotifyListeners();
}
