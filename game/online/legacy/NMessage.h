/*
 * Turns a server message into a typed object and lets it tell its listener. A factory map, keyed
 * by the message's type, picks the class, and NMessageHandler then calls NotifyListeners on the
 * result. A kind has to be registered with the family that looks it up.
 */
#pragma once

#include <functional>
#include <map>
#include <memory>

#include "engine/core/PerRun.h"
#include "game/online/legacy/NInstance.h"
#include "game/online/transport/NTypedResponse.h"

// What the earlier server would say without being asked. Each family of messages has its own list of kinds.
template <class Family>
class NMessageOf : public NTypedResponse {
public:
    using Factory = std::function<std::unique_ptr<NMessageOf>(const NData& data)>;
    // Registry is nested in the template and so is a different type for each Family. A factory
    // added through NMessage is therefore not seen by GSMessage.
    static std::map<std::string, Factory>& handlers() { return PerRun<Registry>().factories; }

    using NTypedResponse::NTypedResponse;
    virtual ~NMessageOf() = default;
    std::optional<std::string> MessageId() const { return BaseData().GetString("messageId"); }

    // By the kind with its extension, or else by the kind alone; none when neither is known.
    static std::unique_ptr<NMessageOf> CreateMessageFromObject(NInstance& instance, const NObject& data) {
        const std::string type = data.Type().value_or("");
        // For the type ".ScriptMessage" with the extCode "gift", ".ScriptMessage_gift" is tried
        // first and ".ScriptMessage" after it. Without an extCode the first result is ignored, as
        // its key would end in a bare underscore.
        auto found = handlers().find(type + "_" + data.GetString("extCode").value_or(""));
        if (!data.ContainsKey("extCode") || found == handlers().end()) found = handlers().find(type);
        if (found == handlers().end()) return nullptr;
        std::unique_ptr<NMessageOf> message = found->second(data);
        // Weak, so a message that is kept does not keep its instance alive; lock it before use.
        message->gsInstance = instance.weak_from_this();
        return message;
    }

    // Not pure, so a class that lacks an override still compiles and throws only when a message of
    // its kind arrives.
    virtual void NotifyListeners() const {
        throw std::logic_error(std::string("This has to be overwritten by implementations of ") + Family::kName + ". ");
    }
    virtual void RegisterMessageType() const { throw std::logic_error("not implemented"); }

    std::weak_ptr<NInstance> gsInstance;  // on which it arrived

private:
    struct Registry {
        std::map<std::string, Factory> factories;
    };
};

struct GSMessageFamily {
    static constexpr const char* kName = "GSMessage";
};
struct NMessageFamily {
    static constexpr const char* kName = "NMessage";
};
using GSMessage = NMessageOf<GSMessageFamily>;
using NMessage = NMessageOf<NMessageFamily>;

class NScriptMessage final : public NMessage {
public:
    static std::function<void(const NScriptMessage& message)>& Listener();
    static std::unique_ptr<NMessage> Create(const NData& data) { return std::make_unique<NScriptMessage>(data); }

    using NMessage::NMessage;
    std::optional<NData> Data() const { return BaseData().GetNData("data"); }
    std::optional<std::string> ExtCode() const { return BaseData().GetString("extCode"); }
    std::optional<std::string> SubTitle() const { return BaseData().GetString("subTitle"); }
    std::optional<std::string> Summary() const { return BaseData().GetString("summary"); }
    std::optional<std::string> Title() const { return BaseData().GetString("title"); }
    std::optional<bool> Notification() const { return BaseData().GetBoolean("notification"); }

    void NotifyListeners() const override;
    // Assigning by key means that registering twice is harmless and that a later factory replaces
    // an earlier one.
    void RegisterMessageType() const override { handlers()[".ScriptMessage"] = &NScriptMessage::Create; }
};

class NAllMessageTypes {
public:
    static void RegisterAllMessageTypes();
};

class NMessageHandler {
public:
    static std::function<void(const NTypedResponse& message)>& _AllMessages();
    static void HandleMessage(NInstance& instance, const NObject& data);  // throws for one of an unknown kind
};
