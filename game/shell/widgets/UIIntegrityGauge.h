#pragma once

#include "engine/math/Curve.h"
#include "engine/scene/Component.h"

class Image;

// On the currency bar's repair button: a ring that shows how sound the knight is, and the way to the repair dialog.
class UIIntegrityGauge final : public Component {
public:
    static void Describe(Fields<UIIntegrityGauge>& f);
    static void ShowRepairs();
    void OnFrame(float dt) override;

private:
    Ref<Image> m_ring;
    ColorGradient m_colors;  // by integrity
};
