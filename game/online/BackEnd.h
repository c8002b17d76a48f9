#pragma once

// The game's way to its server. There is none yet.
class BackEnd {
public:
    static BackEnd* GetInstance() { return nullptr; }

    bool IsInitialised() const { return false; }
    void Init() {}
};
