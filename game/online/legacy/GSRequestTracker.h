/*
 * Sends typed requests and keeps a list of those still waiting for an answer. Send() enters the
 * request in the list, tells the onSent watcher and passes the request on with its callbacks
 * wrapped. The wrapper runs the caller's callback, tells the onReceived watcher and takes the
 * entry off the list. An entry without a response stays until StopTracking() is called.
 */
#pragma once

#include <functional>
#include <list>
#include <memory>
#include <string>

#include "engine/core/PerRun.h"
#include "game/foundation/data/Guid.h"
#include "game/online/transport/NData.h"

// Watches typed requests on their way to the earlier server.
class GSRequestTracker {
public:
    // The guid is the id that both watchers get, by which a response can be matched to its
    // request.
    struct TrackedRequest {
        std::string guid = NewGuid();
    };
    using Watcher = std::function<void(const std::string& id, const std::string& json, const NData::Dictionary& data)>;

    static Watcher& OnRequestSent() { return PerRun<State>().onSent; }
    static Watcher& OnResponseReceived() { return PerRun<State>().onReceived; }
    static const std::list<std::shared_ptr<TrackedRequest>>& m_trackedRequests() { return PerRun<State>().tracked; }

    template <class Request>
    static void Send(Request& request, typename Request::Callback callback) {
        // Tracking starts before the sending, so the onSent watcher runs ahead of any response.
        const auto tracked = StartTracking(request);
        request.Send(Tracked<Request>(tracked, std::move(callback)));
    }
    template <class Request>
    static void Send(Request& request, typename Request::Callback successCallback,
                     typename Request::Callback errorCallback) {
        // Both callbacks share one entry, and whichever runs first removes it.
        const auto tracked = StartTracking(request);
        request.Send(Tracked<Request>(tracked, std::move(successCallback)),
                     Tracked<Request>(tracked, std::move(errorCallback)));
    }
    static void StopTracking(const std::shared_ptr<TrackedRequest>& request) {
        // Compares pointers, and does nothing when the entry has already gone.
        PerRun<State>().tracked.remove(request);
    }

private:
    struct State {
        std::list<std::shared_ptr<TrackedRequest>> tracked;
        Watcher onSent, onReceived;
    };

    static std::shared_ptr<TrackedRequest> StartTracking(const auto& request) {
        // A copy of the pointer, so the entry stays alive even if the watcher stops the tracking.
        const auto tracked = PerRun<State>().tracked.emplace_back(std::make_shared<TrackedRequest>());
        if (OnRequestSent()) OnRequestSent()(tracked->guid, request.JSONString(), request.JSONData());
        return tracked;
    }
    template <class Request>
    static typename Request::Callback Tracked(std::shared_ptr<TrackedRequest> tracked,
                                              typename Request::Callback callback) {
        // The caller's callback may be empty. While it runs, its request is still in the list.
        return [tracked, callback](const auto& response) {
            if (callback) callback(response);
            if (OnResponseReceived()) OnResponseReceived()(tracked->guid, response.JSONString(), response.JSONData());
            StopTracking(tracked);
        };
    }
};
