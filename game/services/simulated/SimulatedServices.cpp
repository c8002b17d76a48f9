#include "game/services/simulated/SimulatedServices.h"

#include <algorithm>

#include "engine/core/PerRun.h"
#include "game/services/analytics/SimulatedAnalytics.h"
#include "game/services/simulated/SimulatedService.h"

namespace {

struct MadeServices {
    std::vector<std::unique_ptr<SimulatedService>> services;
};

template <class Service, class StandIn>
void MakeUnlessThere(std::vector<std::unique_ptr<SimulatedService>>& services) {
    if (!Service::Exists()) services.push_back(std::make_unique<StandIn>());
}

}  // namespace

void SimulatedServices::Make() {
    std::vector<std::unique_ptr<SimulatedService>>& services = PerRun<MadeServices>().services;
    if (!services.empty()) return;
    MakeUnlessThere<AnalyticsService, SimulatedAnalytics>(services);
    MakeUnlessThere<AttributionService, SimulatedAttribution>(services);
}

const std::vector<std::unique_ptr<SimulatedService>>& SimulatedServices::All() {
    return PerRun<MadeServices>().services;
}

SimulatedService* SimulatedServices::Find(std::string_view name) {
    const auto found = std::ranges::find(All(), name, [](const auto& service) { return service->Name(); });
    return found == All().end() ? nullptr : found->get();
}

void SimulatedServices::Dismiss(std::string_view name) {
    std::erase_if(PerRun<MadeServices>().services, [&](const auto& service) { return service->Name() == name; });
}
