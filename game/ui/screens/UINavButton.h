#pragma once

#include "game/ui/screens/ZRUIScreenButton.h"

class Image;

// A button that can look selected, highlighted or half available, and that the back key presses when it says "Back",
// "Cancel" or the like. A child "GlowOverlay" pulses while it is highlighted.
class UINavButton : public ZRUIScreenButton {
public:
    enum class RespondsToBackButton { AutoDetect, Yes, No };
    friend ENUM_NAMES(RespondsToBackButton, AutoDetect, Yes, No);
    enum class Style { None, Default, NonInteractible, SemiInteractible, Selected, Highlighted };

    static void Describe(Fields<UINavButton>& f);

    void SetSemiInteractible(bool b) { m_semiInteractible = b; }
    void SetHighlighted(bool b) { m_highlighted = b; }
    void SetSelected(bool b) { m_selected = b; }
    bool IsSemiInteractible() const { return m_semiInteractible; }
    bool IsHighlighted() const { return m_highlighted; }
    bool IsSelected() const { return m_selected; }
    bool IsButtonPressed() const { return IsPressed(); }

    bool HasBackText() const;
    bool IsButtonObscured() const;  // a tap on its centre would not reach it
    void RefreshState() override;

    void OnEnabled() override;
    void OnLateFrame(float dt) override;

    // Of the image and the caption.
    Color m_defaultColor = Color::White();
    Color m_nonInteractibleColor = {0.5f, 0.5f, 0.5f, 1};
    Color m_semiInteractibleColor = {1, 0, 0, 1};
    std::shared_ptr<Sprite> m_defaultSprite, m_pressedSprite, m_selectedSprite, m_highlightedSprite;
    std::shared_ptr<Sprite> m_highlightOverlay;  // for a "GlowOverlay" that has no image of its own
    bool m_highlightOnAwake = false;
    bool m_toggleTextColorSelected = false;  // the caption takes the two colours below
    Color m_unselectedTextColor = Color::Black();
    Color m_selectedTextColor = Color::White();
    RespondsToBackButton m_respondToBackButton = RespondsToBackButton::AutoDetect;

private:
    void SetUpGlowOverlay();
    void AnswerBackKey();
    Style WantedStyle() const;
    void ApplyStyle();

    bool m_semiInteractible = false;
    bool m_selected = false;
    bool m_highlighted = false;
    Style m_visibleStyle = Style::None;
    bool m_visiblePressed = false;
    Ref<Image> m_glowOverlayImage;
};
