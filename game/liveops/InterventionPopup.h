#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/ui/widgets/ZRUICustomLayout.h"

// A story popup that guides the player, and the arrow that follows it.
struct InterventionPopup {
    std::optional<ZRUICustomLayoutScene> CustomScene;  // its Images are speakers, one for each of its Strings
    std::vector<Vec2> DialogOffset;                    // by slot; the list may be shorter
    std::string ButtonName;                            // of the object that the arrow points at; empty for no arrow
    float ArrowAngle = 0;                              // degrees
    float ArrowDistanceOffset = 0;
    float Delay = 0;  // seconds
    bool DragAndDrop = false;
    bool WaitForCurrentToClose = false;
    bool TriggerToolTips = false;
};
