#pragma once

#include "engine/core/PerRun.h"

// The game's way to its server. There is none yet.
class BackEnd {
public:
    static BackEnd* GetInstance() { return nullptr; }

    bool IsInitialised() const { return false; }
    void Init() {}
    void UpdateVIPLevel() {}
    void UpdateBackEndSupported(bool /*isFirstDownload*/, bool /*usedCachedSettings*/) {}

    static bool& ShowDebug() { return PerRun<DebugDisplay>().shown; }

private:
    struct DebugDisplay {
        bool shown = false;
    };
};
