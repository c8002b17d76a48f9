/*
 * Shows a message about a reward and runs an optional callback once the player continues, by way
 * of the listed dialog that Announce fills and queues.
 */
#include "game/services/adverts/UIDialog_AdReward.h"

#include <utility>

#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"

void UIDialog_AdReward::Describe(Fields<UIDialog_AdReward>& f) {
    f.Base<ZRUIDialogBase>();
    FIELD(m_messageLabel).Required();
    OPERATION(Continue);
}

void UIDialog_AdReward::Announce(std::string_view message, OnButtonPressed onContinue) {
    auto* dialog = ZRUIDialogManager::GetListedDialog<UIDialog_AdReward>("UIDialog_AdReward");
    if (!dialog) return;
    dialog->SetMessage(message);
    dialog->SetOnContinuePressed(std::move(onContinue));
    ZRUIDialogManager::QueueDialog(dialog, ZRUIDialogManager::BackgroundMode::Blur, 0);
}

void UIDialog_AdReward::SetMessage(std::string_view message) { m_messageLabel->SetText(message); }

void UIDialog_AdReward::Continue() {
    // Taken out before Close, which clears the member. As the call comes last, next may announce
    // again and its new callback is kept.
    const OnButtonPressed next = std::exchange(m_onContinuePressed, {});
    Close();
    if (next) next();
}

void UIDialog_AdReward::Close() {
    ZRUIDialogBase::Close();
    m_onContinuePressed = {};
}
