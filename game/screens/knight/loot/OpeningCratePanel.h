#pragma once

#include "engine/scene/Component.h"

class Image;

// The row of the crate-opening screen that stands for the crate which is being opened, and fills up meanwhile.
class OpeningCratePanel final : public Component {
public:
    static void Describe(Fields<OpeningCratePanel>& f);

    void SetProgress(float progress);  // 0 to 1

private:
    Ref<Image> m_fill;
};
