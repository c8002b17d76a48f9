#pragma once

// Runs the knight's path, and decides how the mission ends.
class LevelManager {
public:
    bool IsLevelEnding() const { return m_bLevelEnding; }  // the outcome is decided

    bool m_bLevelEnding = false;
};
