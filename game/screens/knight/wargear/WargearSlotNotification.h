#pragma once

#include <string_view>

#include "engine/math/Color.h"
#include "game/ui/screens/UINavButtonBadges.h"

// The badge of a slot or an item, whose glow, size and text follow what it warns of.
class WargearSlotNotification final : public UINavButtonNotifier {
public:
    static void Describe(Fields<WargearSlotNotification>& f);

    void OverrideGlowColor(Color color);
    void SetScale(float scale);
    void SetText(std::string_view text);
};
