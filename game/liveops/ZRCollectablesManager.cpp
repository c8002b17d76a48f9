#include "game/liveops/ZRCollectablesManager.h"

#include "game/gamedata/records/SavedValues.h"

namespace {

constexpr std::string_view kCampaignListKey = "Coll_Man_Campaign_List";

std::string CampaignKeyPrefix(const std::string& reference) { return "coll_campaign_" + reference; }

}  // namespace

void ZRCollectablesManager::Load(const ZRKeyValueStore& store) {
    m_listOfKnownCampaigns.clear();
    for (const std::string& reference : LoadNames(store, kCampaignListKey)) {
        const std::string prefix = CampaignKeyPrefix(reference);
        const int total = store.GetInt(prefix + "_total", -1);
        const int current = store.GetInt(prefix + "_current", -1);
        if (total < 0 || current < 0) continue;
        m_listOfKnownCampaigns.push_back({reference, store.GetString(prefix + "_token"), total, current,
                                          store.GetBool(prefix + "_reward"), store.GetBool(prefix + "_introd")});
    }
}

void ZRCollectablesManager::Save(ZRKeyValueStore& store) {
    std::vector<std::string> references;
    for (const ZRCollectableCampaign& campaign : m_listOfKnownCampaigns) {
        const std::string prefix = CampaignKeyPrefix(campaign.Reference);
        store.SetInt(prefix + "_total", campaign.TotalCollectables);
        store.SetInt(prefix + "_current", campaign.CurrentCollected);
        store.SetBool(prefix + "_reward", campaign.Rewarded);
        store.SetBool(prefix + "_introd", campaign.Introduced);
        store.SetString(prefix + "_token", campaign.TokenReference);
        references.push_back(campaign.Reference);
    }
    store.SetStringList(kCampaignListKey, references);
}
