/*
 * Fills the small widgets of the paint shop from the knight's state, the wargear catalogue and the
 * count of unseen unlocks. The widgets don't watch their sources: each shows what it was given at
 * the last call to its refresh or show method, so a change to the knight needs another call.
 * Clicks go the other way, from a slot button to the customisation screen, which is handed the
 * slot's value.
 */
#include "game/screens/knight/customisation/CustomisationWidgets.h"

#include <algorithm>

#include "engine/canvas/Image.h"
#include "engine/canvas/RawImage.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/UnlockDefs.h"
#include "game/items/knight/KnightState.h"
#include "game/items/knight/WargearDatabase.h"
#include "game/screens/knight/customisation/UIScreen_Customisation.h"
#include "game/ui/screens/UINavButtonBadges.h"

void UICustomisationSlot::Describe(Fields<UICustomisationSlot>& f) {
    f.Base<Component>();
    FIELD(m_slot);
    FIELD(m_slotName);
    FIELD(m_highlight);
    OPERATION(OnClicked);
}

// The screen is looked up at each click, and a click while there is no instance does nothing. The
// highlight is left alone here; it changes only through SetSelected.
void UICustomisationSlot::OnClicked() const {
    if (UIScreen_Customisation* screen = UIScreen_Customisation::GetInstance()) screen->OnSlotButtonClicked(m_slot);
}

void UICustomisationSlot::SetSelected(bool sel) {
    m_selected = sel;
    SceneUtil::SetActive(m_highlight, m_selected);
}

void UICustomisationPaintButtonThumbnail::Describe(Fields<UICustomisationPaintButtonThumbnail>& f) {
    f.Base<Component>();
    FIELD(m_colorUsage);
    FIELD(m_colorSwatches);
    FIELD(m_none);
}

// Gathers the distinct colours of this widget's usage in the order they are met, then hands them
// to the swatches by index. Without a catalogue nothing is gathered, and the widget shows as
// wearing none.
void UICustomisationPaintButtonThumbnail::Refresh(const KnightState& knightState) {
    const WargearDatabase* catalogue = WargearDatabase::GetInstance();
    std::vector<const WargearColor*> worn;
    const auto add = [&](const std::string& id) {
        if (id.empty() || id == WargearColor::kNone || !catalogue) return;
        const WargearColor* color = catalogue->GetWargearColor(m_colorUsage, id);
        // Compares catalogue entries by address, so a colour on several parts counts once: red,
        // red and blue on three items give two swatches.
        if (color && std::ranges::find(worn, color) == worn.end()) worn.push_back(color);
    };
    // Trim is one colour for the whole knight and is read once, while the other two usages are
    // read from each slot that holds an item.
    if (m_colorUsage == WargearColorUsage::Trim) add(knightState.m_currentTrimColor);
    for (const KnightStateSlot& slot : knightState.GetSlots()) {
        if (!slot.m_item) continue;
        if (m_colorUsage == WargearColorUsage::Primary) add(slot.m_colA);
        if (m_colorUsage == WargearColorUsage::Secondary) add(slot.m_colB);
    }

    // Taken before the swatches are filled, so it isn't capped by them: five colours on four
    // swatches show four and count five.
    m_colorCount = static_cast<int>(worn.size());
    for (size_t i = 0; i < m_colorSwatches.size(); ++i) {
        if (!m_colorSwatches[i]) continue;
        m_colorSwatches[i]->Object().SetActive(i < worn.size());
        if (i < worn.size()) m_colorSwatches[i]->SetColor(worn[i]->m_uiColor);
    }
    SceneUtil::SetActive(m_none, worn.empty());
}

void UICustomisationImageButtonThumbnail::Describe(Fields<UICustomisationImageButtonThumbnail>& f) {
    f.Base<Component>();
    // Refresh uses m_thumb without a null check, so it has to stay required.
    FIELD(m_thumb).Required();
    FIELD(m_none);
    FIELD(m_thumbSource);
}

void UICustomisationImageButtonThumbnail::Refresh(const WargearTextureListEntry* texture) {
    SceneUtil::SetActive(m_none, !texture);
    m_thumb->Object().SetActive(texture != nullptr);
    m_thumb->SetTexture(texture ? LoadThumbnail(m_thumbSource, texture) : nullptr);
}

void KnightColorSelection::Describe(Fields<KnightColorSelection>& f) {
    f.Base<Component>();
    FIELD(ColorName).Required();
    FIELD(Gradient).Required();
}

void KnightColorSelection::ShowColor(const WargearColor& color) {
    ColorName->SetText(GameText::Get(color.m_name));
    ColorName->SetColor(color.m_uiColor);
    WargearDatabase* catalogue = WargearDatabase::GetInstance();
    // The colour doesn't come with its usage, so each usage is asked for the same id and the one
    // that returns this very object wins. A copy of a catalogue colour would match none and leave
    // the previous gradient in place.
    for (const WargearColorUsage usage : EnumValues<WargearColorUsage>())
        if (catalogue && catalogue->GetWargearColor(usage, color.m_id) == &color)
            Gradient->SetTexture(catalogue->GetColorGradient(usage, color.m_id));
}

void Customise_NewItemsUnlocked::Describe(Fields<Customise_NewItemsUnlocked>& f) {
    f.Base<Component>();
    FIELD(m_customisingNotification).Required();
}

void Customise_NewItemsUnlocked::Refresh() {
    const int unseen = GameData::GetInstance().GetUnlockDefs().GetNumUnlocksUnseen();
    // The count passed on never drops below 1: with none unseen the call gets false, 1, false, and
    // with four it gets true, 4, true.
    m_customisingNotification->SetState(unseen > 0, std::max(unseen, 1), unseen > 0);
}
