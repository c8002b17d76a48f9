#pragma once

#include "engine/scene/Component.h"

class ClipPlayer;
class ZRPositionTweener;

// A crate that comes down under a parachute, whose cloth then sinks to the ground.
class SupplyDropsCrate final : public Component {
public:
    static void Describe(Fields<SupplyDropsCrate>& f);

    int ID() const { return m_id; }
    ZRPositionTweener* GetPositionTweener() const { return m_positionTweener; }

    void Reset();
    void DropIt();
    bool IsDropped() const;  // it is not falling
    void SetClothIdle();
    void PlayClothAnimation();
    bool IsPlayingClothAnimation() const;

private:
    int m_id = 0;
    Ref<ZRPositionTweener> m_positionTweener;
    Ref<ClipPlayer> m_clothAnim;
};
