#pragma once

#include <string_view>

// Whether another application is playing music, for which ours would make way. A desktop never says so.
class ExternalAudioHandler {
public:
    // Where a platform that does say so sends its notices.
    static constexpr std::string_view GAME_OBJECT = "[ZRMusic]";
    static constexpr std::string_view METHOD = "ExternalAudioNotification";

    static bool Active() { return false; }
    static void RegisterEngineExternalAudioCallbackListener() {}
};
