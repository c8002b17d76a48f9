/*
 * Runs a message client over sockets, driven by a timer. Sends, disconnects and received texts are
 * first queued as actions; each pass of RunLoop carries those out, looks after the connections,
 * sends what waits and times out what got no answer. An ordinary request goes from _sendQueue to
 * the front connection, while a durable one stays in _persistantQueue until something other than a
 * local time-out answers it. A two-step handshake sets _ready, which both queues wait for.
 * Initialise has to come before anything that touches the platform.
 */
#include "game/online/legacy/NInstance.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/core/PerRun.h"
#include "engine/core/SharedRandom.h"
#include "game/online/legacy/NMessage.h"
#include "game/online/legacy/NTypedRequest.h"
#include "game/online/legacy/QueuePersistor.h"

namespace n_instance {

constexpr int kLoopInterval = 16;    // milliseconds
constexpr int kFarReconnect = 1000;  // milliseconds
// Beyond this attempt ComputeSleepPeriod takes the cap without shifting, so a long run of failures
// cannot overflow the shift.
constexpr int kLastDoubling = 16;    // of the wait between two attempts to connect
constexpr char kScrambleShift = 3;   // both ends use the same
// The AuthToken that means nobody is signed in; an empty token counts the same.
constexpr std::string_view kNobody = "0";
constexpr std::string_view kDefaultDomain = "players.invalid";

using Instances = std::map<std::string, std::shared_ptr<NInstance>, std::less<>>;

}  // namespace n_instance

NInstance::NInstance(std::string name) : Name(std::move(name)) { NAllMessageTypes::RegisterAllMessageTypes(); }

NInstance& NInstance::GetInstance(std::string_view name) {
    auto& instances = PerRun<n_instance::Instances>();
    const auto found = instances.find(name);
    if (found != instances.end()) return *found->second;
    // The private constructor is out of reach of make_shared, hence the plain new. The map's
    // reference is dropped by ShutDown, after which the same name gets a fresh, uninitialised
    // instance.
    const std::shared_ptr<NInstance> made(new NInstance(std::string(name)));
    return *instances.emplace(name, made).first->second;
}

std::vector<std::shared_ptr<NInstance>> NInstance::AllInstances() {
    // A copy, so that a caller may shut instances down while walking it, although ShutDown erases
    // from the map.
    std::vector<std::shared_ptr<NInstance>> all;
    for (const auto& [name, instance] : PerRun<n_instance::Instances>()) all.push_back(instance);
    return all;
}

int64_t NInstance::Now() { return DateTime::Now().Ticks(); }

std::string NInstance::Scramble(std::string text) {
    // "abc" becomes "def" here and "fed" once reversed.
    for (char& c : text) c = static_cast<char>(c + n_instance::kScrambleShift);
    std::ranges::reverse(text);
    return text;
}

std::string NInstance::Unscramble(std::string text) {
    std::ranges::reverse(text);
    for (char& c : text) c = static_cast<char>(c - n_instance::kScrambleShift);
    return text;
}

void NInstance::Trace(std::string_view text) const {
    if (TraceMessages && NPlatform) NPlatform->DebugMsg(text);
}

bool NInstance::Authenticated() const {
    return _ready && !NPlatform->AuthToken.empty() && NPlatform->AuthToken != n_instance::kNobody;
}

std::string NInstance::NewRequestId() { return fmt::format("{}_{}", Now(), ++_requestCounter); }

// Starting and ending.

void NInstance::Initialise(std::shared_ptr<INPlatform> platform) {
    NPlatform = std::move(platform);
    _paused = false;
    TakeTuning({});
    InitialisePersistentQueue();
    DurableQueueRunning = true;
    BuildServiceUrl();
    NewConnection();
    // The connection just made counts as the first attempt, so ComputeNextReconnect gives it a
    // real wait before ConnectIfRequired judges it.
    _currAttemptConnection = 1;
    ComputeNextReconnect();
    _mainLoopTimer = NPlatform->GetTimer();
    _mainLoopTimer->Initialize(n_instance::kLoopInterval, [this] { RunLoop(); });
    _durableWriteTimer = NPlatform->GetTimer();
    _durableWriteTimer->Initialize(n_instance::kLoopInterval, [this] { WriteDurableQueue(); });
}

void NInstance::TakeTuning(const NData& config) {
    // A missing value reads as 0, which each setter turns into its default.
    const auto read = [&](const char* name) { return config.GetInt(name).value_or(0); };
    SetRetryBase(read("retryBase"));
    // Has to follow the base, with which SetRetryMax compares: after a base of 5000, a maximum of
    // 4000 is refused and becomes 60000.
    SetRetryMax(read("retryMax"));
    SetRequestTimeout(read("requestTimeout"));
    SetDurableConcurrentRequests(read("durableConcurrentRequests"));
    SetDurableDrainInterval(read("durableDrainInterval"));
    SetHandshakeOffset(read("handshakeOffset"));
}

void NInstance::BuildServiceUrl() {
    const std::string credential = NPlatform->ApiCredential.empty() ? "device" : NPlatform->ApiCredential;
    const std::string domain =
        NPlatform->ApiDomain.empty() ? std::string(n_instance::kDefaultDomain) : NPlatform->ApiDomain;
    _currentSocketUrl = fmt::format(fmt::runtime(serviceUrlBase), NPlatform->ApiStage, NPlatform->ApiKey,
                                    IsSecure() ? "secure" : credential, domain);
}

void NInstance::Disconnect() {
    // The pause holds at once, but the connections stop only at the next pass of the loop.
    _paused = true;
    RequestAction([this] { StopConnections(); });
}

void NInstance::StopConnections() {
    for (const auto& connection : _connections) connection->Stop();
    SetAvailability(false);
}

void NInstance::Reconnect() {
    for (INakamaTimer* timer : {_mainLoopTimer.get(), _durableWriteTimer.get()})
        if (timer) timer->Trigger();
    // A wait with more than a second left is dropped, so that the queued check can act at once; a
    // shorter one is left to run out.
    if (std::abs(_nextReconnect - Now()) > Ticks(n_instance::kFarReconnect)) _nextReconnect = 0;
    _paused = false;
    RequestAction([this] { ConnectIfRequired(); });
}

void NInstance::Reset() {
    RequestAction([this] {
        StopConnections();
        _sessionId.clear();
        NPlatform->ExecuteOnMainThread([platform = NPlatform] {
            platform->AuthToken = n_instance::kNobody;
            platform->UserId.clear();
        });
        ConnectIfRequired();
    });
}

void NInstance::ShutDown(std::function<void()> onDone) {
    // Taken before the erase, which may drop the last other reference. The request's callback then
    // carries it, and the timers run on until that callback because the loop has to send the
    // request.
    const std::shared_ptr<NInstance> self = shared_from_this();
    PerRun<n_instance::Instances>().erase(Name);
    // Without a platform nothing was started, and onDone is not called.
    if (!NPlatform) return;
    EndSessionRequest(this).Send([self, onDone](const EndSessionResponse&) {
        for (INakamaTimer* timer : {self->_mainLoopTimer.get(), self->_durableWriteTimer.get()})
            if (timer) timer->Stop();
        self->_paused = true;
        for (const auto& connection : self->_connections) connection->Terminate();
        self->SetAvailability(false);
        if (onDone) onDone();
    });
}

// The loop.

void NInstance::RunLoop() {
    const std::shared_ptr<NInstance> self = shared_from_this();
    try {
        // Actions come first, so that a request queued since the last pass can go out in this one.
        // An exception from a step skips the rest of the pass, and the next tick starts from the
        // top.
        RunRequestedActions();
        ConnectIfRequired();
        TrimOldConnections();
        DrainDurableQueue();
        DrainSendQueue();
        TimeOutPendingRequests();
    } catch (const std::exception& error) {
        NPlatform->ExecuteOnMainThread([self, what = std::string(error.what())] { self->Trace(what); });
    }
}

void NInstance::RunRequestedActions() {
    while (!_requestedActions.empty()) {
        // Taken off the list before the call, so that an action that throws is not run again.
        // Actions added meanwhile run in this same loop.
        const std::function<void()> action = std::move(_requestedActions.front());
        _requestedActions.pop_front();
        action();
    }
}

void NInstance::ConnectIfRequired() {
    // One deadline both spaces out the attempts and gives a new connection time to become ready.
    // Once it has passed, a front connection that is still not ready is terminated.
    if (Now() < _nextReconnect) return;
    if (!_connections.empty() && !_connections.front()->_stopped) {
        NConnection& current = *_connections.front();
        return current.Ready() ? current.EnsureConnected() : current.Terminate();
    }
    SetAvailability(false);
    if (!_paused) NewConnection();
    ComputeNextReconnect();
}

void NInstance::NewConnection() { _connections.push_front(NConnection::Create(_currentSocketUrl, *this)); }

void NInstance::ComputeNextReconnect() {
    // Attempt 0 gets no wait. With the defaults, attempt 1 gets the 2 s handshake offset plus a
    // random part of up to 4 s.
    const int attempt = _currAttemptConnection++;
    _nextReconnect = Now() + (attempt == 0 ? 0 : Ticks(ComputeSleepPeriod(attempt) + _handshakeOffset));
}

int NInstance::ComputeSleepPeriod(int attempt) {
    // The upper bound doubles with each attempt: a base of 2000 gives 4000 at attempt 1, 32000 at
    // attempt 4 and the cap of 60000 from attempt 5 on. The shift is done in 64 bits so that a
    // large configured base fits.
    const int64_t longest =
        attempt > n_instance::kLastDoubling ? _retryMax : std::min<int64_t>(_retryMax, int64_t{_retryBase} << attempt);
    return SharedRandom::Range(0, static_cast<int>(longest));
}

void NInstance::TrimOldConnections() {
    _connections.remove_if([this](const std::shared_ptr<NConnection>& connection) {
        // A stopped connection stays listed while requests are pending on it, so that
        // TimeOutPendingRequests can still finish them.
        if (!connection->_stopped || !connection->_pendingRequests.empty()) return false;
        Trace("REMOVING CONNECTION");
        connection->Close();
        return true;
    });
}

void NInstance::DrainDurableQueue() {
    if (!DurableQueueRunning || _durableQueuePaused || !_ready || _connections.empty() || _persistantQueue.empty())
        return;
    const int64_t now = Now();
    if (now < _durableDrainTimer) return;
    _durableDrainTimer = now + Ticks(_durableDrainInterval);

    // RequestExpiresAt includes the pause before a retry, so a request that got no answer keeps
    // its place until that pause is over. With the default limit of one, the entries behind it
    // wait as well.
    const auto isInFlight = [now](const NRequest& request) { return request.RequestExpiresAt > now; };
    auto inFlight = std::ranges::count_if(_persistantQueue, isInFlight);
    for (NRequest& request : _persistantQueue) {
        if (inFlight >= _durableConcurrentRequests || Now() >= _durableDrainTimer) return;
        if (isInFlight(request)) continue;
        const int64_t timeout = Ticks(request.GetResponseTimeout());
        request.WaitForResponseTicks = now + timeout;
        ++request.DurableAttempts;
        // With the defaults an answer is awaited for 15 s, and the first retry follows up to 4 s
        // later.
        request.RequestExpiresAt = now + timeout + Ticks(ComputeSleepPeriod(request.DurableAttempts));
        _connections.front()->SendImmediate(request);
        ++inFlight;
    }
}

void NInstance::DrainSendQueue() {
    while (!_sendQueue.empty()) {
        // Only the front is looked at. While it can be neither sent nor timed out, it holds up
        // those behind it, which keeps them in order.
        NRequest request = _sendQueue.front();
        if (Now() > request.WaitForResponseTicks) {
            _sendQueue.pop_front();
            if (!request.Durable) request.Complete(*this, CreateTimeout(request));
        } else if (_ready && !_connections.empty() && _connections.front()->Ready()) {
            _sendQueue.pop_front();
            _connections.front()->SendImmediate(std::move(request));
        } else {
            return;
        }
    }
}

NObject NInstance::CreateTimeout(const NRequest& request) {
    // ProcessReceivedResponse knows a time-out by this type and keeps a durable request queued for
    // it, so the two must change together.
    NObject response("ClientError");
    response.AddObject("error", NRequestData().AddString("error", "timeout"));
    response.AddString("requestId", request.GetString("requestId").value_or(""));
    return response;
}

void NInstance::TimeOutPendingRequests() {
    // Both loops walk copies, since ProcessReceivedResponse takes entries out of the connection's
    // own map.
    for (const std::shared_ptr<NConnection>& connection : std::list(_connections))
        for (const auto& [id, request] : std::map(connection->_pendingRequests))
            if (Now() > request.WaitForResponseTicks) ProcessReceivedResponse(CreateTimeout(request), *connection);
}

// Requests.

void NInstance::Send(NRequest request) {
    RequestAction([this, request]() mutable {
        if (request.Durable) {
            // Given once and kept in the entry, because RemoveDurableQueueEntry finds the entry by
            // this id when an attempt is answered.
            request.AddString("requestId", fmt::format("d_{}", NewRequestId()));
            _persistantQueue.push_back(std::move(request));
            _durableQueueDirty = true;
            return;
        }
        if (_connections.empty()) NewConnection();
        // The time runs from here and not from the sending, so waiting for a connection uses it
        // up.
        request.WaitForResponseTicks = Now() + Ticks(request.GetResponseTimeout());
        _sendQueue.push_back(std::move(request));
    });
}

void NInstance::RemoveDurableQueueEntry(std::string_view requestId) {
    const auto removed = _persistantQueue.remove_if(
        [&](const NRequest& request) { return request.GetString("requestId") == requestId; });
    _durableQueueDirty |= removed > 0;
}

void NInstance::WriteDurableQueue() {
    if (!_durableQueueDirty || NPlatform->PersistentDataPath.empty()) return;
    // Changes made between two ticks of this timer share one write.
    _durableQueueDirty = false;
    QueuePersistor::Write(*this, _persistantQueue);
}

void NInstance::InitialisePersistentQueue() {
    // The same user keeps the queue in memory, as a reload would lose entries not yet written. An
    // empty user id never counts as the same and always reloads.
    if (!_persistantQueueUserId.empty() && _persistantQueueUserId == NPlatform->UserId) return;
    _persistantQueueUserId = NPlatform->UserId;
    _persistantQueue.clear();
    if (!NPlatform->PersistentDataPath.empty()) _persistantQueue = QueuePersistor::Read(*this);
    if (DurableQueueLoaded) DurableQueueLoaded();
    NPlatform->DebugMsg(fmt::format("_persistantQueue COUNT : {}", _persistantQueue.size()));
}

// What the server says.

void NInstance::OnMessageReceived(std::string text, const std::shared_ptr<NConnection>& connection) {
    // The captured pointer keeps the connection alive until the action runs, even if
    // TrimOldConnections removes it first.
    RequestAction([this, text, connection] { ProcessReceived(text, *connection); });
}

void NInstance::OnError(const std::string& error) {
    const bool unknownService = error.find("UNKNOWN SERVICE") != std::string::npos;
    if (unknownService) NPlatform->DebugMsg("ERROR: UNKNOWN SERVICE");
    if (unknownService || error.find("INVALID LOCATION") != std::string::npos) Disconnect();
    // Drops an address that came as connectUrl, so that the next connection uses the configured
    // one.
    BuildServiceUrl();
    Trace("ERROR:" + error);
}

void NInstance::ProcessReceived(std::string text, NConnection& connection) {
    if (IsSecure()) {
        text = Unscramble(std::move(text));
        // What is signed would have to be opened first, and nothing reads it.
        if (!connection.SessionId.empty()) return Trace("SOCKET-TAMPERED:" + text);
    }
    NPlatform->DebugMsg("RECV:" + text);
    if (const std::optional<NObject> message = NObject::FromJson(text)) ProcessObject(*message, connection);
}

void NInstance::ProcessObject(const NObject& message, NConnection& connection) {
    // A redirect stops this connection and puts a new one in front at once. The rest of the
    // message is still handled, with the old connection.
    if (const std::optional<std::string> address = message.GetString("connectUrl")) {
        _currentSocketUrl = *address;
        connection.Stop();
        _currAttemptConnection = 0;
        NewConnection();
    }
    if (const std::optional<std::string> token = message.GetString("authToken"))
        NPlatform->ExecuteOnMainThread([platform = NPlatform, token] { platform->AuthToken = *token; });

    const std::string type = message.Type().value_or("");
    // Tested before the general suffix, which this type also has.
    if (type == ".AuthenticatedConnectResponse") {
        Handshake(message, connection);
    } else if (type.ends_with("Response")) {
        if (type == ".AuthenticationResponse") SetUserId(message.GetString("userId").value_or(""));
        ProcessReceivedResponse(message, connection);
    } else if (type.ends_with("Message")) {
        NPlatform->ExecuteOnMainThread(
            [self = shared_from_this(), message] { NMessageHandler::HandleMessage(*self, message); });
    }
}

void NInstance::Handshake(const NObject& message, NConnection& connection) {
    if (message.HasErrors()) {
        NPlatform->DebugMsg(message.GetString("error").value_or(""));
        return ShutDown();
    }
    // The handshake takes two responses. The first brings a nonce and is answered with its HMAC
    // and the device's details; the second brings the sessionId and completes it. One with neither
    // is ignored.
    if (const std::optional<std::string> nonce = message.GetString("nonce")) {
        NRequest answer("AuthenticatedConnectRequest", this);
        answer.AddString("hmac",
                         OnNakamaNonce ? OnNakamaNonce(*nonce) : NPlatform->MakeHmac(*nonce, NPlatform->ApiSecret));
        answer.AddString("os", NPlatform->DeviceOS);
        answer.AddString("platform", NPlatform->Platform);
        answer.AddString("deviceId", NPlatform->DeviceId);
        if (!NPlatform->AuthToken.empty() && NPlatform->AuthToken != n_instance::kNobody)
            answer.AddString("authToken", NPlatform->AuthToken);
        if (!_sessionId.empty()) answer.AddString("sessionId", _sessionId);
        return connection.SendImmediate(std::move(answer));
    }
    const std::optional<std::string> session = message.GetString("sessionId");
    if (!session) return;
    _sessionId = connection.SessionId = *session;
    NPlatform->ExecuteOnMainThread([platform = NPlatform, token = message.GetString("authToken")] {
        platform->AuthToken = token.value_or(std::string(n_instance::kNobody));
        if (!token) platform->UserId.clear();
    });
    TakeTuning(message.GetNData("clientConfig").value_or(NData()));
    NPlatform->DebugMsg("Available");
    connection._initialised = true;
    SetAvailability(true);
    if (const std::optional<std::string> user = message.GetString("userId")) SetUserId(*user);
    // With the count back at 0, the first attempt after a later loss adds no wait.
    _currAttemptConnection = 0;
}

void NInstance::ProcessReceivedResponse(const NObject& response, NConnection& connection) {
    // The entry is taken out, so an answer that comes twice, or after its time-out, finds nothing
    // and is ignored.
    auto pending = connection._pendingRequests.extract(response.GetString("requestId").value_or(""));
    if (pending.empty()) return;
    NRequest& request = pending.mapped();
    if (request.Durable) {
        const std::string type = response.Type().value_or("");
        // Returning here also skips the callbacks. A typed response with errors from the server
        // does count as an answer and removes the entry.
        if (type.empty() || type == "ClientError") return;  // it stays queued
        RemoveDurableQueueEntry(pending.key());
    }
    request.Complete(*this, response);
}

void NInstance::SetAvailability(bool ready) {
    // Only a change is reported, but the state is stored even when nobody listens.
    if (std::exchange(_ready, ready) == ready || !NakamaAvailable) return;
    NPlatform->ExecuteOnMainThread([notify = NakamaAvailable, ready] { notify(ready); });
}

void NInstance::SetUserId(const std::string& userId) {
    NPlatform->DebugMsg("New UserId init persistent queue " + userId);
    // Keeps DrainDurableQueue from sending the former user's entries while the switch waits for
    // the main thread.
    const bool wasPaused = std::exchange(_durableQueuePaused, true);
    NPlatform->ExecuteOnMainThread([self = shared_from_this(), userId, wasPaused] {
        // Has to be set first, since InitialisePersistentQueue compares and loads by the
        // platform's UserId.
        self->NPlatform->UserId = userId;
        self->InitialisePersistentQueue();
        if (self->NakamaAuthenticated) self->NakamaAuthenticated(userId);
        self->_durableQueuePaused = wasPaused;
    });
}
