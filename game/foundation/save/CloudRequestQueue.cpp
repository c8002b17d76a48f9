/*
 * Sends cloud save requests one at a time and hands each answer to its callback on the thread that
 * calls Update. The service replies into a mailbox shared with the request, and the next request
 * starts only once the front one is answered or has timed out.
 */
#include "game/foundation/save/CloudRequestQueue.h"

#include <mutex>

#include "engine/core/Time.h"

// All that the service's thread touches.
struct CloudRequestQueue::Mailbox {
    std::mutex lock;
    std::optional<CloudSaveService::Answer> answer;
};

void CloudRequestQueue::Add(Send send, OnAnswer onAnswer) {
    m_requests.push_back({std::move(send), std::move(onAnswer)});
    Update();
}

void CloudRequestQueue::Update() {
    while (!m_requests.empty()) {
        if (!m_requests.front().mailbox) Start(m_requests.front());
        std::optional<CloudSaveService::Answer> answer = TakeAnswer(m_requests.front());
        if (!answer) return;
        // Taken out and popped before the call, since the callback may Add a request and so enter
        // Update again.
        const OnAnswer onAnswer = std::move(m_requests.front().onAnswer);
        m_requests.pop_front();
        onAnswer(std::move(*answer));
    }
}

void CloudRequestQueue::Start(Request& request) {
    request.mailbox = std::make_shared<Mailbox>();
    request.sentAt = Time::UnscaledNow();
    // Holds its own share of the mailbox, so a reply after a timeout still has somewhere to go and
    // is never read.
    const auto reply = [mailbox = request.mailbox](CloudSaveService::Answer answer) {
        const std::scoped_lock guard(mailbox->lock);
        mailbox->answer = std::move(answer);
    };
    if (!CloudSaveService::Exists() || !CloudSaveService::Instance().IsSignedIn())
        return reply({.status = CloudSaveService::Status::AuthenticationError, .opened = false});
    request.send(CloudSaveService::Instance(), reply);
}

std::optional<CloudSaveService::Answer> CloudRequestQueue::TakeAnswer(Request& request) {
    const std::scoped_lock guard(request.mailbox->lock);
    // An answer that has arrived wins, however late.
    if (!request.mailbox->answer && Time::UnscaledNow() - request.sentAt > kPatience)
        return CloudSaveService::Answer{.status = CloudSaveService::Status::TimeoutError, .opened = false};
    return std::move(request.mailbox->answer);
}
