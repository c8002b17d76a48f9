/*
 * Fills the toast with the quest's description. The data object holds the quest and its slot until
 * SetUpNotification passes them on, and it leaves a notification of any other type as it is.
 */
#include "game/screens/mission/UIQuestCompleteNotification.h"

#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/liveops/quests/QuestSystem.h"

void UIQuestCompleteNotification::Describe(Fields<UIQuestCompleteNotification>& f) {
    f.Base<UINotification>();
    FIELD(m_questTypeCompleteLabel);
    FIELD(m_questNameLabel).Required();
}

void UIQuestCompleteNotification::SetUp(const QuestTypeBase& quest, EQuestSlot) {
    m_questNameLabel->SetText(quest.GetFormattedDescription());
}

void UIQuestCompleteNotificationData::SetUpNotification() {
    if (auto* toast = m_notification->As<UIQuestCompleteNotification>()) toast->SetUp(*m_quest, m_slot);
}
