#pragma once

#include "engine/math/Math.h"
#include "game/foundation/runtime/tweeners/ZRTweenerExtended.h"

class CanvasGroup;
class Graphic;
class Image;
class LayoutElement;
class LineLayout;
class UIRect;

// The tweens of the UI: each moves one thing of its own object along its curve. Positions, scales and rotations follow
// a curve that overshoots; the others are held between their two ends.

class ZRTweenGraphic : public ZRTweenerWithCurve {
public:
    static void Describe(Fields<ZRTweenGraphic>& f);
    void Init() override;

protected:
    void ApplyValue() override {}

    std::vector<Ref<Graphic>> m_graphicComponents;
};

// Fades the object's canvas group, or without one its own graphics.
class ZRTweenAlpha : public ZRTweenGraphic {
public:
    static void Describe(Fields<ZRTweenAlpha>& f);
    void Init() override;

    float startAlpha = 0;
    float endAlpha = 1;

protected:
    void ApplyValue() override;

private:
    Ref<CanvasGroup> m_canvasGroup;
};

class ZRTweenImage : public ZRTweenerWithCurve {
public:
    static void Describe(Fields<ZRTweenImage>& f);
    void Init() override;

protected:
    void ApplyValue() override {}

    Ref<Image> m_image;
};

class ZRTweenFillImage : public ZRTweenImage {
public:
    static void Describe(Fields<ZRTweenFillImage>& f);

    float startFill = 0;
    float endFill = 1;

protected:
    void ApplyValue() override;
};

class ZRTweenEmission : public ZRTweenerWithCurve {
public:
    static void Describe(Fields<ZRTweenEmission>& f);
    void Init() override;
    void OnEnabled() override;

    float m_baseEmissionRate = 10;  // particles per second at the curve's 1

protected:
    void ApplyValue() override;

private:
    Ref<ParticleEmitter> m_particles;
};

// Tweens those sizes of a layout element whose pair is not all 0.
class ZRTweenLayout : public ZRTweenerWithCurve {
public:
    struct StartEndFloatPair {
        static void Describe(Fields<StartEndFloatPair>& f);
        bool IsSet() const { return StartValue != 0 || EndValue != 0; }
        float At(float t) const { return Math::Lerp(StartValue, EndValue, t); }

        float StartValue = 0;
        float EndValue = 0;
    };

    static void Describe(Fields<ZRTweenLayout>& f);
    void Init() override;

    StartEndFloatPair MinWidth, MinHeight, PreferredWidth, PreferredHeight;

protected:
    void ApplyValue() override;

private:
    bool m_tweenMinWidth = false, m_tweenMinHeight = false;
    bool m_tweenPreferredWidth = false, m_tweenPreferredHeight = false;
    Ref<LayoutElement> m_layoutElement;
};

class ZRTweenSpacing : public ZRTweenerWithCurve {
public:
    static void Describe(Fields<ZRTweenSpacing>& f);
    void Init() override;

    float StartSpacing = 0;
    float FinishSpacing = 10;

protected:
    void ApplyValue() override;

private:
    Ref<LineLayout> m_layoutGroup;
};

class ZRTweenRect : public ZRTweenerWithCurve {
public:
    static void Describe(Fields<ZRTweenRect>& f);
    void Init() override;

protected:
    void ApplyValue() override {}

    Ref<UIRect> m_rectTransform;
};

// Offsets from where the rectangle stood when it was created.
class ZRTweenPosition : public ZRTweenRect {
public:
    static void Describe(Fields<ZRTweenPosition>& f);
    void Init() override;
    void EDITOR_InitForPreview() override;
    void EDITOR_ResetToEnd() override;

    Vec3 startOffset;
    Vec3 endOffset;

protected:
    void ApplyValue() override;

private:
    Vec2 m_originalPosition;
    Vec2 EDITOR_StartPos;
};

class ZRTweenScale : public ZRTweenRect {
public:
    static void Describe(Fields<ZRTweenScale>& f);

    Vec3 startScale{1};
    Vec3 endScale{1.5f};

protected:
    void ApplyValue() override;
};

class ZRTweenRotation : public ZRTweenRect {
public:
    static void Describe(Fields<ZRTweenRotation>& f);

    float m_startRotation = 0;  // degrees clockwise
    float m_endRotation = 180;

protected:
    void ApplyValue() override;
};

// Marks an object whose tweens a tool is to preview.
class ZRTweenPreview : public Component {
public:
    static void Describe(Fields<ZRTweenPreview>& f);
};
