/*
 * Declares the interface to an earlier server. Callers fetch the instance, send a request with a
 * callback for its reply, and listen to the signal for messages.
 */
#pragma once

#include <functional>
#include <string>

#include "engine/core/Service.h"
#include "engine/core/Signal.h"

struct FacebookConnectRequest {
    // Returns the request itself, so that it can be filled in and passed to Send in one
    // expression.
    FacebookConnectRequest& SetAccessToken(std::string token) { return accessToken = std::move(token), *this; }

    std::string accessToken;
};

// The connection to the game's earlier server, while a subclass is kept alive.
class LegacyConnection : public Service<LegacyConnection> {
public:
    static LegacyConnection* GetInstance() { return Exists() ? &Instance() : nullptr; }
    // Null covers both cases, no subclass alive and one that is not available, so callers need a
    // single test.
    static LegacyConnection* IfAvailable() { return Exists() && Instance().IsAvailable() ? &Instance() : nullptr; }
    virtual ~LegacyConnection() = default;

    virtual bool IsAvailable() const = 0;
    virtual bool IsAuthenticated() const = 0;
    virtual void Send(const FacebookConnectRequest& request, std::function<void()> onReply) = 0;
    virtual void Disconnect() = 0;

    Signal<const std::string&> messageReceived;  // as JSON
};
