#pragma once

#include "engine/core/EnumNames.h"
#include "game/foundation/runtime/tweeners/ZRBaseTweener.h"
#include "game/foundation/runtime/tweeners/ZRTweener.h"

enum class ZRUITweenType { None, Linear, SmoothStep, EaseIn, BounceIn };
ENUM_NAMES(ZRUITweenType, None, Linear, SmoothStep, EaseIn, BounceIn);

// Fades, slides and grows one element into the place where it was laid out. The fade needs a CanvasGroup beside it.
class ZRUITweener : public ZRTweener {
public:
    static void Describe(Fields<ZRUITweener>& f);

    using ZRTweener::GetTweenValue;
    float GetTweenValue(ZRUITweenType eType) const;
    void InternalUpdate(float fTimeStep) override;
    void Play(bool bForward) override;

    float BackDuration = 0;  // seconds; 0 if it goes as slowly as it comes
    ZRUITweenType AlphaTween = ZRUITweenType::None;
    ZRUITweenType PosTween = ZRUITweenType::None;
    Vec2 PosFromOffset;  // canvas units
    ZRUITweenType ScaleTween = ZRUITweenType::None;
    float ScaleFrom = 0.5f;

protected:
    void ApplyValue() override;

private:
    bool m_bInitialized = false;
    Vec3 m_vOriginalPos;
    Vec3 m_vOriginalScale{1};
};

// Fades the graphics of a list of objects between two alphas.
class ZRUIFadeTweener : public ZRBaseFromToValueTweener {
public:
    static void Describe(Fields<ZRUIFadeTweener>& f);

    void Reset() override;

protected:
    void ApplyValue() override;

private:
    void SetAlphas(float alpha);
};
