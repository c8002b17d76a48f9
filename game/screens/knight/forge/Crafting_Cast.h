#pragma once

#include <vector>

#include "engine/scene/Component.h"

class UIRect;

// The forge's mould: two halves that pistons push together.
class Crafting_Cast final : public Component {
public:
    static void Describe(Fields<Crafting_Cast>& f);

    void Close(float amount);  // 0 open to 1 closed

    void OnCreated() override;

private:
    Ref<UIRect> m_leftCast, m_rightCast;
    std::vector<Ref<UIRect>> m_leftPistons, m_rightPistons;  // the first three of each move
    float m_distanceChange = 36;                             // canvas units that each half travels

    float m_leftCastStartX = 0, m_rightCastStartX = 0;
    float m_pistonMinSize = 0;
};
