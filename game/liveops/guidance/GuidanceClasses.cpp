/*
 * Makes the guidance known to the engine from one function: first the session lines that drive and
 * check it, then its data and card classes, each handed to the ClassRegistry by type. Nothing is
 * created or started here. The function keeps no record of having run, so calling it once is up to
 * the caller.
 */
#include "engine/data/ClassRegistry.h"
#include "game/liveops/guidance/InterventionArrow.h"
#include "game/liveops/guidance/InterventionData.h"
#include "game/liveops/guidance/NewsData.h"
#include "game/liveops/guidance/activities/RecommendedActivities.h"
#include "game/liveops/guidance/activities/RecommendedMissions.h"
#include "game/liveops/guidance/activities/RecommendedSales.h"

// Defined in GuidanceSessionLines.cpp and declared here by hand, so a change of its parameters has
// to be made in both places.
void RegisterGuidanceSessionLines();

// Add takes the class as a template argument, so a new class needs its own line here as well as
// the header that declares it.
void RegisterGuidanceClasses() {
    RegisterGuidanceSessionLines();
    ClassRegistry::Add<InterventionArrow>();
    ClassRegistry::Add<InterventionData>();
    ClassRegistry::Add<NewsData>();
    ClassRegistry::Add<NewsHolder>();
    ClassRegistry::Add<RecommendedAnniversaryEvent>();
    ClassRegistry::Add<RecommendedArPhotoMode>();
    ClassRegistry::Add<RecommendedCollectablesMPZovov>();
    ClassRegistry::Add<RecommendedDailyEvents>();
    ClassRegistry::Add<RecommendedFacebook>();
    ClassRegistry::Add<RecommendedForgeItemReady>();
    ClassRegistry::Add<RecommendedMissionNew>();
    ClassRegistry::Add<RecommendedMissionObjective>();
    ClassRegistry::Add<RecommendedMonthlyPass>();
    ClassRegistry::Add<RecommendedMultiplayer>();
    ClassRegistry::Add<RecommendedOfferwall>();
    ClassRegistry::Add<RecommendedOstrevanKnight>();
    ClassRegistry::Add<RecommendedPatrol>();
    ClassRegistry::Add<RecommendedQuestReward>();
    ClassRegistry::Add<RecommendedSaleDealExpiry>();
    ClassRegistry::Add<RecommendedSaleItems>();
    ClassRegistry::Add<RecommendedSaleThemed>();
    ClassRegistry::Add<RecommendedSalvageTeam>();
    ClassRegistry::Add<RecommendedShopGraviton>();
    ClassRegistry::Add<RecommendedShopOstrevanSelvane>();
    ClassRegistry::Add<RecommendedShopVezidIverod>();
    ClassRegistry::Add<RecommendedSupplyDrop>();
    ClassRegistry::Add<RecommendedWatchVideo>();
}
