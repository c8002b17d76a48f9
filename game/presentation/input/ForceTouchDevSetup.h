#pragma once

#include "engine/math/Math.h"
#include "engine/scene/Component.h"

class Button;
class LineRenderer;
class TextLabel;
class UIRect;

// A developer's panel that tunes the pressure curve on the device, and plots it with the present touch on it.
class ForceTouchDevSetup final : public Component {
public:
    static void Describe(Fields<ForceTouchDevSetup>& f);

    void OnCreated() override;
    void OnFirstFrame() override;
    void OnFrame(float dt) override;

private:
    // The widgets of one value of the curve.
    struct Row {
        static void Describe(Fields<Row>& f);

        Ref<Button> less, more;
        Ref<TextLabel> label;
    };

    void Wire(const Row& row, void (*change)(float direction));
    void Apply();

    Row m_deadzone, m_maxForce, m_lowPoint, m_highPoint;
    Ref<UIRect> m_graphCanvas;
    Ref<LineRenderer> m_graphLine;  // this and the next count from the graph's lower left corner
    Ref<SceneObject> m_livePoint;

    Vec2 m_graphSize{100};
};
