#pragma once

#include "game/gamedata/records/GameDataNotifications.h"
#include "game/ui/dialogs/ZRUIDialogBase.h"

class TextLabel;

// Asks the player to allow notifications: of one kind, or, once that has failed, in the system's settings.
class UIDialog_SoftNotifications final : public ZRUIDialogBase {
public:
    using Category = GameDataNotifications::SoftNotificationMessage;

    static void Describe(Fields<UIDialog_SoftNotifications>& f);

    void SetCategory(Category msg) { m_softNotificationMessage = msg; }
    using ZRUIDialogBase::Open;
    void Open() override;
    void Accept();

private:
    std::string_view MessageID() const;

    Ref<TextLabel> m_title, m_message;

    Category m_softNotificationMessage = Category::None;
};
