#pragma once

#include "engine/scene/Component.h"

class UINavButtonNotifier;
class UINavButtonTimer;

// The base of the small panels whose button shows a countdown and a badge, and which so change with the clock.
class TimeBasedClickablePanel : public Component {
public:
    static void Describe(Fields<TimeBasedClickablePanel>& f);

    virtual void OnClick() {}
    virtual void UpdateComponents() = 0;  // in every frame: timer, badge and texts

    void OnFrame(float) override { UpdateComponents(); }

protected:
    Ref<UINavButtonTimer> m_timer;
    Ref<UINavButtonNotifier> m_badge;
};
