/*
 * Sets the look of the glow, root and label that come from the notifier base, and passes over one
 * that is not there.
 */
#include "game/screens/knight/wargear/WargearSlotNotification.h"

#include "engine/canvas/Image.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"

void WargearSlotNotification::Describe(Fields<WargearSlotNotification>& f) { f.Base<UINavButtonNotifier>(); }

void WargearSlotNotification::OverrideGlowColor(Color color) {
    if (m_glow) m_glow->SetColor(color);
}

void WargearSlotNotification::SetScale(float scale) {
    // Depth stays at 1.
    if (m_root) m_root->SetLocalScale({scale, scale, 1});
}

void WargearSlotNotification::SetText(std::string_view text) {
    if (m_label) m_label->SetText(text);
}
