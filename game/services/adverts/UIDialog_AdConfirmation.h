/*
 * Puts a question to the player and passes the answer to one of two callbacks, which the caller
 * sets along with the message.
 */
#pragma once

#include <functional>
#include <string_view>

#include "game/ui/dialogs/ZRUIDialogBase.h"

class TextLabel;

// Asks whether the player wants to see an advert.
class UIDialog_AdConfirmation final : public ZRUIDialogBase {
public:
    using OnButtonPressed = std::function<void()>;

    static void Describe(Fields<UIDialog_AdConfirmation>& f);

    void SetMessage(std::string_view message);
    // Both stay set until Close.
    void SetOnPositiveButton(OnButtonPressed callback) { m_onPositiveButton = std::move(callback); }
    void SetOnNegativeButton(OnButtonPressed callback) { m_onNegativeButton = std::move(callback); }
    void Continue();
    void Cancel();
    void Close() override;

private:
    Ref<TextLabel> m_messageLabel;

    // Either may be empty, and that answer then just closes the dialog.
    OnButtonPressed m_onPositiveButton, m_onNegativeButton;
};
