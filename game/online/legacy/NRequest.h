#pragma once

#include <functional>
#include <memory>

#include "game/online/transport/NRequestData.h"

class NInstance;

// A request of the earlier server's protocol.
class NRequest : public NObject {
public:
    using Callback = std::function<void(const NObject& response)>;

    explicit NRequest(std::string_view requestType, NInstance* instance = nullptr);
    explicit NRequest(const NData& data) : NObject(data) {}  // a copy, as texts
    NRequest DeepCopy() const;                               // for the default instance

    // As those of NRequestData.
    NRequest& Add(std::string_view name, Value value) { return NObject::Add(name, std::move(value)), *this; }
    template <class T>
    NRequest& AddNumber(std::string_view name, T number) {
        return NObject::AddNumber(name, number), *this;
    }
    template <class T>
    NRequest& AddNumberList(std::string_view name, const std::vector<T>& numbers) {
        return NObject::AddNumberList(name, numbers), *this;
    }
    NRequest& AddString(std::string_view name, std::string text) {
        return NObject::AddString(name, std::move(text)), *this;
    }
    NRequest& AddBoolean(std::string_view name, bool flag) { return NObject::AddBoolean(name, flag), *this; }
    NRequest& AddDate(std::string_view name, DateTime local) { return NObject::AddDate(name, local), *this; }
    NRequest& AddObject(std::string_view name, const NData& child) { return NObject::AddObject(name, child), *this; }
    NRequest& AddObjectList(std::string_view name, std::vector<NData> children) {
        return NObject::AddObjectList(name, std::move(children)), *this;
    }
    NRequest& AddStringList(std::string_view name, const std::vector<std::string>& texts) {
        return NObject::AddStringList(name, texts), *this;
    }

    NRequest& AddJSONStringAsObject(std::string_view name, std::string_view json) {
        return NObject::AddJSONStringAsObject(name, json), *this;
    }

    void SetCallback(Callback callback) { SetCallbacks(std::move(callback), {}); }
    void SetCallbacks(Callback successCallback, Callback errorCallback);
    bool HasCallbacks() const { return _callback != nullptr; }
    // Sends a copy, so that this one may be changed and sent again.
    void Send(Callback callback) { Send(std::move(callback), {}); }
    void Send(Callback successCallback, Callback errorCallback);

    int GetResponseTimeout();  // milliseconds
    // Hands the answer to whoever waits for it. An error for which nobody waits counts as a success.
    void Complete(NInstance& instance, const NObject& response);

    std::shared_ptr<const NObject> _response;  // once it is completed
    Callback _callback;
    Callback _errorCallback;
    Callback _completer;                  // called before either
    bool Durable = false;                 // kept until it is answered
    std::weak_ptr<NInstance> gsInstance;  // none: the default one
    int64_t WaitForResponseTicks = 0;     // local time until which an answer is waited for
    int64_t RequestExpiresAt = 0;         // local time from which a durable one is sent again; 0: not sent yet
    int DurableAttempts = 0;
    int MaxResponseTimeInMillis = 0;  // 0: as its instance has it
};
