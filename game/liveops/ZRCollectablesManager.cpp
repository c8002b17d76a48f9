/*
 * Saves and restores the collection campaigns. One key lists their references, and the values of
 * each lie under a prefix built from its reference. Reading and writing go through the same
 * visitor, so the two cannot disagree about a key.
 */
#include "game/liveops/ZRCollectablesManager.h"

#include "game/foundation/save/SavedKeys.h"

namespace {

constexpr std::string_view kCampaignListKey = "Coll_Man_Campaign_List";

std::string CampaignKeyPrefix(const std::string& reference) { return "coll_campaign_" + reference; }

void VisitCampaignKeys(auto& campaign, const auto& visit) {
    visit("_token", campaign.TokenReference);
    // The fallback of -1 stands for a missing number, which Load can tell from a real 0.
    visit("_total", campaign.TotalCollectables, {.fallback = -1});
    visit("_current", campaign.CurrentCollected, {.fallback = -1});
    visit("_reward", campaign.Rewarded);
    visit("_introd", campaign.Introduced);
}

}  // namespace

void ZRCollectablesManager::Load(const ZRKeyValueStore& store) {
    m_listOfKnownCampaigns.clear();
    std::vector<std::string> references;
    SavedKeyReader{store}(kCampaignListKey, references);
    for (const std::string& reference : references) {
        ZRCollectableCampaign campaign{reference};
        VisitCampaignKeys(campaign, SavedKeyReader{store, CampaignKeyPrefix(reference)});
        // Drops a campaign that is listed but whose numbers are missing.
        if (campaign.TotalCollectables >= 0 && campaign.CurrentCollected >= 0)
            m_listOfKnownCampaigns.push_back(campaign);
    }
}

void ZRCollectablesManager::Save(ZRKeyValueStore& store) {
    std::vector<std::string> references;
    for (const ZRCollectableCampaign& campaign : m_listOfKnownCampaigns) {
        VisitCampaignKeys(campaign, SavedKeyWriter{store, CampaignKeyPrefix(campaign.Reference)});
        references.push_back(campaign.Reference);
    }
    // Load goes by this list alone, so a deleted campaign does not come back even if its values
    // are still stored.
    store.SetStringList(kCampaignListKey, references);
}
