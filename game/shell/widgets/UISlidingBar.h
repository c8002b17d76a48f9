#pragma once

#include "engine/math/Math.h"
#include "engine/scene/Component.h"

// The base of the bars that slide in from an edge of the screen. One begins hidden, and runs in real time.
class UISlidingBar : public Component {
public:
    static void Describe(Fields<UISlidingBar>& f);

    virtual void Show();
    virtual void Hide(bool bImmediate);
    bool IsVisible() const { return m_bVisible; }  // or on its way in

    void OnCreated() override;

protected:
    enum class Edge { Top, Bottom };

    bool Slide(Edge from);  // one frame's worth; false once it is out of sight

private:
    float m_fFadeSpeed = 4;  // share of the way, per second

    float m_fFade = 0;
    bool m_bVisible = false;
    Vec2 m_vInitialPos;  // anchored, so that it follows a window that changes size
};
