#pragma once

#include <string>

// The way from a row of a list to the knight of whoever it names: their profile is asked for, and opens once it has
// come.
class KnightProfileRequest {
public:
    enum class Outcome { Waiting, Opened, Failed };

    void Send(const std::string& playerID);
    void Forget() { m_knightProfileRequested = false; }
    Outcome Process();  // every frame; Waiting also when none was sent

private:
    bool m_knightProfileRequested = false;
};
