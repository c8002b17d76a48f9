#pragma once

#include "engine/scene/Component.h"

class ScrollArea;
class UIRect;

// Rolls the scroll area on its object upwards, and begins again at the end.
class ZRUICreditsScroll final : public Component {
public:
    static void Describe(Fields<ZRUICreditsScroll>& f);

    void Reset();

    void OnCreated() override;
    void OnLateFrame(float dt) override;

private:
    Ref<UIRect> m_scrollArea;  // what is scrolled
    float m_threshold = 20;    // canvas units before the end at which it begins again
    float m_scrollSpeed = 5;   // canvas units per second

    Ref<ScrollArea> m_scrollRect;
    float m_maxLimit = 0;
};
