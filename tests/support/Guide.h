#pragma once

#include "game/liveops/ZRInterventionSystem.h"

// Guidance of which no step has been done, for as long as it lives.
struct Guide final : ZRInterventionSystem {
    bool Trigger(std::string_view, Point) override { return false; }
    bool Complete(std::string_view, Point, std::string_view) override { return false; }
    void End() override {}
};
