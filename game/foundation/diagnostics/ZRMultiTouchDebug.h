#pragma once

#include <memory>

#include "engine/math/Color.h"
#include "engine/math/Math.h"
#include "engine/scene/Component.h"

class Material;

// Draws a cross under each finger, in a colour of its own; it is a full square in the frames of press and release.
class ZRMultiTouchDebug final : public Component {
public:
    static constexpr float c_BoxSize = 100;  // pixels
    static constexpr float c_CrossWidth = 10;

    static void Describe(Fields<ZRMultiTouchDebug>& f);

    void OnDrawOverlay() override;

    std::shared_ptr<Material> m_Material;  // none: plain colour

private:
    void DrawRect(Vec2 center, float width, float height, Color color) const;
};
