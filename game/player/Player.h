#pragma once

#include "engine/core/Ref.h"

// The player's walker. Nothing spawns one yet.
class Player : public Referable {
public:
    bool IsInMeleeMode() const { return m_inMeleeMode; }
    float InvMeleeTimeScale() const { return 1 / m_meleeTimeScale; }

    bool m_inMeleeMode = false;
    float m_meleeTimeScale = 1;
};
