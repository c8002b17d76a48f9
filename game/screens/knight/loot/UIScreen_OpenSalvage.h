#pragma once

#include <string_view>

#include "engine/core/PerRun.h"
#include "engine/core/Signal.h"
#include "game/items/Forward.h"

// The screen on which crates and pending rewards are opened.
class UIScreen_OpenSalvage {
public:
    // Whether it opens. It goes on to `destination` afterwards.
    static bool EnterSalvageScreen(std::string_view /*destination*/ = {}, const ItemPtr& /*itemToEquip*/ = {},
                                   std::string_view /*source*/ = {}) {
        OnAskedFor().Emit();
        return false;
    }
    static Signal<>& OnAskedFor() { return PerRun<UIScreen_OpenSalvage>().m_askedFor; }

private:
    Signal<> m_askedFor;
};
