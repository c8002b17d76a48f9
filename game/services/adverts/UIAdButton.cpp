/*
 * Switches a button between offering a video and counting down to the next one, with m_isActive
 * deciding which state the timer gets.
 */
#include "game/services/adverts/UIAdButton.h"

#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/ui/screens/UINavButton.h"
#include "game/ui/screens/UINavButtonBadges.h"

void UIAdButton::Describe(Fields<UIAdButton>& f) {
    f.Base<Component>();
    FIELD(m_videoImage).Required();
    FIELD(m_timer);
    FIELD(m_button).Required();
    FIELD(m_textLabel).Required();
}

void UIAdButton::SetAdActive(bool isActive) {
    // Set before UpdateTimer, which reads it. The time passed there is zero, so a countdown needs
    // its own UpdateTimer call afterwards.
    m_isActive = isActive;
    m_videoImage->SetActive(isActive);
    m_button->SetInteractable(isActive);
    UpdateTimer(TimeSpan::Zero());
}

void UIAdButton::SetText(std::string_view text) { m_textLabel->SetText(text); }

void UIAdButton::UpdateTimer(TimeSpan time) {
    if (m_timer) m_timer->SetState(!m_isActive, time, false, false);
}
