#include "game/ui/screens/ZRUITweeners.h"

#include <algorithm>

#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Graphic.h"
#include "engine/data/Fields.h"
#include "game/foundation/runtime/ZRMath.h"

void ZRUITweener::Describe(Fields<ZRUITweener>& f) {
    f.Base<ZRTweener>();
    FIELD(BackDuration);
    FIELD(AlphaTween);
    FIELD(PosTween);
    FIELD(PosFromOffset);
    FIELD(ScaleTween);
    FIELD(ScaleFrom);
}

float ZRUITweener::GetTweenValue(ZRUITweenType eType) const {
    switch (eType) {
    case ZRUITweenType::SmoothStep: return Math::SmoothStep(0, 1, m_fValue);
    case ZRUITweenType::EaseIn: return ZRMath::EaseIn(m_fValue);
    case ZRUITweenType::BounceIn: return ZRMath::BounceIn(m_fValue);
    case ZRUITweenType::None:
    case ZRUITweenType::Linear: break;
    }
    return m_fValue;
}

void ZRUITweener::InternalUpdate(float fTimeStep) {
    if (!m_bInitialized) {
        const UIRect* rect = Object().Get<UIRect>();
        m_vOriginalPos = rect ? Vec3(rect->AnchoredPosition(), 0) : Object().LocalPosition();
        m_vOriginalScale = Object().LocalScale();
        m_bInitialized = true;
    }
    ZRTweener::InternalUpdate(fTimeStep);
}

void ZRUITweener::Play(bool bForward) {
    ZRTweener::Play(bForward);
    if (m_fRate < 0 && BackDuration > 0) m_fRate = -1 / BackDuration;
}

void ZRUITweener::ApplyValue() {
    if (CanvasGroup* group = Object().Get<CanvasGroup>(); group && AlphaTween != ZRUITweenType::None)
        group->SetAlpha(GetTweenValue(AlphaTween));

    if (ScaleTween != ZRUITweenType::None) {
        const float scale = Math::LerpUnclamped(ScaleFrom, 1.f, GetTweenValue(ScaleTween));
        Object().SetLocalScale(m_vOriginalScale * Vec3(scale, scale, 1));
    }

    if (PosTween == ZRUITweenType::None) return;
    const Vec2 position = Vec2(m_vOriginalPos) + PosFromOffset * (1 - GetTweenValue(PosTween));
    if (UIRect* rect = Object().Get<UIRect>()) {
        rect->SetAnchoredPosition(position);
    } else {
        Object().SetLocalPosition(Vec3(position, m_vOriginalPos.z));
    }
}

void ZRUIFadeTweener::Describe(Fields<ZRUIFadeTweener>& f) { f.Base<ZRBaseFromToValueTweener>(); }

void ZRUIFadeTweener::ApplyValue() { SetAlphas(std::min(std::max(m_fromValue, m_toValue), m_currentValue)); }

void ZRUIFadeTweener::Reset() {
    ZRBaseFromToValueTweener::Reset();
    SetAlphas(m_currentValue);
}

void ZRUIFadeTweener::SetAlphas(float alpha) {
    for (const SceneObject* object : m_transformList)
        if (Graphic* graphic = object ? object->Get<Graphic>() : nullptr) graphic->SetRendererAlpha(alpha);
}
