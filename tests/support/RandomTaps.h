#pragma once

#include <fmt/format.h>

#include <string>
#include <vector>

#include "engine/canvas/UIRect.h"
#include "engine/core/SharedRandom.h"
#include "engine/render/Screen.h"
#include "engine/widgets/Selectable.h"

// A session's line that taps somewhere, or at some button, since taps on nothing show little.
inline std::string RandomTap(bool atAButton) {
    const std::vector<Selectable*> buttons = Selectable::AllRunning();
    Vec2 at = Screen::Size() * Vec2(SharedRandom::Range(0.f, 1.f), SharedRandom::Range(0.f, 1.f));
    if (atAButton && !buttons.empty())
        at = UIRect::Of(buttons[SharedRandom::Range(0, static_cast<int>(buttons.size()))]->Object())
                 .ScreenRect()
                 .Center();
    at = glm::clamp(at, Vec2(1), Screen::Size() - 1.f);
    return fmt::format("tap {:.0f} {:.0f}", at.x, Screen::Height() - at.y);
}
