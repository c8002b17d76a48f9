/*
 * Describes the dialog by its base alone; m_message is not listed.
 */
#include "game/services/platform/UIDialog_SoftNotifications.h"

#include "engine/data/Fields.h"

void UIDialog_SoftNotifications::Describe(Fields<UIDialog_SoftNotifications>& f) { f.Base<ZRUIDialogBase>(); }
