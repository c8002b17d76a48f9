/*
 * Asks for leave to send notifications, with a message that depends on the category. SetCategory
 * has to come before Open, which looks the text up once; the category also decides where Accept
 * leads.
 */
#include "game/shell/dialogs/UIDialog_SoftNotifications.h"

#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/ui/actions/UIActions.h"

void UIDialog_SoftNotifications::Describe(Fields<UIDialog_SoftNotifications>& f) {
    f.Base<ZRUIDialogBase>();
    FIELD(m_title);
    FIELD(m_message);
    OPERATION(Accept);
}

std::string_view UIDialog_SoftNotifications::MessageID() const {
    switch (m_softNotificationMessage) {
    case Category::Crafting: return "STR_SOFT_NOTIFICATION_FORGING";
    case Category::SupplyRun: return "STR_SOFT_NOTIFICATION_SALVAGE";
    case Category::Patrol: return "STR_SOFT_NOTIFICATION_PATROLS";
    case Category::Repairs: return "STR_SOFT_NOTIFICATION_REPAIRS";
    // Named in place of a default, so that a compiler can warn when a category is added without a
    // message. Both get the general text.
    case Category::Count:
    case Category::None: break;
    }
    return "STR_SOFT_NOTIFICATION_CONFIRM";
}

void UIDialog_SoftNotifications::Open() {
    ZRUIDialogBase::Open();
    if (m_title) m_title->SetText(GameText::Get("STR_SOFT_NOTIFICATION_TITLE"));
    if (m_message) m_message->SetText(GameText::ReplaceTokens(GameText::Get(MessageID())));
}

void UIDialog_SoftNotifications::Accept() {
    // Without a category the player is sent to the iOS settings; the dialog closes either way.
    m_softNotificationMessage == Category::None ? UIActions::JumpToiOSSettings() : UIActions::AcceptNotifications();
    Close();
}
