#pragma once

#include "engine/math/Math.h"
#include "engine/scene/Component.h"

class Image;

// A twinkle that comes at random moments, and in random sizes.
class UISparkle final : public Component {
public:
    static void Describe(Fields<UISparkle>& f);
    void OnCreated() override;
    void OnFrame(float dt) override;

private:
    void Rest();
    void BeginSparkle();

    Ref<Image> m_Sprite;
    float m_WaitMin = 0.5f, m_WaitMax = 5;  // seconds
    float m_ScaleMin = 0.5f, m_ScaleMax = 1;
    bool m_useRealtime = false;

    Vec3 m_vInitialScale{1};
    float m_fWaitTimer = 0;
    float m_fSparkleTimer = 1;  // runs down to 0
    float m_fScale = 1;
};
