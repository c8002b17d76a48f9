#pragma once

#include <memory>

#include "engine/core/Signal.h"
#include "engine/math/Color.h"
#include "engine/math/Math.h"
#include "engine/scene/Component.h"

class DrawList;
class Material;

// Draws a cross under each finger, in a colour of its own; it is a full square in the frames of press and release.
class ZRMultiTouchDebug final : public Component {
public:
    static constexpr float c_BoxSize = 100;  // pixels
    static constexpr float c_CrossWidth = 10;

    static void Describe(Fields<ZRMultiTouchDebug>& f);

    void OnEnabled() override;
    void OnDisabled() override { m_drawing.End(); }

    std::shared_ptr<Material> m_Material;  // none: plain colour

private:
    void DrawTouches(DrawList& list) const;
    void DrawRect(DrawList& list, Vec2 center, Vec2 size, Color color) const;

    Subscription m_drawing;
};
