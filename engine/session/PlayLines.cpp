// The lines of a session that set the stage, let time pass, and look.
#include <fmt/ranges.h>

#include <algorithm>
#include <filesystem>

#include "engine/app/Engine.h"
#include "engine/app/StartOptions.h"
#include "engine/core/SharedRandom.h"
#include "engine/core/WallClock.h"
#include "engine/data/Values.h"
#include "engine/input/Selection.h"
#include "engine/platform/Preferences.h"
#include "engine/platform/Window.h"
#include "engine/render/Graphics.h"
#include "engine/render/WarmUp.h"
#include "engine/scene/Scenes.h"
#include "engine/session/Onlooker.h"
#include "engine/session/Session.h"
#include "engine/session/SessionTable.h"
#include "engine/text/TextLabel.h"

namespace {

// Its next noon.
void SkipToWeekday(Session& session, const SessionArguments& line) {
    // In the order of std::chrono::weekday, which counts from Sunday as 0, because the index found
    // here becomes the weekday.
    constexpr std::string_view kNames[] = {"Sunday",   "Monday", "Tuesday", "Wednesday",
                                           "Thursday", "Friday", "Saturday"};
    const auto name = std::ranges::find(kNames, line.Text(0));
    // Fail throws, so below this line the index is one of a real day.
    if (name == std::end(kNames)) session.Fail("there is no such day");
    const std::chrono::weekday wanted(static_cast<unsigned>(name - std::begin(kNames)));
    const auto today = std::chrono::floor<std::chrono::days>(WallClock::UtcNow());
    // Weekdays subtract modulo 7, so the difference is 0 to 6 days and never negative: from a
    // Friday to Monday it is 3.
    WallClock::Moment noon = today + (wanted - std::chrono::weekday(today)) + std::chrono::hours(12);
    // This can be so only if the wanted day is today and its noon is over. The extra week keeps
    // the clock from being turned back.
    if (noon < WallClock::UtcNow()) noon += std::chrono::weeks(1);
    WallClock::Set(noon);
    session.Step();
}

void SaveShot(Session& session, const SessionArguments& line) {
    const std::filesystem::path path = std::filesystem::path("shots") / line.Text(0);  // an absolute one stays as it is
    // With an error code create_directories does not throw. If the folder could not be made, the
    // picture cannot be written either, and the line fails on that with the full path.
    std::error_code reportedBySaving;
    std::filesystem::create_directories(path.parent_path(), reportedBySaving);
    if (!Graphics::SavePicture(path.string())) session.Fail(fmt::format("cannot write {}", path.string()));
}

// Its kind follows from how it is written: 3, 0.5 or "text".
void SetPreference(Session&, const SessionArguments& line) {
    const SessionWord& value = line.Word(1);
    // Number() is asked first because it is empty for a quoted word; ParseValue alone would see
    // just the text and store "3" in quotes as an int. A number that does not parse as a whole one
    // goes on to the float below.
    if (int whole = 0; value.Number() && ParseValue(value.text, whole)) return Preferences::SetInt(line.Text(0), whole);
    if (value.Number()) return Preferences::SetFloat(line.Text(0), *value.Number());
    Preferences::SetString(line.Text(0), value.text);
}

// Finds out the stored kind by reading the key twice with different fallbacks. A stored int of 5
// gives 5 both times, while a text gives 0 and then 1, which shows that it is no int. A single
// fallback could not be told from a stored value that happens to equal it.
Finding HasPreference(Session&, const SessionArguments& line) {
    const std::string& key = line.Text(0);
    if (!Preferences::Has(key)) return {false, "it is not set"};

    // Asked for as another kind, a preference gives the fallback.
    const bool isInt = Preferences::GetInt(key, 0) == Preferences::GetInt(key, 1);
    const bool isFloat = Preferences::GetFloat(key, 0) == Preferences::GetFloat(key, 1);
    const std::string value = isInt     ? FormatValue(Preferences::GetInt(key))
                              : isFloat ? FormatValue(Preferences::GetFloat(key))
                                        : Preferences::GetString(key);
    // Without a VALUE it is enough that the key is set. Otherwise the two are compared as text, so
    // the line has to write a number just as FormatValue does.
    return {!line.Has(1) || value == line.Text(1), fmt::format("it is {}", value)};
}

// A part of a label's text is enough, so "Play" also holds for "Play again". Aiming at a text is
// stricter and needs the whole of it.
Finding ShowsText(Session&, const SessionArguments& line) {
    const auto says = [&](const TextLabel* label) {
        return label->ShownText().find(line.Text(0)) != std::string::npos;
    };
    return {std::ranges::any_of(Onlooker::ShownLabels(), says), Onlooker::ListShownTexts()};
}

// What a name or path leads to, for the three "object" checks. `active` is never set without
// `exist`, and `seen` is worded to serve as the message of whichever check fails.
struct Namesakes {
    bool exist = false;
    bool active = false;
    std::string seen;
};

Namesakes LookForObject(const std::string& nameOrPath) {
    const std::vector<SceneObject*> objects = Onlooker::ObjectsNamed(nameOrPath);
    if (objects.empty()) return {.seen = "there is no such object"};
    // One active object among several of the same name decides the answer. With two objects named
    // Coin, one of them hidden, "active" holds and "inactive" does not; "inactive" needs all of
    // them hidden and at least one to exist.
    const auto active = std::ranges::find_if(objects, &SceneObject::IsActiveInHierarchy);
    if (active == objects.end()) return {true, false, objects.front()->Path() + " is hidden"};
    return {true, true, (*active)->Path() + " is active"};
}

// Levels are compared by order, so asking from Warning also finds errors. All offending entries go
// into one message, each on its own line.
void ExpectNoneLogged(Session& session, Log::Level fromLevel) {
    std::string found;
    for (const Log::Entry& entry : session.Logged())
        if (entry.level >= fromLevel) found += fmt::format("\n    {} ({})", entry.message, entry.origin);
    if (!found.empty()) session.Fail("the log has" + found);
}

// Looks through entries of any level, oldest first, and reports the first that contains the text.
// Entries gathered before this line count too, back to the last "clear log".
Finding HasLogged(Session& session, const SessionArguments& line) {
    for (const Log::Entry& entry : session.Logged())
        if (entry.message.find(line.Text(0)) != std::string::npos) return {true, "the log has " + entry.message};
    return {false, "the log has no such entry"};
}

void AddStageLines() {
    SessionTable::AddAction("scene NAME",
                            [](Session& session, const SessionArguments& line) { session.LoadScene(line.Text(0)); });
    SessionTable::AddAction("size #WIDTH #HEIGHT", [](Session& session, const SessionArguments& line) {
        Window::Instance().SetSize(line.Int(0), line.Int(1));
        // One frame is played so that the next line finds the game already running at the new
        // size. The lines below that change the clock or the pause do likewise.
        session.Step();
    });
    SessionTable::AddAction("set preference KEY VALUE", SetPreference);
    SessionTable::AddAction("set option NAME [VALUE]", [](Session& session, const SessionArguments& arguments) {
        // An undeclared name stops the line here, before anything is set.
        if (!StartOptions::IsDeclared(arguments.Text(0))) session.Fail("the game has no such option");
        StartOptions::Set(arguments.Text(0), arguments.Has(1) ? arguments.Text(1) : "");
    });
    SessionTable::AddAction("wait #SECONDS",
                            [](Session& session, const SessionArguments& line) { session.Play(line.Number(0)); });
    SessionTable::AddAction("step [#FRAMES]",
                            [](Session& session, const SessionArguments& line) { session.Step(line.Int(0, 1)); });
    SessionTable::AddAction("rate #FRAMES", [](Session&, const SessionArguments& line) {
        // A rate of 0 would give a frame no finite length, so anything below 1 becomes 1.
        Engine::Instance().SetFrameRate(std::max(1.f, line.Number(0)));
    });
    SessionTable::AddAction("seed #NUMBER",
                            [](Session&, const SessionArguments& line) { SharedRandom::Seed(line.Int(0)); });
    SessionTable::AddAction("skip #HOURS hours", [](Session& session, const SessionArguments& line) {
        // Hours may be fractions and are rounded to whole seconds: 1.5 gives 5400.
        WallClock::Skip(std::chrono::seconds(Math::RoundToInt(line.Number(0) * 3600)));
        session.Step();
    });
    SessionTable::AddAction("skip to WEEKDAY", SkipToWeekday);
    // One loop adds both lines. `paused` is captured by value, as the function is called long
    // after the loop has ended.
    for (const bool paused : {true, false})
        SessionTable::AddAction(paused ? "pause" : "resume", [paused](Session& session, const SessionArguments&) {
            Engine::Instance().SetPaused(paused);
            session.Step();
        });
    SessionTable::AddAction("restart", [](Session& session, const SessionArguments&) { session.Restart(); });
    SessionTable::AddAction("shot FILE", SaveShot);
    SessionTable::AddAction("report cold draws", [](Session&, const SessionArguments&) { WarmUp::ReportColdDraws(); });
}

void AddObjectChecks() {
    SessionTable::AddCheck("object NAME", [](Session&, const SessionArguments& line) {
        const Namesakes found = LookForObject(line.Text(0));
        return Finding{found.exist, found.seen};
    });
    SessionTable::AddCheck("object NAME active", [](Session&, const SessionArguments& line) {
        const Namesakes found = LookForObject(line.Text(0));
        return Finding{found.active, found.seen};
    });
    SessionTable::AddCheck("object NAME inactive", [](Session&, const SessionArguments& line) {
        const Namesakes found = LookForObject(line.Text(0));
        return Finding{found.exist && !found.active, found.seen};
    });
    SessionTable::AddCheck("selected NAME", [](Session&, const SessionArguments& line) {
        const SceneObject* selected = Selection::Current();
        if (!selected) return Finding{false, "nothing is selected"};
        // Several objects may share the name, and it is enough that the selected one is among
        // them.
        return Finding{std::ranges::count(Onlooker::ObjectsNamed(line.Text(0)), selected) > 0,
                       selected->Path() + " is selected"};
    });
}

// The two "expect log none" lines are actions although they begin like checks. Bind tries actions
// first, so they are found whole; they look once, and have no "wait" or "no" form.
void AddLogLines() {
    SessionTable::AddAction("expect log none error", [](Session& session, const SessionArguments&) {
        ExpectNoneLogged(session, Log::Level::Error);
    });
    SessionTable::AddAction("expect log none warning", [](Session& session, const SessionArguments&) {
        ExpectNoneLogged(session, Log::Level::Warning);
    });
    // Empties the session's own list, so that later log lines judge just what is logged from here
    // on.
    SessionTable::AddAction("clear log", [](Session& session, const SessionArguments&) { session.Logged().clear(); });
    SessionTable::AddCheck("log TEXT", HasLogged);
}

}  // namespace

// Every Session calls this on tables that all sessions share. That is harmless to repeat, because
// a pattern added again replaces its earlier entry.
void RegisterPlayLines() {
    AddStageLines();
    AddObjectChecks();
    AddLogLines();
    SessionTable::AddCheck("text TEXT", ShowsText);
    SessionTable::AddCheck("preference KEY [VALUE]", HasPreference);
    // The same pattern is also an action, but the two kinds have separate tables: "scene Home"
    // loads the scene, "expect scene Home" looks whether it is loaded.
    SessionTable::AddCheck("scene NAME", [](Session&, const SessionArguments& line) {
        std::vector<std::string> names;
        for (const Scene* scene : Scenes::Loaded()) names.push_back(scene->Name());
        return Finding{Scenes::IsLoaded(line.Text(0)), fmt::format("loaded are {}", fmt::join(names, ", "))};
    });
    // This can hold after the game has quit, although Step then fails, because PlayUntil asks the
    // check before it plays a frame.
    SessionTable::AddCheck("quit", [](Session&, const SessionArguments&) {
        const bool quit = Engine::Instance().IsQuitRequested();
        return Finding{quit, quit ? "the game has quit" : "the game goes on"};
    });
}
