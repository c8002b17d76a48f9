/*
 * Lays a piston over a list row and widens it frame by frame until it spans the target. Begin
 * attaches it to a row, OnLateFrame follows that row and grows the piston, and End resets the
 * width and deactivates the object. An active object without a row ends itself on its next late
 * frame.
 */
#include "game/screens/knight/wargear/ItemScrapper.h"

#include "engine/canvas/UIRect.h"
#include "engine/data/Fields.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/screens/knight/wargear/InventoryItemListEntry.h"
#include "game/ui/widgets/ZRUIHoldableScreenButton.h"

void ItemScrapper::Describe(Fields<ItemScrapper>& f) {
    f.Base<Component>();
    FIELD(m_target).Required();
    FIELD(m_piston).Required();
}

void ItemScrapper::OnCreated() {
    m_minWidth = m_piston->Width();
    Object().SetActive(false);
}

void ItemScrapper::Begin(InventoryItemListEntry& row) {
    Object().SetActive(true);  // the first time, this ends in OnCreated
    // Puts the piston back to its open width if another row was still being pressed. It also
    // deactivates the object, hence the second SetActive below.
    End();
    m_row = &row;
    Object().SetActive(true);
    Object().SetPosition(row.Object().Position());
    ZRAudio::Play2D("FrontEnd_ScrapPress");
}

void ItemScrapper::End() {
    if (m_row) m_piston->SetSize(Axis::Horizontal, m_minWidth);
    m_row = nullptr;
    Object().SetActive(false);
}

void ItemScrapper::OnLateFrame(float dt) {
    if (!m_row) return End();
    Object().SetPosition(m_row->Object().Position());

    constexpr float kOvershoot = 1.2f;  // so that it arrives
    const float rate = m_row->GetScrapButton() ? m_row->GetScrapButton()->ExpiryRate : 0;
    // Moves a share of the remaining way each frame. With a target of 100, a piston at 40 and rate
    // * dt at 0.25, the width becomes 40 + 0.25 * (120 - 40) = 60. Aimed at 100 itself, it would
    // only creep closer. A row without a scrap button gives rate 0, and the piston stands still.
    const float width = Math::Lerp(m_piston->Width(), kOvershoot * m_target->Width(), Math::Clamp01(rate * dt));
    m_piston->SetSize(Axis::Horizontal, width);
    if (width >= m_target->Width()) End();
}
