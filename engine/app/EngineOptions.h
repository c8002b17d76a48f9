#pragma once

#include <cstdint>
#include <optional>
#include <string>

// Which drivers a run of the engine has. The defaults are those of a test: nothing shown, heard or waited for.
struct EngineOptions {
    enum class Display {
        None,       // nothing is drawn, but all that code can ask stays true
        Offscreen,  // drawn without a window, when a picture is asked for
        Unseen,     // drawn in every frame as if there were a window, for measuring
        Window,
    };
    enum class Sound { None, Device };
    enum class Clock {
        ByHand,  // every frame is as long as Step is told; the wall clock and the shared random source are fixed
        Real,
    };

    Display display = Display::None;
    Sound sound = Sound::None;
    Clock clock = Clock::ByHand;
    int width = 1280;  // pixels
    int height = 720;
    std::optional<bool> fullScreen;  // none: as the player left it
    std::string title = "Knight";
    std::string dataFolder;      // for saves and preferences; empty: a temporary one that goes with the engine
    std::string picturesFolder;  // where the player looks for photos; empty: "Pictures" in the data folder
};
