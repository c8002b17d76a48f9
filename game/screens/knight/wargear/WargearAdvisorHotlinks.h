#pragma once

#include "engine/math/Math.h"
#include "engine/scene/Component.h"

class ScrollArea;

// What the advisor suggests for a slot whose gear falls short: a strip of buttons that stands in place of its items.
class WargearAdvisorHotlinks final : public Component {
public:
    static void Describe(Fields<WargearAdvisorHotlinks>& f);

    void Refresh();
    void SteerToFirstRow();
    void RefreshHurryTimerOnly() { ShowActions(); }  // the strip stays where it has been scrolled to

    void OnCreated() override;

private:
    void ShowActions();

    Ref<ScrollArea> m_actionsScrollArea;
    Ref<SceneObject> m_actionsList;
    Ref<SceneObject> m_actionTemplate;

    Vec2 m_startPosition;  // normalised
};
