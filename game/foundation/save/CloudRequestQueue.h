#pragma once

#include <deque>
#include <functional>
#include <memory>

#include "game/foundation/save/CloudSaveService.h"

// Sends requests to the cloud one at a time and in order, so that a slow delete cannot overtake the save after it, and
// brings their answers to the main thread.
class CloudRequestQueue {
public:
    static constexpr float kPatience = 30;  // unscaled seconds, after which a request counts as timed out

    using Send = std::function<void(CloudSaveService&, CloudSaveService::Reply)>;
    using OnAnswer = std::function<void(CloudSaveService::Answer)>;

    // Sent within the call if nothing is before it. `onAnswer` runs on the main thread, here or in Update.
    void Add(Send send, OnAnswer onAnswer);
    void Update();

private:
    struct Mailbox;
    struct Request {
        Send send;
        OnAnswer onAnswer;
        std::shared_ptr<Mailbox> mailbox;  // once it is sent; an answer that comes too late is lost with it
        double sentAt = 0;
    };

    static void Start(Request& request);
    static std::optional<CloudSaveService::Answer> TakeAnswer(Request& request);

    std::deque<Request> m_requests;
};
