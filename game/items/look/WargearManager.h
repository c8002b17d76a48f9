#pragma once

#include <memory>

#include "engine/core/PerRun.h"
#include "engine/core/Signal.h"
#include "game/items/Forward.h"
#include "game/items/knight/KnightModel.h"

// Dresses a knight's model from its knight state. Without a model there is nothing to dress.
class WargearManager {
public:
    void SetKnightState(std::shared_ptr<KnightState> state) { m_knightState = std::move(state); }
    const std::shared_ptr<KnightState>& GetKnightState() const { return m_knightState; }
    void RefreshKnight() { OnKnightRefresh.Emit(); }

    Signal<> OnKnightRefresh;

private:
    std::shared_ptr<KnightState> m_knightState;
};

// The dressers of the player's knight and of the opponent's.
class WargearManagers {
public:
    static WargearManager& Get(KnightInstance instance) {
        return PerRun<WargearManagers>().m_instances[static_cast<size_t>(instance)];
    }

private:
    WargearManager m_instances[static_cast<size_t>(KnightInstance::Count)];
};
