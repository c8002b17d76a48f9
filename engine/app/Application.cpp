#include "engine/app/Application.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdio>
#include <iostream>
#include <iterator>
#include <optional>

#include "engine/app/AssetFolders.h"
#include "engine/app/BuildInfo.h"
#include "engine/app/CommandLine.h"
#include "engine/app/Engine.h"
#include "engine/app/StartOptions.h"
#include "engine/core/CrashTrace.h"
#include "engine/core/Files.h"
#include "engine/core/LogPrinting.h"
#include "engine/model/Turntable.h"
#include "engine/platform/Window.h"
#include "engine/render/DebugDraw.h"
#include "engine/scene/Scenes.h"
#include "engine/session/Session.h"

namespace {

constexpr int kExitWell = 0;
constexpr int kExitFailed = 1;
constexpr int kExitMisused = 2;

int Complain(std::string_view message, int exitCode) {
    std::fputs(fmt::format("{}\n", message).c_str(), stderr);  // fmt::print throws where it cannot write
    return exitCode;
}

// Whoever started the game from the desktop has no terminal to read.
int RefuseToRun(const EngineOptions& options, std::string_view reason, std::string_view details = "") {
    const int exitCode = Complain(fmt::format("{}{}", reason, details), kExitFailed);
    if (options.display == EngineOptions::Display::Window) Window::ShowMessageBox(options.title, std::string(reason));
    return exitCode;
}

bool LacksWindow(const EngineOptions& options) {
    return options.display == EngineOptions::Display::Window && !Window::Instance().IsShown();
}

// False when it has no window though it should; the log has said why.
bool StartEngine(std::optional<Engine>& engine, const CommandLine& line) {
    engine.emplace(line.engine);
    for (const auto& [option, value] : line.startOptions) StartOptions::Set(option, value);
    for (const std::string& topic : line.shownTopics) DebugDraw::Show(topic);
    if (!line.view.empty() && !Turntable::Choose(line.view)) return false;
    return !LacksWindow(line.engine);
}

// For whoever looks into a fault later. A game that was started from the desktop has no terminal to read.
void KeepLog(const std::string& dataFolder, const std::string& crashFile) {
    const std::string log = dataFolder + "/log.txt";
    std::rename(log.c_str(), (dataFolder + "/log-before.txt").c_str());
    LogPrinting::KeepIn(log);
    CrashTrace::AppendTo({log, fmt::format("{}/{}", dataFolder, crashFile)});
}

int PlayScript(CommandLine line) {
    const std::optional<std::string> script =
        line.script == "-" ? std::string(std::istreambuf_iterator<char>(std::cin), {}) : Files::Read(line.script);
    if (!script) return Complain(fmt::format("cannot read {}", line.script), kExitFailed);

    const TemporaryFolder dataFolder;  // not the engine's own, which would not outlast a restart
    if (line.engine.dataFolder.empty()) line.engine.dataFolder = dataFolder.Path();

    std::optional<Engine> engine;
    Session session({.name = line.script, .firstScene = line.scene, .restart = [&] { StartEngine(engine, line); }});
    if (!StartEngine(engine, line)) return kExitFailed;
    const std::string failure = session.Run(*script);
    return failure.empty() ? kExitWell : Complain(failure, kExitFailed);
}

int PlayFreely(const CommandLine& line) {
    std::optional<Engine> engine;
    if (!StartEngine(engine, line)) {
        if (!LacksWindow(line.engine)) return kExitFailed;
        return RefuseToRun(line.engine, fmt::format("{} cannot open its window, which takes a display and OpenGL 3.3.",
                                                    line.engine.title));
    }
    if (!Scenes::CanLoad(line.scene))
        return Complain(fmt::format("there is no scene named {}", line.scene), kExitFailed);
    Scenes::Load(line.scene);
    engine->Run();
    return kExitWell;
}

}  // namespace

int Application::Run(int argc, char** argv) const {
    CommandLine line = CommandLine::Parse(std::vector<std::string_view>(argv + 1, argv + argc));
    if (!line.mistake.empty()) return Complain(fmt::format("{}; --help lists the options", line.mistake), kExitMisused);
    if (line.help) fmt::print("Usage: {} [OPTION]...\n\n{}{}", name, StartOptions::Help(), CommandLine::kOptionsHelp);
    if (line.version) fmt::print("{} {}\n", title, BuildInfo::kVersion);
    if (line.help || line.version) return kExitWell;

    line.engine.title = title;
    if (!line.view.empty()) line.scene = Turntable::kScene;
    if (line.scene.empty()) line.scene = firstScene;
    if (line.script.empty() && line.engine.dataFolder.empty()) {
        line.engine.dataFolder = UserDataFolder(name);
        line.engine.picturesFolder = UserPicturesFolder();
        if (line.engine.dataFolder.empty())
            Log::Warning("there is no home folder, so nothing will be kept; name one with --data");
    }

    if (const std::string reason = WhyAssetsAreMissing(); !reason.empty()) return RefuseToRun(line.engine, reason);

    // Two games would overwrite each other's saves.
    const FolderLock lock(line.engine.dataFolder);
    if (lock.IsHeldByAnother())
        return RefuseToRun(line.engine, fmt::format("{} is already running.", title),
                           fmt::format(" It is using {}", line.engine.dataFolder));
    if (!line.engine.dataFolder.empty()) KeepLog(line.engine.dataFolder, crashFile);
    if (!line.script.empty()) return PlayScript(line);

    // What the game says of its own workings is no player's business.
    const bool developing =
        std::ranges::any_of(line.startOptions, [this](const auto& o) { return o.first == developerOption; });
    if (!developing) LogPrinting::From(Log::Level::Warning);
    return PlayFreely(line);
}
