/*
 * Sends every request through Take, which notes its name and then either runs the answer or queues
 * it for AnswerNext. Reads, commits and deletes share one saved game and one status, and the saved
 * game changes only under Success.
 */
#pragma once

#include <deque>
#include <vector>

#include "game/foundation/save/CloudSaveService.h"

// A cloud that holds one saved game. It answers at once, or, while it is slow, when the test says so.
class FakeCloud final : public CloudSaveService {
public:
    bool IsSignedIn() const override { return signedIn; }
    void Read(std::string_view, Reply reply) override {
        // The status and the bytes are looked up when the answer runs, so a test may still change
        // them while a slow request waits.
        Take("read", [this, reply] { reply({.status = status, .bytes = savedGame}); });
    }
    void Commit(std::string_view, std::string, std::string bytes, Reply reply) override {
        Take("commit", [this, bytes, reply] { Store(bytes, reply); });
    }
    void Delete(std::string_view, Reply reply) override {
        Take("delete", [this, reply] { Store(std::nullopt, reply); });
    }

    void AnswerNext() {
        // Something must be waiting. A request that the reply makes joins at the back, so the
        // front is still the answered one when it is removed.
        m_waiting.front()();
        m_waiting.pop_front();
    }

    bool signedIn = true;
    bool slow = false;
    Status status = Status::Success;
    std::optional<std::string> savedGame;
    std::vector<std::string> requests;

private:
    void Take(std::string request, std::function<void()> answer) {
        requests.push_back(std::move(request));
        if (slow)
            m_waiting.push_back(std::move(answer));
        else
            answer();
    }
    void Store(std::optional<std::string> bytes, const Reply& reply) {
        if (status == Status::Success) savedGame = std::move(bytes);
        reply({.status = status});
    }

    std::deque<std::function<void()>> m_waiting;
};
