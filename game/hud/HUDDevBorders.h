#pragma once

#include <array>

#include "engine/scene/Component.h"

class CanvasGroup;
class UIRect;

// For those who lay out missions: the margins of the screen in which no enemy should stand. It shows only with the
// developer setting ShowGameplaySafezone.
class HUDDevBorders final : public Component {
public:
    struct Borders {
        enum Types { Left, Right, Top, Bottom, Count };
        static void Describe(Fields<Borders>& f);
        float LeftPercent = 10, RightPercent = 5, TopPercent = 2, BottomPercent = 10;
        float LineWidth = 5;  // canvas units
        float LineAlpha = 1, FillAlpha = 0.5f;
        bool RefreshVisuals = false;  // follows changes to these values
    };

    static void Describe(Fields<HUDDevBorders>& f);

    void OnCreated() override;
    void OnEnabled() override;
    void OnFrame(float dt) override;

    Borders m_borders;

private:
    using Rects = std::array<Ref<UIRect>, Borders::Count>;

    CanvasGroup& BuildGroup(std::string_view name, std::string_view prefix, Rects& rects);
    void ApplyBorders();

    Ref<UIRect> m_container;
    bool m_zoomWithCamera = true;

    Ref<CanvasGroup> m_lineGroup, m_fillGroup;  // none until they are built
    Rects m_lineRects, m_fillRects;
};
