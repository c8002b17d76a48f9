#include "game/online/calls/NLogEventRequest.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/core/Log.h"
#include "game/online/calls/NManager.h"
#include "game/online/transport/NakamaConnector.h"

namespace log_event_request {

// Calls with one of these stay out of the log.
constexpr std::string_view kSecrets[] = {"newPassword", "oldPassword", "pushId"};

}  // namespace log_event_request

NLogEventRequest& NLogEventRequest::SetEventAttribute(std::string_view key, NEventAttribute value) {
    if (std::ranges::count(payloadDic, key, &JsonValue::Object::value_type::first))
        throw std::invalid_argument(fmt::format("{}: \"{}\" is set twice", RpcId, key));
    payloadDic.emplace_back(key, std::move(value.value));
    return *this;
}

void NLogEventRequest::LogUnwanted(std::string_view rpcId, std::string_view outcome) {
    Log::Info(fmt::format("Error sending {}: Response is {}.", rpcId, outcome));
}

void NLogEventRequest::Send(ReplyHandler successCallback, ReplyHandler errorCallback) const {
    Run("", [id = RpcId, successCallback, errorCallback](const NData* data) {
        const NTypedResponse reply = data ? NTypedResponse(*data) : NTypedResponse();
        if (data && successCallback) return successCallback(&reply);
        if (data) LogUnwanted(id, "unsuccessful");
        if (errorCallback) errorCallback(data ? &reply : nullptr);
    });
}

void NLogEventRequest::Run(std::string_view noteOnReply, std::function<void(const NData* data)> deliver) const {
    if (RpcId.empty()) return Log::Error("RpcId is required");
    if (!NakamaConnector::Authenticated()) {
        Log::Info(fmt::format("Error sending {}: Nakama is not connected.", RpcId));
        return deliver(nullptr);
    }
    std::string payload = _payload();
    const bool secret = std::ranges::any_of(payloadDic, [](const auto& attribute) {
        return std::ranges::count(log_event_request::kSecrets, attribute.first) > 0;
    });
    Log::Info(fmt::format("Sending {}:{}", RpcId, secret ? "" : payload));

    const GameServerSession& session = NakamaConnector::Session();
    const auto receive = [id = RpcId, session, note = std::string(noteOnReply),
                          deliver = std::move(deliver)](const GameServerAnswer<std::string>& answer) {
        const auto fail = [&](std::string_view why) {
            Log::Error(fmt::format("Error sending {}:{}", id, why));
            deliver(nullptr);
        };
        if (answer.sessionEnded && NakamaConnector::EndSession(session) && NManager::IsInstantiated())
            NManager::GetInstance()->LogOut();
        if (!answer) return fail(answer.error);
        Log::Info(fmt::format("Received response {}:{}{}", id, *answer.value, note));
        const std::optional<NData> data = NData::Parse(*answer.value);
        if (!data) return fail("the answer is no JSON object");
        Log::Info(fmt::format("{}:Dictionary:Count: {}", id, data->BaseData().size()));
        try {
            deliver(&*data);
        } catch (const NData::ParseFailure& failure) {
            fail(failure.what());
        }
    };
    NakamaConnector::Client().Rpc(session, RpcId, std::move(payload), receive);
}
