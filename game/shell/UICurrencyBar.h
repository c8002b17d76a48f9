#pragma once

#include "engine/core/PerRun.h"

// The player's ore, gold and medals along the top of the front end. Screens say whether it is wanted.
class UICurrencyBar {
public:
    static void Show() { PerRun<UICurrencyBar>().m_visible = true; }
    static void Hide(bool /*immediate*/) { PerRun<UICurrencyBar>().m_visible = false; }
    static bool IsVisible() { return PerRun<UICurrencyBar>().m_visible; }

private:
    bool m_visible = false;
};
