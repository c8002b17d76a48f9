#pragma once

#include "engine/scene/Component.h"

// An arrow at the edge of a scroll view.
class ZRScrollPanelHintLayout : public Component {
public:
    virtual void Scroll() = 0;
};
