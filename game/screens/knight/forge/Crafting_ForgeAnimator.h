#pragma once

#include <vector>

#include "engine/scene/Component.h"

class CanvasGroup;
class CraftingSlot;
class Crafting_Cast;
class UIRect;

// Moves the forge as its craft goes on: the mould closes, the crucibles shut and melt what is in them, and then pour it
// out for the rest of the time. The pose follows from that time alone, so it is right whenever the player looks in.
class Crafting_ForgeAnimator final : public Component {
public:
    static void Describe(Fields<Crafting_ForgeAnimator>& f);

    void OnCreated() override;
    void OnFrame(float dt) override;

private:
    float ShareOf(float progress, float start, float end) const;
    void DrawFrame(float progress, float slotFill);

    // Seconds since the craft began.
    float m_castStart = 0, m_castEnd = 1;  // the mould closes and the lids lift
    float m_lidRotateStart = 0.7f, m_lidRotateEnd = 1.1f;
    float m_slotFillStart = 0.9f, m_slotFillEnd = 2;
    float m_lidLockStart = 1.2f, m_lidLockEnd = 1.3f;
    float m_valveMoveStart = 2, m_valveMoveEnd = 2;
    float m_maskStart = 2.2f, m_maskEnd = 2.15f;  // an end before the start is a jump at the start
    float m_totalDuration = 3;                    // from here on the metal pours

    Ref<Crafting_Cast> m_cast;
    Ref<CanvasGroup> m_fadeInOutCastElements;  // out, as the mould closes
    std::vector<Ref<CraftingSlot>> m_slots;
    Ref<UIRect> m_wipeArea;
    Ref<UIRect> m_castFill;

    float m_wipeAreaWidth = 0;
    float m_castFillHeight = 0;
    float m_invDuration = 0;
};
