#include "engine/session/Session.h"

#include <fmt/format.h>

#include "engine/app/Engine.h"
#include "engine/core/Strings.h"
#include "engine/input/Input.h"
#include "engine/platform/Window.h"
#include "engine/scene/Scenes.h"
#include "engine/session/SessionTable.h"

namespace {

struct LineFailure {
    std::string why;
};

struct BoundLine {
    int number;
    std::string_view text;
    std::string firstWord;
    std::function<void(Session&)> play;
};

std::string WhyNoLine(const std::string& firstWord) {
    const std::vector<std::string> lines = SessionTable::LinesBeginningWith(firstWord);
    if (lines.empty()) return "no such line";
    return fmt::format("no such line; there are:\n    {}", fmt::join(lines, "\n    "));
}

}  // namespace

Session::Session(SessionOptions options)
    : m_options(std::move(options)),
      m_log(Log::Listen([this](const Log::Entry& entry) { m_logged.push_back(entry); })) {
    RegisterPlayLines();
    RegisterInputLines();
}

std::string Session::Run(std::string_view script) {
    const auto failure = [this](int number, std::string_view text, std::string_view why) {
        return fmt::format("{}:{}: {}: {}", m_options.name, number, Strings::Trim(text), why);
    };

    // All is read first, so that a slip in the last line does not cost the time of the others.
    std::vector<BoundLine> lines;
    int number = 0;
    for (std::string_view text : Strings::Split(script, '\n')) {
        ++number;
        const auto words = SplitSessionLine(text);
        if (!words) return failure(number, text, "a quote is not closed");
        if (words->empty()) continue;
        lines.push_back({number, text, words->front().text, SessionTable::Bind(*words)});
        if (!lines.back().play) return failure(number, text, WhyNoLine(words->front().text));
    }

    for (const BoundLine& line : lines) {
        try {
            LoadFirstSceneBefore(line.firstWord);
            line.play(*this);
        } catch (const LineFailure& failed) {
            return failure(line.number, line.text, failed.why);
        }
    }
    return {};
}

void Session::LoadFirstSceneBefore(std::string_view firstWord) {
    if (!m_awaitsFirstScene || m_options.firstScene.empty()) return;
    if (firstWord != "set" && firstWord != "size" && firstWord != "scene") LoadScene(m_options.firstScene);
}

void Session::Fail(const std::string& why) { throw LineFailure{why}; }

void Session::Step(int frames) {
    for (int i = 0; i < frames; ++i) {
        if (Engine::Instance().IsQuitRequested()) Fail("the game has quit");
        Engine::Instance().Step();
        if (Window::Instance().IsShown()) m_pacer.AwaitFrame(Engine::Instance().FrameSeconds());
    }
}

void Session::Play(float seconds) { Step(Engine::Instance().FramesIn(seconds)); }

bool Session::PlayUntil(const std::function<bool()>& condition, float atMostSeconds) {
    for (int framesLeft = Engine::Instance().FramesIn(atMostSeconds); !condition(); --framesLeft) {
        if (framesLeft <= 0) return false;
        Step();
    }
    return true;
}

void Session::PlayFedInput() {
    while (!InputFeed::IsDrained() && !Engine::Instance().IsQuitRequested()) Step();
}

void Session::LoadScene(const std::string& name) {
    if (!Scenes::CanLoad(name)) Fail(fmt::format("there is no scene named {}", name));
    m_awaitsFirstScene = false;
    Scenes::Load(name);
    Step();
    if (!Scenes::IsLoaded(name)) Fail(fmt::format("the scene {} did not load", name));
}

void Session::Restart() {
    if (!m_options.restart) Fail("this session was given no way to restart the game");
    m_options.restart();
    m_awaitsFirstScene = true;
}
