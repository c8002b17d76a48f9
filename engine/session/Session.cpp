/*
 * Reads a whole script into bound lines and then plays them in order against the engine. Reading
 * puts the lines of an included file in the place of its "include" line and binds the others
 * through SessionTable, whose patterns the constructor has to register first. A line that cannot
 * go on throws a Failure, and Run turns it into the text it returns. Frames pass through Step,
 * which watches for the game's end, calls the callback and keeps the pace. The first scene is
 * loaded as late as possible, and Restart makes it due again.
 */
#include "engine/session/Session.h"

#include <fmt/ranges.h>

#include <filesystem>

#include "engine/app/Engine.h"
#include "engine/core/Files.h"
#include "engine/core/Strings.h"
#include "engine/core/WallClock.h"
#include "engine/input/Input.h"
#include "engine/platform/Window.h"
#include "engine/scene/Scenes.h"
#include "engine/session/SessionTable.h"

namespace {

// The script itself is at depth 0, so eight levels of files can be read below it and the ninth
// fails.
constexpr int kMostIncludes = 8;  // within one another; a file that includes itself would never end

// A line ready to be played, with what a message needs to point at it: its own file, even if
// included, and its number there. The first word is kept because the split words are gone by the
// time it is played.
struct BoundLine {
    std::string file;
    int number = 0;
    std::string text;
    std::string firstWord;
    std::function<void(Session&)> play;

    std::string Failure(std::string_view why) const { return fmt::format("{}:{}: {}: {}", file, number, text, why); }
};

// Needs at least one word; ReadLines has skipped empty lines before it asks.
std::string WhyNoLine(const std::vector<SessionWord>& words) {
    if (SessionTable::IsCheck(words)) return "this is a check: put \"expect\" or \"wait\" before it";
    const std::vector<std::string> lines = SessionTable::LinesBeginningWith(words.front().text);
    if (lines.empty()) return "no such line";
    return fmt::format("no such line; there are:\n    {}", fmt::join(lines, "\n    "));
}

// The file that an "include" line names, whose path is relative to the file that has the line.
void ReadIncluded(const BoundLine& line, const std::string& path, int depth, std::vector<BoundLine>& lines);

void ReadLines(const std::string& file, std::string_view script, int depth, std::vector<BoundLine>& lines) {
    int number = 0;
    for (std::string_view text : Strings::Split(script, '\n')) {
        // The number goes up before any line is skipped, so blank lines and comments count as they
        // do in an editor.
        BoundLine line{.file = file, .number = ++number, .text = std::string(Strings::Trim(text))};
        const auto words = SplitSessionLine(text);
        if (!words) throw Session::Failure{line.Failure("a quote is not closed")};
        if (words->empty()) continue;
        line.firstWord = words->front().text;
        // Handled here and not in the table, because the included lines must be known before the
        // first line is played.
        if (const auto included = SessionArguments::Match("include FILE", *words)) {
            ReadIncluded(line, included->Text(0), depth + 1, lines);
            continue;
        }
        line.play = SessionTable::Bind(*words);
        if (!line.play) throw Session::Failure{line.Failure(WhyNoLine(*words))};
        lines.push_back(std::move(line));
    }
}

void ReadIncluded(const BoundLine& line, const std::string& path, int depth, std::vector<BoundLine>& lines) {
    if (depth > kMostIncludes) throw Session::Failure{line.Failure("too many files within one another")};
    // "tests/a.txt" that includes "b.txt" reads "tests/b.txt". A name without a folder leaves the
    // path relative to the working directory.
    const std::string file = (std::filesystem::path(line.file).parent_path() / path).string();
    const std::optional<std::string> script = Files::Read(file);
    if (!script) throw Session::Failure{line.Failure("cannot read " + file)};
    ReadLines(file, *script, depth, lines);
}

}  // namespace

// The listener holds `this`, so a session must stay where it was made. m_log is declared after
// m_logged, so the list exists before the first entry can arrive and outlives the subscription.
Session::Session(SessionOptions options)
    : m_options(std::move(options)),
      m_log(Log::Listen([this](const Log::Entry& entry) { m_logged.push_back(entry); })) {
    RegisterPlayLines();
    RegisterInputLines();
}

std::string Session::Run(std::string_view script) {
    // All is read first, so that a slip in the last line does not cost the time of the others.
    std::vector<BoundLine> lines;
    // A failure from reading already names its file and line, so it is returned as it is. One from
    // playing gets them from the line being played.
    try {
        ReadLines(m_options.name, script, 0, lines);
    } catch (const Failure& failed) {
        return failed.why;
    }

    for (const BoundLine& line : lines) {
        try {
            // Inside the try, so that a first scene that fails to load is reported at the line
            // that needed it.
            LoadFirstSceneBefore(line.firstWord);
            line.play(*this);
        } catch (const Failure& failed) {
            return line.Failure(failed.why);
        }
    }
    return {};
}

void Session::LoadFirstSceneBefore(std::string_view firstWord) {
    if (!m_awaitsFirstScene || m_options.firstScene.empty()) return;
    if (firstWord != "set" && firstWord != "size" && firstWord != "scene") LoadScene(m_options.firstScene);
}

void Session::Fail(const std::string& why) { throw Failure{why}; }

void Session::Step(int frames) {
    for (int i = 0; i < frames; ++i) {
        // Asked before each frame: the frame in which the game quits is still completed, and only
        // a further one fails.
        if (Engine::Instance().IsQuitRequested()) Fail("the game has quit");
        Engine::Instance().Step();
        if (m_afterEachFrame) m_afterEachFrame();
        // Only a visible window is held to real time; without one the frames follow at full speed.
        if (Window::Instance().IsShown()) m_pacer.AwaitFrame(Engine::Instance().FrameSeconds());
    }
}

void Session::Play(float seconds) { Step(Engine::Instance().FramesIn(seconds)); }

bool Session::PlayUntil(const std::function<bool()>& condition, float atMostSeconds) {
    // The condition is asked before the first frame and again after each one. With 2 frames left
    // it is asked three times, and with none just once.
    for (int framesLeft = Engine::Instance().FramesIn(atMostSeconds); !condition(); --framesLeft) {
        if (framesLeft <= 0) return false;
        Step();
    }
    return true;
}

// Leaves the loop when the game quits, so that a press that ends the game does not make its own
// line fail in Step.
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
    // Taken before the restart, which sets the clock anew. The log and the callback after each
    // frame stay with the session.
    const WallClock::Moment now = WallClock::UtcNow();
    m_options.restart();
    WallClock::Set(now);  // or else it would be the first day again
    m_awaitsFirstScene = true;
}
