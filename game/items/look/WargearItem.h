#pragma once

#include "engine/scene/Component.h"

// Marks the model of one item. It has no parts to hang on a knight.
class WargearItem final : public Component {
public:
    static void Describe(Fields<WargearItem>& f);

    void DoPreviewAttachment() {}
};
