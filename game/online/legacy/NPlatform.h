/*
 * Abstract interfaces through which the client reaches timers, sockets, logging, HMAC and the main
 * thread, together with the settings and identity it reads. The client shares the platform but
 * owns the timers it gets from it.
 */
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "game/online/transport/NData.h"

// What the earlier server's client would need of its device. There is no implementation, so it never connects.

class INakamaTimer {
public:
    virtual ~INakamaTimer() = default;
    // The callback has to come again at each interval, since one call makes just one pass of the
    // client's loop.
    virtual void Initialize(int intervalMilliseconds, std::function<void()> callback) = 0;
    virtual void Trigger() = 0;
    virtual void Stop() = 0;
};

enum class NakamaWebSocketState { None = -1, Connecting, Open, Closing, Closed };

class INakamaWebSocket {
public:
    virtual ~INakamaWebSocket() = default;
    virtual NakamaWebSocketState State() const = 0;
    virtual void Initialize(bool isBinary) = 0;
    virtual void Open() = 0;
    virtual void Close() = 0;
    virtual void Terminate() = 0;
    virtual void Send(std::string_view text) = 0;
    virtual void SendBinary(std::string_view bytes) = 0;
};

struct NSocketCallbacks {
    std::function<void(std::string text)> onMessage;
    std::function<void()> onClosed;
    std::function<void()> onOpened;
    std::function<void(std::string error)> onError;
};

// Timers and sockets call back on the main thread.
class INPlatform {
public:
    virtual ~INPlatform() = default;
    virtual void DebugMsg(std::string_view text) = 0;
    // Actions may run after the caller has returned, so they should capture copies or shared
    // pointers.
    virtual void ExecuteOnMainThread(std::function<void()> action) = 0;
    virtual std::unique_ptr<INakamaTimer> GetTimer() = 0;
    virtual std::string MakeHmac(std::string_view text, std::string_view key) = 0;
    virtual std::unique_ptr<INakamaWebSocket> GetSocket(std::string_view url, NSocketCallbacks callbacks) = 0;
    virtual std::unique_ptr<INakamaWebSocket> GetBinarySocket(std::string_view url, NSocketCallbacks callbacks) = 0;

    std::string DeviceId, DeviceOS, Platform, SDK, DeviceType;
    NData DeviceStats;
    bool ExtraDebug = false;
    // A colon in ApiSecret switches the client to secure mode. An empty ApiCredential or ApiDomain
    // is replaced by a default.
    std::string ApiKey, ApiSecret, ApiCredential, ApiStage, ApiDomain;
    // UserId decides whose durable queue is loaded.
    std::string AuthToken, UserId;
    std::string PersistentDataPath;  // empty: nothing is kept
};
