#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/core/EnumNames.h"
#include "game/gamedata/records/UnlockDefs.h"
#include "game/items/ItemEnums.h"

class KnightState;

// The pages of the paint shop. The first six are tabs of its bar.
enum class CustomisationTab {
    PrimaryPaint,
    TrimPaint,
    Emblems,
    DetailPaint,
    DetailPattern,
    DetailLayout,
    Liveries,
    SimpleMode,
};
ENUM_NAMES(CustomisationTab, PrimaryPaint, TrimPaint, Emblems, DetailPaint, DetailPattern, DetailLayout, Liveries,
           SimpleMode);

// A choice that is shown on the knight, but still has its price or its condition.
struct CustomisationLockedSelection {
    UnlockState m_state = UnlockState::Unlocked;  // then a fee is due for putting it on
    std::string m_id;                             // of the unlock definition
    std::string m_dispName;
};

// What the paint shop goes on with after the player has been away for a moment.
struct CustomisationPreviewStateInfo {
    CustomisationTab m_selectedTab = CustomisationTab::PrimaryPaint;
    std::optional<CustomisationLockedSelection> m_lockedSelection;
    std::shared_ptr<KnightState> m_tabRevertKnightState;
    ItemSlot m_selectedSlot = ItemSlot::None;
};
