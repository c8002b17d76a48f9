/*
 * Wraps the untyped request so that each kind of request fixes its own type string and the class
 * of its answers. A derived class names itself as Self, so the setters kept here return the
 * derived type and a chain can go on to that class's own setters. Everything set lands in the one
 * NRequest held inside, and Send hands that request callbacks which build the typed answer from
 * the raw NObject before passing it on.
 */
#pragma once

#include "game/online/calls/AccountReplies.h"
#include "game/online/legacy/N.h"
#include "game/online/legacy/NRequest.h"

// A request of one kind to the earlier server, whose answers are of one kind too.
template <class Self, class Response>
class NTypedRequest {
public:
    using Callback = std::function<void(const Response& response)>;

    explicit NTypedRequest(std::string_view type, NInstance* instance = nullptr) : request(type, instance) {}
    explicit NTypedRequest(const NData& data) : request(data) {}

    std::string JSONString() const { return request.JSON(); }
    const NData::Dictionary& JSONData() const { return request.BaseData(); }

    void AddCompleter(NRequest::Callback completer) { request._completer = std::move(completer); }
    // The comma operator stores the value first and then yields the derived object.
    Self& SetMaxResponseTimeInMillis(int milliseconds) { return request.MaxResponseTimeInMillis = milliseconds, Me(); }
    Self& SetDurable(bool durable) { return request.Durable = durable, Me(); }
    Self& SetScriptData(const NRequestData& data) { return request.AddObject("scriptData", data), Me(); }

    static Response BuildResponse(const NObject& response) { return Response(response); }

    void Send(Callback callback) { request.Send(Typed(std::move(callback))); }
    // The timeout here is a fallback, since WithTimeout leaves an earlier choice alone: after
    // SetMaxResponseTimeInMillis(5000), Send(callback, 2000) still sends with 5000.
    void Send(Callback callback, int timeoutMillis) { WithTimeout(timeoutMillis).Send(std::move(callback)); }
    void Send(Callback successCallback, Callback errorCallback) {
        request.Send(Typed(std::move(successCallback)), Typed(std::move(errorCallback)));
    }
    void Send(Callback successCallback, Callback errorCallback, int timeoutMillis) {
        WithTimeout(timeoutMillis).Send(std::move(successCallback), std::move(errorCallback));
    }

protected:
    NRequest request;

private:
    // Valid only while Self derives from NTypedRequest<Self, Response>; with another class as Self
    // the cast would not hold.
    Self& Me() { return static_cast<Self&>(*this); }
    NTypedRequest& WithTimeout(int milliseconds) {
        if (request.MaxResponseTimeInMillis == 0) request.MaxResponseTimeInMillis = milliseconds;
        return *this;
    }
    static NRequest::Callback Typed(Callback callback) {
        // An empty callback has to stay empty. Wrapped in the lambda it would look present to
        // NRequest, and calling it would throw std::bad_function_call.
        if (!callback) return {};
        return [callback](const NObject& response) { callback(BuildResponse(response)); };
    }
};

class EndSessionResponse : public NTypedResponse {
public:
    using NTypedResponse::NTypedResponse;
    std::optional<int64_t> SessionDuration() const { return BaseData().GetLong("sessionDuration"); }
};

class EndSessionRequest final : public NTypedRequest<EndSessionRequest, EndSessionResponse> {
public:
    explicit EndSessionRequest(NInstance* instance = nullptr) : NTypedRequest("EndSessionRequest", instance) {}
};

class FacebookConnectRequest final : public NTypedRequest<FacebookConnectRequest, NAuthenticationResponse> {
public:
    explicit FacebookConnectRequest(NInstance* instance = nullptr)
        : NTypedRequest("FacebookConnectRequest", instance) {}

    FacebookConnectRequest& SetAccessToken(std::string token) { return Set("accessToken", std::move(token)); }
    FacebookConnectRequest& SetCode(std::string code) { return Set("code", std::move(code)); }
    FacebookConnectRequest& SetDoNotCreateNewPlayer(bool yes) { return Set("doNotCreateNewPlayer", yes); }
    FacebookConnectRequest& SetDoNotLinkToCurrentPlayer(bool yes) { return Set("doNotLinkToCurrentPlayer", yes); }
    FacebookConnectRequest& SetErrorOnSwitch(bool yes) { return Set("errorOnSwitch", yes); }
    FacebookConnectRequest& SetSwitchIfPossible(bool yes) { return Set("switchIfPossible", yes); }
    FacebookConnectRequest& SetSyncDisplayName(bool yes) { return Set("syncDisplayName", yes); }
    FacebookConnectRequest& SetSegments(const NRequestData& segments) {
        return request.AddObject("segments", segments), *this;
    }

private:
    // Texts and flags share this path; the value comes in by copy or move and is moved on into the
    // JsonValue.
    template <class T>
    FacebookConnectRequest& Set(std::string_view name, T value) {
        return request.Add(name, {JsonValue{std::move(value)}}), *this;
    }
};
