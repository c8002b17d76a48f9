#include "game/player/ShieldImpactEffect.h"

#include "engine/data/Fields.h"
#include "engine/render/Renderer.h"
#include "game/foundation/runtime/ZRPoolManager.h"

void ShieldImpactEffect::Describe(Fields<ShieldImpactEffect>& f) {
    f.Base<ZRPoolable>();
    FIELD(ColorGrad);
    FIELD(Duration);
}

void ShieldImpactEffect::OnAllocFromPool() {
    m_timer = 0;
    m_meshRenderer = Object().Get<Renderer>();
    Tint();
}

void ShieldImpactEffect::OnFrame(float dt) {
    Tint();
    m_timer += dt / Duration;
    if (m_timer > 1) ZRPoolManager::ReturnToPool(Object());
}

void ShieldImpactEffect::Tint() {
    if (m_meshRenderer) m_meshRenderer->values.SetColor("_Color", ColorGrad.Evaluate(m_timer));
}
