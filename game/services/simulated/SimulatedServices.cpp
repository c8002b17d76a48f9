#include "game/services/simulated/SimulatedServices.h"

#include <algorithm>

#include "engine/core/PerRun.h"
#include "game/services/simulated/SimulatedService.h"

namespace {

struct MadeServices {
    std::vector<std::unique_ptr<SimulatedService>> services;
};

}  // namespace

void SimulatedServices::Make() {}

const std::vector<std::unique_ptr<SimulatedService>>& SimulatedServices::All() {
    return PerRun<MadeServices>().services;
}

SimulatedService* SimulatedServices::Find(std::string_view name) {
    const auto found = std::ranges::find(All(), name, [](const auto& service) { return service->Name(); });
    return found == All().end() ? nullptr : found->get();
}
