#include "game/services/analytics/SimulatedAnalytics.h"

#include <fstream>

#include "engine/app/StartOptions.h"
#include "engine/core/PerRun.h"
#include "game/services/analytics/AnalyticsParameters.h"

namespace simulated_analytics {

struct EventFile {
    std::ofstream stream;
};

void Keep(std::string_view event, const AnalyticsParameters& parameters) {
    if (!StartOptions::IsSet(kEventsOption)) return;
    std::ofstream& file = PerRun<EventFile>().stream;
    if (!file.is_open()) file.open(StartOptions::Value(kEventsOption), std::ios::app);
    file << event << ' ' << parameters.ToJson() << std::endl;  // at once, for whoever reads along
}

}  // namespace simulated_analytics

void SimulatedAnalytics::Initialise(std::string_view /*environment*/, std::function<void()> onCompleted) {
    AnswerLater([this, onCompleted = std::move(onCompleted)] {
        m_isInitialised = !ShallBe("fail");
        onCompleted();
    });
}

void SimulatedAnalytics::Record(std::string_view event, const AnalyticsParameters& parameters) {
    if (m_isCollecting) simulated_analytics::Keep(event, parameters);
}

void SimulatedAttribution::SendRichEvent(std::string_view name, const Values& values) {
    AnalyticsParameters parameters;
    for (const auto& [key, value] : values) parameters.Add(key, value);
    simulated_analytics::Keep(name, parameters);
}

void SimulatedAttribution::ReportPurchase(std::string_view price, std::string_view currency) {
    SendRichEvent("purchase", {{"price", std::string(price)}, {"currency", std::string(currency)}});
}
