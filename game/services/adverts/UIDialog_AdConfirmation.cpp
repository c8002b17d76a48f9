/*
 * Runs one of two callbacks for the player's answer, after the dialog has closed.
 */
#include "game/services/adverts/UIDialog_AdConfirmation.h"

#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"

void UIDialog_AdConfirmation::Describe(Fields<UIDialog_AdConfirmation>& f) {
    f.Base<ZRUIDialogBase>();
    FIELD(m_messageLabel).Required();
    OPERATION(Continue);
    OPERATION(Cancel);
}

void UIDialog_AdConfirmation::SetMessage(std::string_view message) { m_messageLabel->SetText(message); }

void UIDialog_AdConfirmation::Continue() {
    // The base Close, because this class's own would clear the callback before it is called.
    ZRUIDialogBase::Close();
    // A copy, so the callback may set or clear the members while it runs.
    if (const OnButtonPressed tell = m_onPositiveButton) tell();
}

void UIDialog_AdConfirmation::Cancel() {
    ZRUIDialogBase::Close();
    if (const OnButtonPressed tell = m_onNegativeButton) tell();
}

void UIDialog_AdConfirmation::Close() {
    ZRUIDialogBase::Close();
    m_onPositiveButton = m_onNegativeButton = {};
}
