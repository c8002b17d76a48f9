#pragma once

#include <list>
#include <memory>
#include <string>
#include <vector>

#include "game/online/legacy/NConnection.h"

struct NDefaults {
    static constexpr int RetryBase = 2000;  // milliseconds, as are the others but the fourth
    static constexpr int RetryMax = 60000;
    static constexpr int RequestTimeout = 15000;
    static constexpr int DurableConcurrentRequests = 1;
    static constexpr int DurableDrainInterval = 100;
    static constexpr int HandshakeOffset = 2000;
};

// A client of the earlier server, which spoke in messages over a socket. It keeps a connection up, sends what is
// queued, and gives up what is not answered in time. Durable requests are kept for the user until they are answered.
//
// Nothing in the game starts one, and no reader of its messages was ever attached: no answer but a time-out arrives.
class NInstance : public std::enable_shared_from_this<NInstance> {
public:
    static constexpr std::string_view serviceUrlBase = "wss://{0}-{1}.{3}/ws/{2}/{1}";

    static NInstance& GetInstance(std::string_view name);  // made at the first need
    static std::vector<std::shared_ptr<NInstance>> AllInstances();

    // Local time in ticks of 100 ns; durations are in milliseconds.
    static int64_t Now();
    static int64_t Ticks(int milliseconds) { return TimeSpan::FromMilliseconds(milliseconds).Ticks(); }
    // Hides a text from a passing look. The way back is the same in reverse.
    static std::string Scramble(std::string text);
    static std::string Unscramble(std::string text);

    void Initialise(std::shared_ptr<INPlatform> platform);
    void Disconnect();
    void Reconnect();
    void Reset();
    void ShutDown(std::function<void()> onDone = {});
    void Send(NRequest request);

    bool Available() const { return _ready; }
    bool Authenticated() const;
    bool IsSecure() const { return NPlatform->ApiSecret.find(':') != std::string::npos; }

    // A value that makes no sense gives the default.
    int RetryBase() const { return _retryBase; }
    int RetryMax() const { return _retryMax; }
    int RequestTimeout() const { return _requestTimeout; }
    int DurableConcurrentRequests() const { return _durableConcurrentRequests; }
    int DurableDrainInterval() const { return _durableDrainInterval; }
    int HandshakeOffset() const { return _handshakeOffset; }
    void SetRetryBase(int value) { _retryBase = value > 0 ? value : NDefaults::RetryBase; }
    void SetRetryMax(int value) { _retryMax = value > _retryBase ? value : NDefaults::RetryMax; }
    void SetRequestTimeout(int value) { _requestTimeout = value > 0 ? value : NDefaults::RequestTimeout; }
    void SetDurableConcurrentRequests(int value) {
        _durableConcurrentRequests = value >= 2 ? value : NDefaults::DurableConcurrentRequests;
    }
    void SetDurableDrainInterval(int value) {
        _durableDrainInterval = value > 0 ? value : NDefaults::DurableDrainInterval;
    }
    void SetHandshakeOffset(int value) { _handshakeOffset = value > 0 ? value : NDefaults::HandshakeOffset; }

    std::list<NRequest> DurableQueueEntries() const { return _persistantQueue; }
    int RequestQueueCount() const { return static_cast<int>(_sendQueue.size()); }
    void RemoveDurableQueueEntry(std::string_view requestId);

    // For its connections.
    void RequestAction(std::function<void()> action) { _requestedActions.push_back(std::move(action)); }
    std::string NewRequestId();
    void OnMessageReceived(std::string text, const std::shared_ptr<NConnection>& connection);
    void OnError(const std::string& error);

    const std::string Name;
    std::shared_ptr<INPlatform> NPlatform;
    bool TraceMessages = false;
    bool DurableQueueRunning = false;
    std::function<void()> DurableQueueLoaded;
    std::function<std::string(const std::string& nonce)> OnNakamaNonce;
    std::function<void(bool available)> NakamaAvailable;
    std::function<void(const std::string& userId)> NakamaAuthenticated;

private:
    explicit NInstance(std::string name);

    void Trace(std::string_view text) const;
    void RunLoop();
    void RunRequestedActions();
    void ConnectIfRequired();
    void TrimOldConnections();
    void DrainDurableQueue();
    void DrainSendQueue();
    void TimeOutPendingRequests();
    void WriteDurableQueue();

    void BuildServiceUrl();
    void NewConnection();
    void ComputeNextReconnect();
    int ComputeSleepPeriod(int attempt);
    void SetAvailability(bool ready);
    void TakeTuning(const NData& config);  // the defaults for what it lacks
    void SetUserId(const std::string& userId);
    void InitialisePersistentQueue();
    void StopConnections();

    void ProcessReceived(std::string text, NConnection& connection);
    void ProcessObject(const NObject& message, NConnection& connection);
    void Handshake(const NObject& message, NConnection& connection);
    void ProcessReceivedResponse(const NObject& response, NConnection& connection);
    static NObject CreateTimeout(const NRequest& request);

    bool _paused = false;
    std::string _sessionId;
    std::list<NRequest> _sendQueue;
    std::list<NRequest> _persistantQueue;
    std::list<std::function<void()>> _requestedActions;
    std::string _persistantQueueUserId;
    std::list<std::shared_ptr<NConnection>> _connections;  // the one in use first
    std::unique_ptr<INakamaTimer> _mainLoopTimer, _durableWriteTimer;
    bool _durableQueueDirty = false;
    int64_t _requestCounter = 0;
    std::string _currentSocketUrl;
    bool _ready = false;
    bool _durableQueuePaused = false;
    int64_t _durableDrainTimer = 0;  // local times
    int64_t _nextReconnect = 0;
    int _currAttemptConnection = 0;

    int _retryBase = NDefaults::RetryBase;
    int _retryMax = NDefaults::RetryMax;
    int _requestTimeout = NDefaults::RequestTimeout;
    int _durableConcurrentRequests = NDefaults::DurableConcurrentRequests;
    int _durableDrainInterval = NDefaults::DurableDrainInterval;
    int _handshakeOffset = NDefaults::HandshakeOffset;
};
