/*
 * Connects the curve-driven progress to UI components and particles. Each Init fetches the
 * component from the tween's own object and then calls its base, and ApplyValue blends between two
 * ends by GetTweenValue and writes the result. A component that was not found leaves the tween
 * without effect. Because ApplyValue writes at every update, other code's changes to the same
 * property are overwritten while a tween runs.
 */
#include "game/foundation/runtime/tweeners/ZRTweens.h"

#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/LayoutElements.h"
#include "engine/canvas/LayoutGroups.h"
#include "engine/canvas/UIRect.h"
#include "engine/data/Fields.h"
#include "engine/effects/ParticleEmitter.h"

void ZRTweenGraphic::Describe(Fields<ZRTweenGraphic>& f) { f.Base<ZRTweenerWithCurve>(); }

void ZRTweenGraphic::Init() {
    const std::vector<Graphic*> graphics = Object().GetAll<Graphic>();
    // Replaces the old list, since a preview runs Init again. Graphics added to the object later
    // are not faded until then.
    m_graphicComponents.assign(graphics.begin(), graphics.end());
    ZRTweenerWithCurve::Init();
}

void ZRTweenAlpha::Describe(Fields<ZRTweenAlpha>& f) {
    f.Base<ZRTweenGraphic>();
    FIELD(startAlpha);
    FIELD(endAlpha);
}

void ZRTweenAlpha::Init() {
    m_canvasGroup = Object().Get<CanvasGroup>();
    ZRTweenGraphic::Init();
}

void ZRTweenAlpha::ApplyValue() {
    const float alpha = Math::Lerp(startAlpha, endAlpha, GetTweenValue());
    // Returns here so that the graphics keep their own alpha and are not faded twice, once by
    // themselves and once by the group.
    if (m_canvasGroup) return m_canvasGroup->SetAlpha(alpha);
    for (const Ref<Graphic>& graphic : m_graphicComponents)
        if (graphic) graphic->SetAlpha(alpha);
}

void ZRTweenImage::Describe(Fields<ZRTweenImage>& f) { f.Base<ZRTweenerWithCurve>(); }

void ZRTweenImage::Init() {
    m_image = Object().Get<Image>();
    ZRTweenerWithCurve::Init();
}

void ZRTweenFillImage::Describe(Fields<ZRTweenFillImage>& f) {
    f.Base<ZRTweenImage>();
    FIELD(startFill);
    FIELD(endFill);
}

void ZRTweenFillImage::ApplyValue() {
    if (m_image) m_image->SetFillAmount(Math::Lerp(startFill, endFill, GetTweenValue()));
}

void ZRTweenEmission::Describe(Fields<ZRTweenEmission>& f) {
    f.Base<ZRTweenerWithCurve>();
    FIELD(m_baseEmissionRate);
}

void ZRTweenEmission::Init() {
    m_particles = Object().Get<ParticleEmitter>();
    ZRTweenerWithCurve::Init();
}

void ZRTweenEmission::OnEnabled() {
    ZRTweenerWithCurve::OnEnabled();
    // The base applies nothing here for a Manual or FirstFrame start, so without this the emitter
    // would run at its own rate until the first update. It comes second because the base call
    // makes sure that Init has fetched the emitter.
    ApplyValue();
}

void ZRTweenEmission::ApplyValue() {
    if (m_particles) m_particles->rate = GetTweenValue() * m_baseEmissionRate;
}

void ZRTweenLayout::StartEndFloatPair::Describe(Fields<StartEndFloatPair>& f) {
    FIELD(StartValue);
    FIELD(EndValue);
}

void ZRTweenLayout::Describe(Fields<ZRTweenLayout>& f) {
    f.Base<ZRTweenerWithCurve>();
    FIELD(MinWidth);
    FIELD(MinHeight);
    FIELD(PreferredWidth);
    FIELD(PreferredHeight);
}

void ZRTweenLayout::Init() {
    m_layoutElement = Object().Get<LayoutElement>();
    // Decided once, so a pair filled in after Init has no effect until Init runs again.
    m_tweenMinWidth = MinWidth.IsSet();
    m_tweenMinHeight = MinHeight.IsSet();
    m_tweenPreferredWidth = PreferredWidth.IsSet();
    m_tweenPreferredHeight = PreferredHeight.IsSet();
    ZRTweenerWithCurve::Init();
}

void ZRTweenLayout::ApplyValue() {
    if (!m_layoutElement) return;
    const float t = GetTweenValue();
    // A pair of 100 and 300 gives 150 at a progress of 0.25.
    if (m_tweenMinWidth) m_layoutElement->SetMinWidth(MinWidth.At(t));
    if (m_tweenMinHeight) m_layoutElement->SetMinHeight(MinHeight.At(t));
    if (m_tweenPreferredWidth) m_layoutElement->SetPreferredWidth(PreferredWidth.At(t));
    if (m_tweenPreferredHeight) m_layoutElement->SetPreferredHeight(PreferredHeight.At(t));
}

void ZRTweenSpacing::Describe(Fields<ZRTweenSpacing>& f) {
    f.Base<ZRTweenerWithCurve>();
    FIELD(StartSpacing);
    FIELD(FinishSpacing);
}

void ZRTweenSpacing::Init() {
    m_layoutGroup = Object().Get<LineLayout>();
    ZRTweenerWithCurve::Init();
}

void ZRTweenSpacing::ApplyValue() {
    if (m_layoutGroup) m_layoutGroup->SetSpacing(Math::Lerp(StartSpacing, FinishSpacing, GetTweenValue()));
}

void ZRTweenRect::Describe(Fields<ZRTweenRect>& f) { f.Base<ZRTweenerWithCurve>(); }

void ZRTweenRect::Init() {
    m_rectTransform = Object().Get<UIRect>();
    ZRTweenerWithCurve::Init();
}

void ZRTweenPosition::Describe(Fields<ZRTweenPosition>& f) {
    f.Base<ZRTweenRect>();
    FIELD(startOffset);
    FIELD(endOffset);
}

void ZRTweenPosition::Init() {
    ZRTweenRect::Init();
    // Needs the rectangle that the base has just fetched, and must read it before the tween first
    // moves it, or the offset would be added twice.
    if (m_rectTransform) m_originalPosition = m_rectTransform->AnchoredPosition();
}

void ZRTweenPosition::ApplyValue() {
    if (!m_rectTransform) return;
    // With x at 50, offsets from -100 to 0 and a curve value of 1.1, the offset is 10 and x
    // becomes 60.
    m_rectTransform->SetAnchoredPosition(m_originalPosition +
                                         Vec2(Math::LerpUnclamped(startOffset, endOffset, GetTweenValue())));
}

void ZRTweenPosition::EDITOR_InitForPreview() {
    // Asks the object directly, as m_rectTransform may not be fetched yet, and does so before the
    // base call, which starts the tween and moves the rectangle.
    if (const UIRect* rect = Object().Get<UIRect>()) EDITOR_StartPos = rect->AnchoredPosition();
    ZRTweenRect::EDITOR_InitForPreview();
}

void ZRTweenPosition::EDITOR_ResetToEnd() {
    ZRTweenRect::EDITOR_ResetToEnd();
    // Comes after the base call, which applies the end offset, so that the preview leaves the
    // rectangle where it found it.
    if (m_rectTransform) m_rectTransform->SetAnchoredPosition(EDITOR_StartPos);
}

void ZRTweenScale::Describe(Fields<ZRTweenScale>& f) {
    f.Base<ZRTweenRect>();
    FIELD(startScale);
    FIELD(endScale);
}

void ZRTweenScale::ApplyValue() {
    // The scale is set on the object; the rectangle only decides whether to do it. From 1 to 1.5,
    // a curve value of 1.2 gives 1.6.
    if (m_rectTransform) Object().SetLocalScale(Math::LerpUnclamped(startScale, endScale, GetTweenValue()));
}

void ZRTweenRotation::Describe(Fields<ZRTweenRotation>& f) {
    f.Base<ZRTweenRect>();
    FIELD(m_startRotation);
    FIELD(m_endRotation);
}

void ZRTweenRotation::ApplyValue() {
    // The minus turns clockwise degrees into a rotation about z: halfway from 0 to 180 gives -90.
    if (m_rectTransform)
        Object().SetLocalEuler({0, 0, -Math::LerpUnclamped(m_startRotation, m_endRotation, GetTweenValue())});
}

void ZRTweenPreview::Describe(Fields<ZRTweenPreview>& f) { f.Base<Component>(); }
