#include "game/shell/dialogs/UINotification.h"

#include <algorithm>

#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/ZRMath.h"
#include "game/ui/dialogs/ZRUINotificationManager.h"

void UINotification::Describe(Fields<UINotification>& f) { f.Base<ZRUINotification>(); }

void UINotification::OnLateFrame(float) {
    UIRect& rect = UIRect::Of(Object());
    if (!m_anchoredPos) m_anchoredPos = rect.AnchoredPosition();
    const float left = m_duration - m_timer;
    const float arrived = std::clamp((left < k_animDuration ? left : m_timer) / k_animDuration, 0.f, 1.f);
    rect.SetAnchoredPosition(*m_anchoredPos + Vec2(0, (1 - ZRMath::EaseIn(arrived)) * k_scrollYOffset));
}

void UINotificationSimple::Describe(Fields<UINotificationSimple>& f) {
    f.Base<UINotification>();
    FIELD(m_titleText);
    FIELD(m_messageText);
}

void UINotificationSimple::SetTitle(std::string_view text) {
    if (m_titleText) m_titleText->SetText(text);
}

void UINotificationSimple::SetMessage(std::string_view text) {
    if (m_messageText) m_messageText->SetText(text);
}

void UISimpleNotificationData::Queue(std::string title, std::string message) {
    if (ZRUINotification* toast = ZRUINotificationManager::GetListedNotification("UISimpleNotification"))
        ZRUINotificationManager::QueueEntry(
            std::make_unique<UISimpleNotificationData>(toast, std::move(title), std::move(message)));
}

void UISimpleNotificationData::SetUpNotification() {
    if (auto* toast = m_notification->As<UINotificationSimple>()) toast->SetUp(m_title, m_message);
}
