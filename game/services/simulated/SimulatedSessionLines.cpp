#include <fmt/ranges.h>

#include "engine/session/Session.h"
#include "engine/session/SessionTable.h"
#include "game/services/simulated/SimulatedService.h"
#include "game/services/simulated/SimulatedServices.h"

namespace {

void OrderOutcome(Session& session, const SessionArguments& line) {
    SimulatedServices::Make();
    SimulatedService* service = SimulatedServices::Find(line.Text(0));
    if (!service) {
        std::vector<std::string> names;
        for (const auto& one : SimulatedServices::All()) names.push_back(one->Name());
        return session.Fail(fmt::format("there is no such service; there are: {}", fmt::join(names, ", ")));
    }
    if (!service->Order(line.Text(1), line.Number(2)))
        session.Fail(fmt::format("its outcomes are: {}", fmt::join(service->Outcomes(), ", ")));
}

}  // namespace

void RegisterSimulatedSessionLines() { SessionTable::AddAction("service NAME OUTCOME [#SECONDS]", OrderOutcome); }
