#pragma once

#include <functional>
#include <string_view>

#include "game/ui/dialogs/ZRUIDialogBase.h"

class TextLabel;

// Says what a video has earned.
class UIDialog_AdReward final : public ZRUIDialogBase {
public:
    using OnButtonPressed = std::function<void()>;

    static void Describe(Fields<UIDialog_AdReward>& f);
    // Queues the listed dialog over the blurred backdrop. Nothing while that is not loaded.
    static void Announce(std::string_view message, OnButtonPressed onContinue = {});

    void SetMessage(std::string_view message);
    void SetOnContinuePressed(OnButtonPressed callback) { m_onContinuePressed = std::move(callback); }
    void Continue();
    void Close() override;

private:
    Ref<TextLabel> m_messageLabel;

    OnButtonPressed m_onContinuePressed;
};
