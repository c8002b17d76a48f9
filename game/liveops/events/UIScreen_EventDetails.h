#pragma once

#include "engine/core/PerRun.h"

// The page of one event.
class UIScreen_EventDetails {
public:
    // It next opens with the introduction to the event's collection.
    static void ForceShowCollectionIntro() { PerRun<UIScreen_EventDetails>().m_forceCollectionIntro = true; }
    static bool IsCollectionIntroForced() { return PerRun<UIScreen_EventDetails>().m_forceCollectionIntro; }

private:
    bool m_forceCollectionIntro = false;
};
