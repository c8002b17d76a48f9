#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/app/FramePacer.h"
#include "engine/core/Log.h"
#include "engine/core/Signal.h"

struct SessionOptions {
    std::string name = "session";  // for messages
    // Loaded after the "set" and "size" lines at the top, unless a "scene" line comes first.
    std::string firstScene;
    std::function<void()> restart;  // ends the engine and begins another on the same data folder
};

// Plays lines of text against the running engine, a frame at a time; docs/sessions.md lists them. In a test:
//
//     TestWorld world;
//     EXPECT_EQ(Session().Run("scene Home\n tap \"Play\"\n wait text \"Missions\""), "");
class Session {
public:
    explicit Session(SessionOptions options = {});

    // Empty when every line held. Otherwise the first that did not, with its number and what was there instead.
    [[nodiscard]] std::string Run(std::string_view script);

    // For the lines of SessionTable:
    struct Failure {
        std::string why;
    };
    [[noreturn]] void Fail(const std::string& why);  // throws one
    void Step(int frames = 1);
    void Play(float seconds);
    bool PlayUntil(const std::function<bool()>& condition, float atMostSeconds);
    void PlayFedInput();  // until the game has seen all of it
    void LoadScene(const std::string& name);
    void Restart();
    void AfterEachFrame(std::function<void()> look) { m_afterEachFrame = std::move(look); }  // over restarts, too
    std::vector<Log::Entry>& Logged() { return m_logged; }

private:
    void LoadFirstSceneBefore(std::string_view firstWord);

    SessionOptions m_options;
    bool m_awaitsFirstScene = true;
    FramePacer m_pacer;
    std::function<void()> m_afterEachFrame;
    std::vector<Log::Entry> m_logged;
    Subscription m_log;
};
