#include "game/ui/screens/UINavButton.h"

#include <algorithm>

#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Sprite.h"
#include "engine/data/Fields.h"
#include "engine/input/PointerEvents.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/RealTime.h"
#include "game/foundation/text/ZRTextStringID.h"
#include "game/shell/Global.h"

namespace {

constexpr float kOverlayPulseRate = 8;  // radians per second

constexpr std::string_view kBackTexts[] = {"STR_BACK",     "STR_NOT_NOW", "STR_CANCEL",       "STR_NO_THANKS",
                                           "STR_NOTHANKS", "STR_NO",      "STR_REVERTANDEXIT"};

}  // namespace

void UINavButton::Describe(Fields<UINavButton>& f) {
    f.Base<ZRUIScreenButton>();
    FIELD(m_defaultColor);
    FIELD(m_nonInteractibleColor);
    FIELD(m_semiInteractibleColor);
    FIELD(m_defaultSprite);
    FIELD(m_pressedSprite);
    FIELD(m_selectedSprite);
    FIELD(m_highlightedSprite);
    FIELD(m_highlightOverlay);
    FIELD(m_highlightOnAwake);
    FIELD(m_toggleTextColorSelected);
    FIELD(m_unselectedTextColor);
    FIELD(m_selectedTextColor);
    FIELD(m_respondToBackButton);
    OPERATION(SetSemiInteractible);
    OPERATION(SetHighlighted);
    OPERATION(SetSelected);
}

void UINavButton::OnEnabled() {
    ZRUIScreenButton::OnEnabled();
    if (!m_glowOverlayImage) SetUpGlowOverlay();
}

void UINavButton::SetUpGlowOverlay() {
    SceneObject* overlay = Object().FindChild("GlowOverlay");
    if (!overlay) return;
    m_glowOverlayImage = overlay->Get<Image>();
    if (!m_glowOverlayImage && m_highlightOverlay) {
        m_glowOverlayImage = &overlay->Add<Image>();
        m_glowOverlayImage->SetSprite(m_highlightOverlay);
        m_glowOverlayImage->SetType(Image::Type::Sliced);
    }
    if (!m_glowOverlayImage) return;

    UIRect& rect = UIRect::Of(*overlay);
    rect.SetPivot(UIRect::Of(Object()).Pivot());
    rect.SetAnchors(Vec2(0), Vec2(1));
    rect.SetOffsets(Vec2(0), Vec2(0));
    overlay->SetActive(false);
}

void UINavButton::OnLateFrame(float dt) {
    ZRUIScreenButton::OnLateFrame(dt);
    if (Global::BackButtonPressed()) AnswerBackKey();
    if (std::exchange(m_highlightOnAwake, false)) m_highlighted = true;
    if (m_glowOverlayImage && m_glowOverlayImage->Object().IsActive())
        m_glowOverlayImage->SetAlpha(0.5f + 0.5f * std::sin(kOverlayPulseRate * RealTime::time()));
    RefreshState();
}

void UINavButton::AnswerBackKey() {
    if (m_respondToBackButton == RespondsToBackButton::AutoDetect && HasBackText())
        m_respondToBackButton = RespondsToBackButton::Yes;
    if (m_respondToBackButton == RespondsToBackButton::Yes && !IsClickDenied() && !IsButtonObscured()) Press();
}

bool UINavButton::HasBackText() const {
    const ZRTextStringID* text = m_textLabel ? m_textLabel->Object().Get<ZRTextStringID>() : nullptr;
    return text && std::ranges::count(kBackTexts, text->StringID());
}

bool UINavButton::IsButtonObscured() const {
    const UIRect* rect = Object().Get<UIRect>();
    const SceneObject* hit = rect ? PointerEvents::TopHitAt(rect->LocalToScreen(rect->LocalRect().Center())) : nullptr;
    return !hit || !hit->IsWithin(Object());
}

UINavButton::Style UINavButton::WantedStyle() const {
    if (!InteractableFlag()) return Style::NonInteractible;
    if (m_semiInteractible) return Style::SemiInteractible;
    if (m_selected) return Style::Selected;
    return m_highlighted ? Style::Highlighted : Style::Default;
}

void UINavButton::RefreshState() {
    const Style style = WantedStyle();
    const bool pressedLookChanged = m_visiblePressed != (m_pressTimer > 0);
    if (style == m_visibleStyle && !pressedLookChanged) return;
    m_visibleStyle = style;
    m_visiblePressed = m_pressed;
    ApplyStyle();
}

void UINavButton::ApplyStyle() {
    Color color = m_defaultColor;
    Color toggledTextColor = color;
    std::shared_ptr<Sprite> sprite = m_defaultSprite;
    switch (m_visibleStyle) {
    case Style::None: break;
    case Style::Default: toggledTextColor = m_unselectedTextColor; break;
    case Style::NonInteractible: toggledTextColor = color = m_nonInteractibleColor; break;
    case Style::SemiInteractible: toggledTextColor = color = m_semiInteractibleColor; break;
    case Style::Selected: sprite = m_selectedSprite, toggledTextColor = m_selectedTextColor; break;
    case Style::Highlighted: sprite = m_highlightedSprite, toggledTextColor = m_unselectedTextColor; break;
    }
    if (m_visiblePressed && InteractableFlag()) sprite = m_pressedSprite;

    if (m_glowOverlayImage)
        m_glowOverlayImage->Object().SetActive(m_visibleStyle == Style::Highlighted && !m_visiblePressed);
    if (Image* image = Object().Get<Image>()) {
        image->SetSprite(std::move(sprite));
        image->SetColor(color);
    }
    if (m_textLabel) m_textLabel->SetColor(m_toggleTextColorSelected ? toggledTextColor : color);
    if (m_contentGroup) m_contentGroup->SetAlpha(InteractableFlag() ? 1 : Colors().disabled.a);
}
