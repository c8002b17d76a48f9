#include "game/services/simulated/SimulatedServices.h"

#include <algorithm>
#include <utility>

#include "engine/core/PerRun.h"
#include "engine/platform/Opener.h"
#include "game/foundation/text/GameText.h"
#include "game/services/analytics/SimulatedAnalytics.h"
#include "game/services/simulated/SimulatedAdverts.h"
#include "game/services/simulated/SimulatedCloud.h"
#include "game/services/simulated/SimulatedGamesService.h"
#include "game/services/simulated/SimulatedNotifications.h"
#include "game/services/simulated/SimulatedPage.h"
#include "game/services/simulated/SimulatedReviewPage.h"
#include "game/services/simulated/SimulatedService.h"
#include "game/services/simulated/SimulatedSocialNetwork.h"
#include "game/services/simulated/SimulatedStore.h"

namespace {

struct MadeServices {
    std::vector<std::unique_ptr<SimulatedService>> services;
    std::unique_ptr<SimulatedCloud> cloud;
    bool mail = false;  // is simulated
};

// `Port` is what the game asks; its stand-in is made only while nothing else answers for it.
template <class Port, class StandIn>
void MakeUnlessThere() {
    if (!Port::Exists()) PerRun<MadeServices>().services.push_back(std::make_unique<StandIn>());
}

// Nobody would read what a player writes to support.
void SimulateMail() {
    if (std::exchange(PerRun<MadeServices>().mail, true)) return;
    Opener::HandleWith([open = Opener::GetHandler()](const Opener::Request& request) {
        if (request.target != Opener::Target::EmailComposer) return open(request);
        SimulatedPage::Open({.title = GameText::Get("STRDLG_HELP_WRITE"), .back = {GameText::Get("STR_OK")}});
    });
}

}  // namespace

void SimulatedServices::Make() {
    MakeUnlessThere<AnalyticsService, SimulatedAnalytics>();
    MakeUnlessThere<AttributionService, SimulatedAttribution>();
    MakeUnlessThere<AdvertMediation, SimulatedAdverts>();
    MakeUnlessThere<SocialNetwork, SimulatedSocialNetwork>();
    MakeUnlessThere<StoreService, SimulatedStore>();
    MakeUnlessThere<GamesService, SimulatedGamesService>();
    MakeUnlessThere<NotificationScheduler, SimulatedNotifications>();
    MakeUnlessThere<ReviewPage, SimulatedReviewPage>();
    SimulateMail();
    if (!CloudSaveService::Exists()) PerRun<MadeServices>().cloud = std::make_unique<SimulatedCloud>();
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
