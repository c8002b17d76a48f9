/*
 * Shows upgrade progress on a fixed set of dot images. SetUp chooses which dots are visible and
 * which sprite each has, then passes the range of glowing dots to ShowHighlights, which can also
 * be called alone.
 */
#include "game/screens/knight/wargear/ItemUpgradeDots.h"

#include "engine/canvas/Image.h"
#include "engine/canvas/Sprite.h"
#include "engine/data/Fields.h"

void ItemUpgradeDots::Describe(Fields<ItemUpgradeDots>& f) {
    f.Base<Component>();
    FIELD(m_dots);
    FIELD(m_sprites);
}

// The index must lie within m_dots. An unset dot or one without a child has no highlight.
SceneObject* ItemUpgradeDots::HighlightOf(int dot) const {
    const Image* image = m_dots[dot];
    return image && image->Object().ChildCount() > 0 ? &image->Object().Child(0) : nullptr;
}

void ItemUpgradeDots::SetUp(int numDots, int numOn, int numGlowing) {
    const bool shown = numDots >= 2 && !m_dots.empty();
    Object().SetActive(shown);
    if (!shown) return;

    for (int i = 0; i < static_cast<int>(m_dots.size()); ++i) {
        Image* dot = m_dots[i];
        if (!dot) continue;
        dot->Object().SetActive(i < numDots);
        // The comparison gives 0 or 1, which picks the empty or the filled sprite.
        const size_t state = i < numOn;
        if (state < m_sprites.size()) dot->SetSprite(m_sprites[state]);
    }
    // With 3 on and 1 glowing the range is 2 to 2, the third dot. With none glowing, first exceeds
    // last and all highlights go off.
    ShowHighlights(numOn - numGlowing, numOn - 1);
}

void ItemUpgradeDots::ShowHighlights(int first, int last) {
    for (int i = 0; i < static_cast<int>(m_dots.size()); ++i)
        if (SceneObject* highlight = HighlightOf(i)) highlight->SetActive(first <= i && i <= last);
}
