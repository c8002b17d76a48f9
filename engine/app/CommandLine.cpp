#include "engine/app/CommandLine.h"

#include <fmt/format.h>

#include <cstdlib>

#include "engine/app/StartOptions.h"
#include "engine/core/Files.h"
#include "engine/core/Strings.h"
#include "engine/data/Values.h"

const char* const CommandLine::kOptionsHelp =
    R"(  --size WIDTHxHEIGHT  the window's size (1280x720)
  --fullscreen         fill the screen; F11 switches, and the next start remembers it
  --scene NAME         begin with this scene
  --view FILE          show a model or a template on a turntable
  --show TOPIC,...     draw over the picture: colliders, bounds, rects, paths
  --headless           without a window or sound
  --script FILE        play a session (docs/sessions.md), "-" for the standard input
  --data DIR           keep saves and preferences there
  --version            print the version
  --help               print this

In the game, F1 names the object under the pointer with its file and line.
In a checkout, scenes are loaded again when one of their files changes.
)";

namespace {

bool ReadWindowSize(std::string_view text, EngineOptions& options) {
    const std::vector<std::string_view> sides = Strings::Split(text, 'x');
    return sides.size() == 2 && ParseValue(sides[0], options.width) && ParseValue(sides[1], options.height) &&
           options.width > 0 && options.height > 0;
}

}  // namespace

CommandLine CommandLine::Parse(std::span<const std::string_view> arguments) {
    CommandLine line;
    bool headless = false, fullScreen = false;
    std::string size, topics;
    const std::pair<std::string_view, bool*> switches[] = {{"--help", &line.help},
                                                           {"-h", &line.help},
                                                           {"--version", &line.version},
                                                           {"--headless", &headless},
                                                           {"--fullscreen", &fullScreen}};
    const std::pair<std::string_view, std::string*> values[] = {
        {"--size", &size},   {"--scene", &line.scene},   {"--view", &line.view},
        {"--show", &topics}, {"--script", &line.script}, {"--data", &line.engine.dataFolder}};
    const auto find = [](const auto& options, std::string_view name) -> decltype(options[0].second) {
        for (const auto& [known, field] : options)
            if (known == name) return field;
        return nullptr;
    };

    for (size_t i = 0; i < arguments.size(); ++i) {
        const std::string_view name = arguments[i];
        if (bool* flag = find(switches, name)) {
            *flag = true;
            continue;
        }
        std::string* value = find(values, name);
        if (name.starts_with("--") && StartOptions::IsDeclared(name.substr(2))) {
            value = &line.startOptions.emplace_back(name.substr(2), "").second;
            if (!StartOptions::NeedsValue(name.substr(2))) continue;
        }
        if (!value) return {.mistake = fmt::format("no such option: {}", name)};
        if (++i == arguments.size() || arguments[i].empty() || arguments[i].starts_with("--"))
            return {.mistake = fmt::format("{} needs a value", name)};
        *value = arguments[i];
    }
    if (!size.empty() && !ReadWindowSize(size, line.engine))
        return {.mistake = fmt::format("--size needs something like 1280x720, not {}", size)};
    if (fullScreen || !size.empty()) line.engine.fullScreen = fullScreen;

    for (std::string_view topic : Strings::Words(topics, ", ")) line.shownTopics.emplace_back(topic);
    line.engine.display = headless ? EngineOptions::Display::Offscreen : EngineOptions::Display::Window;
    line.engine.sound = headless || !line.script.empty() ? EngineOptions::Sound::None : EngineOptions::Sound::Device;
    line.engine.clock = line.script.empty() ? EngineOptions::Clock::Real : EngineOptions::Clock::ByHand;
    return line;
}

std::string UserDataFolder(std::string_view programName) {
    const char* dataHome = std::getenv("XDG_DATA_HOME");
    if (dataHome && dataHome[0] == '/') return fmt::format("{}/{}", dataHome, programName);
    const char* home = std::getenv("HOME");
    return home && home[0] ? fmt::format("{}/.local/share/{}", home, programName) : "";
}

std::string UserPicturesFolder() {
    const char* home = std::getenv("HOME");
    if (!home || !home[0]) return "";
    const char* configHome = std::getenv("XDG_CONFIG_HOME");
    const std::string config = configHome && configHome[0] == '/' ? configHome : fmt::format("{}/.config", home);
    const std::string folders = Files::Read(config + "/user-dirs.dirs").value_or("");
    constexpr std::string_view kSetting = "XDG_PICTURES_DIR=\"", kHome = "$HOME";
    for (std::string_view line : Strings::Split(folders, '\n')) {
        if (!line.starts_with(kSetting)) continue;
        line.remove_prefix(kSetting.size());
        const std::string_view folder = line.substr(0, line.find('"'));
        if (folder.starts_with(kHome)) return fmt::format("{}{}", home, folder.substr(kHome.size()));
        if (folder.starts_with('/')) return std::string(folder);
    }
    return fmt::format("{}/Pictures", home);
}
