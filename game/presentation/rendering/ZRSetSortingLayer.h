#pragma once

#include <string>
#include "engine/scene/Component.h"

// Puts the renderer on its object into a sorting layer.
class ZRSetSortingLayer final : public Component {
public:
    static void Describe(Fields<ZRSetSortingLayer>& f);

    void ApplyLayer();  // to the renderer on its object
    void OnFirstFrame() override { ApplyLayer(); }

    std::string m_sortingLayerName;  // empty leaves the layer
    int m_sortingOrder = 0;
};
