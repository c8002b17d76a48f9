#pragma once

#include "engine/scene/Component.h"

class UIRect;

// Pushes an element back inside a full-screen panel, at whose lower left it is anchored; its pivot is on its lower
// edge.
class ZRUIKeepOnScreen : public Component {
public:
    static void Describe(Fields<ZRUIKeepOnScreen>& f);

    void MoveObjectInsideScreen();  // in three frames, when the layout has settled
    void SetDesiredPosition(float x, float y) { CheckAndFixPositionObj(x, y); }
    void CheckAndFixPositionObj(float x, float y);

    void OnEnabled() override;

private:
    Routine FixObjectPos();

    Ref<UIRect> m_UiElement;
    Ref<UIRect> m_parentFullScreenPanel;
    bool m_FixPositionOnEnable = true;
};
