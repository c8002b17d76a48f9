#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/core/EnumNames.h"
#include "engine/math/Math.h"
#include "game/ui/widgets/ZRUICustomLayout.h"

// A story popup that guides the player, and the arrow that follows it.
struct InterventionPopup {
    enum class ButtonLookupTypes { None, WargearSlotNeedsUpgrade };
    friend ENUM_NAMES(ButtonLookupTypes, None, WargearSlotNeedsUpgrade);

    static void Describe(Fields<InterventionPopup>& f);

    std::optional<ZRUICustomLayoutScene> CustomScene;  // its Images are speakers, one for each of its Strings
    std::vector<Vec2> DialogOffset;                    // by slot; the list may be shorter
    std::string ButtonName;                            // of the object that the arrow points at; empty for no arrow
    float ArrowAngle = 0;                              // degrees
    float ArrowDistanceOffset = 0;
    float Delay = 0;           // seconds
    bool DragAndDrop = false;  // a press is no drag: the arrow stays
    bool WaitForCurrentToClose = false;
    bool TriggerToolTips = false;
    ButtonLookupTypes ButtonLookupType = ButtonLookupTypes::None;  // finds the button as the popup opens
};
