#pragma once

#include <map>
#include <memory>
#include <string>

#include "game/online/legacy/NPlatform.h"
#include "game/online/legacy/NRequest.h"

// One socket of an NInstance, with the requests that went through it and are not answered yet.
class NConnection : public std::enable_shared_from_this<NConnection> {
public:
    static std::shared_ptr<NConnection> Create(std::string url, NInstance& instance);

    void EnsureConnected();
    bool Ready() const { return State() == NakamaWebSocketState::Open && _initialised; }
    void SendImmediate(NRequest request);
    void Close();
    void Stop() { _stopped = true; }
    void Terminate() { Stop(), Close(); }
    void PrintDetails() const;

    std::map<std::string, NRequest> _pendingRequests;  // by id
    bool _stopped = false;
    bool _initialised = false;  // the server has taken it
    std::string SessionId;

private:
    NConnection(std::string address, NInstance& instance);
    NakamaWebSocketState State() const {
        return _WebSocketClient ? _WebSocketClient->State() : NakamaWebSocketState::None;
    }

    std::string url;
    NInstance& _n;
    std::shared_ptr<INPlatform> _nPlatform;
    std::unique_ptr<INakamaWebSocket> _WebSocketClient;
    int64_t mustConnectBy;  // local time, in ticks
};
