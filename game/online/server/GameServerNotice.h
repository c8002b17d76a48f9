#pragma once

#include <string_view>

// What the player is told about where their name and scores go.
class GameServerNotice {
public:
    // Once for each saved game: that the game's own server simulates everybody. False when there is nothing to tell,
    // and gifts may follow.
    static bool ShowIfDue();
    static void MarkAsShown(bool shown = true);

    // The text id of the privacy page, which depends on the server.
    static std::string_view PrivacyTextID();
};
