#include "game/ui/widgets/UISparkle.h"

#include <cmath>
#include "engine/canvas/Image.h"
#include "engine/core/SharedRandom.h"
#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"

void UISparkle::Describe(Fields<UISparkle>& f) {
    f.Base<Component>();
    FIELD(m_Sprite);
    FIELD(m_WaitMin);
    FIELD(m_WaitMax);
    FIELD(m_ScaleMin);
    FIELD(m_ScaleMax);
    FIELD(m_useRealtime);
}

void UISparkle::OnCreated() {
    m_vInitialScale = Object().LocalScale();
    Rest();
}

void UISparkle::Rest() {
    m_fWaitTimer = SharedRandom::Range(m_WaitMin, m_WaitMax);
    if (m_Sprite) m_Sprite->SetEnabled(false);
}

void UISparkle::BeginSparkle() {
    m_fSparkleTimer = 1;
    m_fScale = SharedRandom::Range(m_ScaleMin, m_ScaleMax);
    m_Sprite->SetEnabled(true);
}

void UISparkle::OnFrame(float dt) {
    constexpr float kSparklesPerSecond = 1.5f;
    constexpr float kTurn = 40;  // degrees
    if (!m_Sprite) return;
    const float step = m_useRealtime ? Time::UnscaledDelta() : dt;
    if (!m_Sprite->IsEnabled()) {
        m_fWaitTimer -= step;
        if (m_fWaitTimer > 0) return;
        BeginSparkle();
    }
    m_fSparkleTimer -= kSparklesPerSecond * step;
    if (m_fSparkleTimer < 0) return Rest();
    const float strength = std::sin(m_fSparkleTimer * Math::kPi);
    m_Sprite->SetAlpha(strength);
    Object().SetLocalScale(strength * m_fScale * m_vInitialScale);
    Object().SetLocalEuler({0, 0, m_fSparkleTimer * kTurn});
}
