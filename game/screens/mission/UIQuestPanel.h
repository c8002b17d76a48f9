#pragma once

#include "engine/scene/Component.h"

struct QuestSlot;

// Shows one quest slot.
class UIQuestPanel : public Component {
public:
    static void Describe(Fields<UIQuestPanel>& f);

    virtual void Init(const QuestSlot&) {}
    virtual void Refresh() {}
    void HideSeparator();

private:
    Ref<SceneObject> m_separator;
};
