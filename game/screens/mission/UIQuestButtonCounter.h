#pragma once

#include "engine/scene/Component.h"

class UINavButtonNotifier;

// Counts the quests on the button that leads to them: those to collect, or else those to do.
class UIQuestButtonCounter final : public Component {
public:
    static void Describe(Fields<UIQuestButtonCounter>& f);

    void OnCreated() override;
    void OnFrame(float dt) override;

private:
    Ref<UINavButtonNotifier> m_notifier;
};
