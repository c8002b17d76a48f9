#pragma once

// The fade that covers the whole screen.
class ScreenFades {
public:
    enum class Direction { In, Out };
    enum class Style { Default, FadeToBlack };
};
