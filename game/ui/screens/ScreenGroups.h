#pragma once

// The table of the game's screen groups: which scene holds which screens, and when it is kept loaded.
class ScreenGroups {
public:
    static void Register();
};
