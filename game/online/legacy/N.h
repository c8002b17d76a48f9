/*
 * Gives static access to the NInstance named "default". Each call looks the instance up and
 * forwards to it, so no state is kept here.
 */
#pragma once

#include "game/online/legacy/NInstance.h"

// The client of the earlier server that everybody uses who names none.
class N : public NDefaults {
public:
    static NInstance& Instance() { return NInstance::GetInstance("default"); }
    // Returns a reference, so an assignment through it changes the instance itself.
    // TraceMessages() works the same way: N::TraceMessages() = true turns tracing on.
    static std::shared_ptr<INPlatform>& NPlatform() { return Instance().NPlatform; }

    static bool Available() { return Instance().Available(); }
    static bool Authenticated() { return Instance().Authenticated(); }
    // Counts the entries of the durable queue, while RequestQueueCount() asks the instance for its
    // own count.
    static int DurableQueueCount() { return static_cast<int>(Instance().DurableQueueEntries().size()); }
    static int RequestQueueCount() { return Instance().RequestQueueCount(); }
    static bool& TraceMessages() { return Instance().TraceMessages; }
    static auto& DurableQueueLoaded() { return Instance().DurableQueueLoaded; }
    static auto& OnNakamaNonce() { return Instance().OnNakamaNonce; }
    static auto& NakamaAvailable() { return Instance().NakamaAvailable; }
    static auto& NakamaAuthenticated() { return Instance().NakamaAuthenticated; }

    static void Initialise(std::shared_ptr<INPlatform> platform) { Instance().Initialise(std::move(platform)); }
    static void ShutDown() { Instance().ShutDown(); }
    static void Disconnect() { Instance().Disconnect(); }
    static void Reconnect() { Instance().Reconnect(); }
    static void Reset() { Instance().Reset(); }
    static void Send(const NRequest& request) { Instance().Send(request); }
    // Takes the request by value, so the Durable mark does not show on the caller's copy.
    static void SendDurable(NRequest request) {
        request.Durable = true;
        Send(request);
    }
};
