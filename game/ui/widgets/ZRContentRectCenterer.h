#pragma once

#include <vector>
#include "engine/math/Math.h"
#include "engine/scene/Component.h"

// Centres some texts and images on its parent as one group, once for each time that it is switched on.
class ZRContentRectCenterer : public Component {
public:
    struct Extents {
        Vec2 min, max;
    };

    static void Describe(Fields<ZRContentRectCenterer>& f);

    Extents Update_TextBoxSizes() const;  // nothing but zeros when there is nothing to measure
    float GetContainerWidth() const;

    void OnFrame(float dt) override;

    std::vector<Ref<SceneObject>> ContentTransforms;
    Ref<SceneObject> m_boundsImage;  // is laid exactly behind them
};
