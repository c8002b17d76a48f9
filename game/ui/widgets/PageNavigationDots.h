#pragma once

#include <vector>
#include "engine/scene/Component.h"

class ZRSpriteToggle;

// A row of dots, one for each page, with the current one lit.
class PageNavigationDots final : public Component {
public:
    static void Describe(Fields<PageNavigationDots>& f);

    void SetNumDots(int numDots);
    void Refresh(int selectedDot, int numDots);

private:
    Ref<ZRSpriteToggle> m_dotTemplate;  // the dots are its siblings
    std::vector<Ref<ZRSpriteToggle>> m_dots;
};
