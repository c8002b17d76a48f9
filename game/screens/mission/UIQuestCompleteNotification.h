#pragma once

#include <memory>

#include "game/shell/dialogs/UINotification.h"

class QuestTypeBase;
enum class EQuestSlot;

// The toast that tells that a quest is done, and its reward waits to be collected.
class UIQuestCompleteNotification final : public UINotification {
public:
    static void Describe(Fields<UIQuestCompleteNotification>& f);

    void SetUp(const QuestTypeBase& quest, EQuestSlot slot);

private:
    Ref<TextLabel> m_questTypeCompleteLabel;  // its text is the scene's
    Ref<TextLabel> m_questNameLabel;
};

class UIQuestCompleteNotificationData final : public ZRUINotificationData {
public:
    UIQuestCompleteNotificationData(ZRUINotification* notification, std::shared_ptr<const QuestTypeBase> quest,
                                    EQuestSlot slot)
        : ZRUINotificationData(notification), m_quest(std::move(quest)), m_slot(slot) {}

    void SetUpNotification() override;

private:
    std::shared_ptr<const QuestTypeBase> m_quest;
    EQuestSlot m_slot;
};
