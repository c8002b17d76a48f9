/*
 * Opens one socket for an NInstance and sends requests through it. Create() builds the connection
 * and calls EnsureConnected(), which makes the socket, opens it when it is idle and gives up once
 * the handshake deadline has passed. Incoming text goes to the instance, while SendImmediate()
 * notes each request by id before it writes it out.
 */
#include "game/online/legacy/NConnection.h"

#include <fmt/format.h>

#include "game/online/legacy/NInstance.h"

std::shared_ptr<NConnection> NConnection::Create(std::string url, NInstance& instance) {
    const std::shared_ptr<NConnection> connection(new NConnection(std::move(url), instance));
    // Not done in the constructor, because weak_from_this() gives an empty pointer until a
    // shared_ptr owns the object.
    connection->EnsureConnected();
    return connection;
}

NConnection::NConnection(std::string address, NInstance& instance)
    : url(std::move(address)),
      _n(instance),
      _nPlatform(instance.NPlatform),
      mustConnectBy(NInstance::Now() + NInstance::Ticks(instance.HandshakeOffset())) {
    // A url that already has a query is taken as it is, without the device details.
    if (url.find('?') == std::string::npos)
        url +=
            fmt::format("?deviceOS={}&deviceID={}&SDK={}", _nPlatform->DeviceOS, _nPlatform->DeviceId, _nPlatform->SDK);
    _nPlatform->DebugMsg("Connecting to:" + url);
}

void NConnection::EnsureConnected() {
    if (_stopped) return;
    if (!_WebSocketClient) {
        // The socket's callbacks hold weak pointers, so they neither keep the connection alive nor
        // touch it after its end.
        const auto call = [self = weak_from_this()](void (*handle)(NConnection&)) {
            return [self, handle] {
                if (const auto alive = self.lock()) handle(*alive);
            };
        };
        _WebSocketClient = _nPlatform->GetSocket(
            url, {.onMessage =
                      [self = weak_from_this()](std::string text) {
                          if (const auto alive = self.lock()) alive->_n.OnMessageReceived(std::move(text), alive);
                      },
                  .onClosed = call([](NConnection& self) {
                      self.Stop();
                      // The socket is released through RequestAction, not inside its own callback,
                      // where it would be destroyed while still running. The captured pointer
                      // keeps the connection alive until then.
                      self._n.RequestAction([alive = self.shared_from_this()] { alive->_WebSocketClient = nullptr; });
                  }),
                  .onOpened = call([](NConnection& self) { self._nPlatform->DebugMsg("OPENED"); }),
                  .onError =
                      [self = weak_from_this()](const std::string& error) {
                          if (const auto alive = self.lock())
                              alive->_n.RequestAction([&instance = alive->_n, error] { instance.OnError(error); });
                      }});
    }
    const NakamaWebSocketState state = State();
    // The deadline is set once, in the constructor, and reopening does not extend it.
    if (state == NakamaWebSocketState::Connecting && NInstance::Now() > mustConnectBy) return Terminate();
    if (state != NakamaWebSocketState::Connecting && state != NakamaWebSocketState::Open) _WebSocketClient->Open();
}

void NConnection::SendImmediate(NRequest request) {
    if (!_WebSocketClient) return;
    if (request.Type() != ".AuthenticatedConnectRequest") {
        // An id already present is kept, so sending the request again replaces its pending entry.
        if (!request.ContainsKey("requestId")) request.AddString("requestId", _n.NewRequestId());
        _pendingRequests.insert_or_assign(*request.GetString("requestId"), request);
    }
    std::string text = request.JSON();
    _nPlatform->DebugMsg("SEND:" + text);
    if (_n.IsSecure()) {
        if (!SessionId.empty()) {
            // The HMAC covers the plain JSON, under the key "secret-session". Before there is a
            // SessionId the text goes without this wrapper, and either way Scramble() comes last.
            const std::string key = fmt::format("{}-{}", _nPlatform->ApiSecret, SessionId);
            text = NRequestData().AddString("json", text).AddString("hmac", _nPlatform->MakeHmac(text, key)).JSON();
        }
        text = NInstance::Scramble(std::move(text));
    }
    if (_n.TraceMessages) _nPlatform->DebugMsg("SOCKET-SEND:" + text);
    _WebSocketClient->Send(text);
}

void NConnection::Close() {
    if (_WebSocketClient) _WebSocketClient->Terminate();
}

void NConnection::PrintDetails() const {
    if (!_n.TraceMessages) return;
    _nPlatform->DebugMsg(fmt::format("_stopped:{} state:{} _pendingCount:{}", _stopped, static_cast<int>(State()),
                                     _pendingRequests.size()));
}
