#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/math/Math.h"
#include "game/ui/dialogs/ZRUINotification.h"

class TextLabel;

// A toast that slides down into its place, rests, and slides back up.
class UINotification : public ZRUINotification {
public:
    static constexpr float k_animDuration = 0.35f;  // seconds of each slide
    static constexpr float k_scrollYOffset = 300;   // canvas units

    static void Describe(Fields<UINotification>& f);
    void OnLateFrame(float dt) override;

private:
    std::optional<Vec2> m_anchoredPos;  // where it rests
};

// The toast of a title and a message.
class UINotificationSimple final : public UINotification {
public:
    static void Describe(Fields<UINotificationSimple>& f);

    void SetTitle(std::string_view text);
    void SetMessage(std::string_view text);
    void SetUp(std::string_view title, std::string_view message) { SetTitle(title), SetMessage(message); }

private:
    Ref<TextLabel> m_titleText;
    Ref<TextLabel> m_messageText;
};

class UISimpleNotificationData final : public ZRUINotificationData {
public:
    UISimpleNotificationData(ZRUINotification* notification, std::string title, std::string message)
        : ZRUINotificationData(notification), m_title(std::move(title)), m_message(std::move(message)) {}

    void SetUpNotification() override;
    static void Queue(std::string title, std::string message);

private:
    std::string m_title;
    std::string m_message;
};
