#pragma once

#include <fmt/format.h>

#include <functional>

#include "game/online/calls/AccountReplies.h"
#include "game/online/calls/LeaderboardReplies.h"
#include "game/online/transport/NRequestData.h"

class NLogEventResponse : public NTypedResponse {
public:
    using NTypedResponse::NTypedResponse;
};

// The kinds of answer that a request hands on, each with its name in the log. No other kind reaches its handler.
template <class Reply>
inline constexpr std::string_view kDeliveredReply = {};
template <>
inline constexpr std::string_view kDeliveredReply<NTypedResponse> = "NTypedResponse";
template <>
inline constexpr std::string_view kDeliveredReply<NLogEventResponse> = "NLogEventResponse";
template <>
inline constexpr std::string_view kDeliveredReply<NLeaderboardDataResponse> = "NLeaderboardDataResponse";
template <>
inline constexpr std::string_view kDeliveredReply<NAroundMeLeaderboardResponse> = "NAroundMeLeaderboardResponse";
template <>
inline constexpr std::string_view kDeliveredReply<NAccountDetailsResponse> = "NAccountDetailsResponse";

// A value that can be told to the server.
struct NEventAttribute {
    NEventAttribute(std::string text) : value{std::move(text)} {}
    NEventAttribute(std::string_view text) : value{std::string(text)} {}
    NEventAttribute(const char* text) : value{std::string(text)} {}
    NEventAttribute(std::nullptr_t) {}
    NEventAttribute(bool flag) : value{flag} {}
    NEventAttribute(int number) : value{int64_t{number}} {}
    NEventAttribute(int64_t number) : value{number} {}
    NEventAttribute(const std::vector<std::string>& texts) : value(ToJsonList(texts)) {}
    NEventAttribute(const std::vector<int64_t>& numbers) : value(ToJsonList(numbers)) {}
    NEventAttribute(const std::vector<int>& numbers) : value(ToJsonList(numbers)) {}
    NEventAttribute(JsonValue::Object map) : value{std::move(map)} {}
    NEventAttribute(const NData& data) : value(data.AsCallAttribute()) {}

    JsonValue value;
};

// A call to a function of the server, which has a name and takes attributes.
class ILogEventRequest {
public:
    using ReplyHandler = std::function<void(const NTypedResponse* reply)>;  // none: no answer, or no usable one

    virtual ~ILogEventRequest() = default;
    virtual ILogEventRequest& SetEventKey(std::string eventKey) = 0;
    virtual ILogEventRequest& SetEventAttribute(std::string_view key, NEventAttribute value) = 0;  // once for each key
    virtual void Send(ReplyHandler successCallback, ReplyHandler errorCallback) const = 0;
};

// One such call. It is filled and sent once, and may be dropped then. Its handler is called on the main thread: in a
// later frame, or, when nobody is logged in, before Send returns.
class NLogEventRequest : public ILogEventRequest {
public:
    explicit NLogEventRequest(std::string rpcId = {}) : RpcId(std::move(rpcId)) {}

    NLogEventRequest& SetEventKey(std::string eventKey) override { return RpcId = std::move(eventKey), *this; }
    NLogEventRequest& SetEventAttribute(std::string_view key, NEventAttribute value) override;
    std::string _payload() const { return JsonValue{payloadDic}.ToJson(); }

    template <class Reply = NLogEventResponse>
    void Send(std::function<void(const Reply* reply)> callback) const {
        Run(fmt::format(" T TYPE: {}", kDeliveredReply<Reply>), [id = RpcId, callback](const NData* data) {
            if (!callback) return data ? LogUnwanted(id, "unsiccessful") : void();
            if (!data) return callback(nullptr);
            if constexpr (!kDeliveredReply<Reply>.empty()) {
                const Reply reply(*data);
                callback(&reply);
            }
        });
    }
    // An answer that holds an "error" counts as a success here too.
    void Send(ReplyHandler successCallback, ReplyHandler errorCallback) const override;

    std::string RpcId;

protected:
    JsonValue::Object payloadDic;

private:
    void Run(std::string_view noteOnReply, std::function<void(const NData* data)> deliver) const;
    static void LogUnwanted(std::string_view rpcId, std::string_view outcome);
};

class NChangeUserDetailsRequest final : public NLogEventRequest {
public:
    using NLogEventRequest::NLogEventRequest;
    NChangeUserDetailsRequest& SetDisplayName(std::string name) { return Set("displayName", std::move(name)); }
    NChangeUserDetailsRequest& SetLanguage(std::string language) { return Set("language", std::move(language)); }
    NChangeUserDetailsRequest& SetNewPassword(std::string password) { return Set("newPassword", std::move(password)); }
    NChangeUserDetailsRequest& SetOldPassword(std::string password) { return Set("oldPassword", std::move(password)); }
    NChangeUserDetailsRequest& SetUserName(std::string name) { return Set("userName", std::move(name)); }

private:
    NChangeUserDetailsRequest& Set(std::string_view key, std::string text) {
        return SetEventAttribute(key, std::move(text)), *this;
    }
};

class NPushRegistrationRequest final : public NLogEventRequest {
public:
    using NLogEventRequest::NLogEventRequest;
    NPushRegistrationRequest& SetDeviceOS(std::string system) {
        return SetEventAttribute("deviceOS", std::move(system)), *this;
    }
    NPushRegistrationRequest& SetPushId(std::string id) { return SetEventAttribute("pushId", std::move(id)), *this; }
};

class NLeaderboardDataRequest final : public NLogEventRequest {
    using NLogEventRequest::NLogEventRequest;
};

class NAroundMeLeaderboardRequest final : public NLogEventRequest {
    using NLogEventRequest::NLogEventRequest;
};
