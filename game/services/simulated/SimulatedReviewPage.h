#pragma once

#include "game/services/platform/ReviewPage.h"
#include "game/services/simulated/SimulatedService.h"

// Stands in for the game's page in the store. What the player thinks of the game stays between the two of them.
class SimulatedReviewPage final : public ReviewPage, public SimulatedService {
public:
    SimulatedReviewPage() : SimulatedService("rating", {"ask"}) {}

    void Open() override;
};
