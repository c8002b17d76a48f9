#pragma once

#include <memory>
#include <vector>

#include "engine/scene/Component.h"

class Image;
class Sprite;

// A row of dots, one for each upgrade that an item can take: filled once it is done, glowing while it is proposed.
class ItemUpgradeDots final : public Component {
public:
    static void Describe(Fields<ItemUpgradeDots>& f);

    // Fewer than two dots hide the row. The last `numGlowing` of those that are on glow.
    void SetUp(int numDots, int numOn, int numGlowing);
    void HideAllHighlights() { ShowHighlights(0, -1); }
    void ShowHighlights(int first, int last);

private:
    SceneObject* HighlightOf(int dot) const;

    std::vector<Ref<Image>> m_dots;                  // the first child of each is its highlight
    std::vector<std::shared_ptr<Sprite>> m_sprites;  // empty, filled
};
