/*
 * Keeps the collection campaigns, adds won tokens to them and stores them with the saved game.
 * Saving writes each campaign's values under keys built from its reference, plus a list of the
 * references, and loading starts from that list. Pointers handed out stay good while campaigns are
 * added, since a std::list does not move its elements, but not past a Load or the deletion of that
 * campaign.
 */
#include "game/liveops/guidance/ZRCollectablesManager.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "game/foundation/data/SaturatingAdd.h"
#include "game/foundation/save/SavedKeys.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"

namespace {

constexpr std::string_view kCampaignListKey = "Coll_Man_Campaign_List";

}  // namespace

ZRCollectableCampaign::ZRCollectableCampaign(std::string reference, std::string tokenReference, int total,
                                             int collected, bool introduced, bool rewarded)
    : Reference(std::move(reference)),
      TokenReference(std::move(tokenReference)),
      TotalCollectables(total),
      CurrentCollected(collected),
      Introduced(introduced),
      Rewarded(rewarded) {}

float ZRCollectableCampaign::Progress() const {
    // A total of 0 with nothing collected counts as complete, which keeps it out of the division;
    // 3 of 10 gives 0.3.
    return IsComplete() ? 1 : static_cast<float>(CurrentCollected) / static_cast<float>(TotalCollectables);
}

void ZRCollectableCampaign::Increment(int amount) {
    if (IsComplete())
        return Log::Warning(fmt::format("Campaign '{}' is already complete and so cannot be incremented.", Reference));
    // With 8 of 10 collected, 5 more gives 10 and not 13. The saturating sum keeps a huge amount
    // from overflowing before it is cut to the total.
    CurrentCollected = std::min(SaturatingAdd(CurrentCollected, amount), TotalCollectables);
    GameData::GetInstance().RequestSaveGame();
}

std::string ZRCollectableCampaign::GetString_CampaignName() const {
    return GameText::Get("STR_COLLECTION_CAMPAIGN_TITLE_" + Reference);
}

std::string ZRCollectableCampaign::GetString_CampaignDesc() const {
    return GameText::Get("STR_COLLECTION_CAMPAIGN_DESC_" + Reference);
}

std::string ZRCollectableCampaign::SavedKey(std::string_view reference, std::string_view value) {
    // Reference "spring" and value "total" give coll_campaign_spring_total. Existing saves depend
    // on this form.
    return fmt::format("coll_campaign_{}_{}", reference, value);
}

// Load and Save share this one list of keys, so a value added here is both read and written. The
// campaign's type is left open because Save passes a const one.
void ZRCollectableCampaign::VisitKeys(auto& campaign, const auto& visit) {
    visit(campaign.KVS_total(), campaign.TotalCollectables, {.fallback = -1});
    visit(campaign.KVS_current(), campaign.CurrentCollected, {.fallback = -1});
    visit(campaign.KVS_introd(), campaign.Introduced);
    visit(campaign.KVS_rewarded(), campaign.Rewarded);
    visit(campaign.KVS_token(), campaign.TokenReference);
}

std::optional<ZRCollectableCampaign> ZRCollectableCampaign::Load(const ZRKeyValueStore& store,
                                                                 std::string_view reference) {
    ZRCollectableCampaign campaign;
    // Set before VisitKeys, because the keys are built from it.
    campaign.Reference = reference;
    VisitKeys(campaign, SavedKeyReader{store});
    // A missing count reads as -1, which tells it apart from a real 0.
    if (campaign.TotalCollectables < 0 || campaign.CurrentCollected < 0) return std::nullopt;
    return campaign;
}

void ZRCollectableCampaign::Save(ZRKeyValueStore& store) const { VisitKeys(*this, SavedKeyWriter{store}); }

void ZRCollectablesManager::Init() { GameData::GetInstance().RegisterSaveGameHandlers(Instance()); }

ZRCollectablesManager& ZRCollectablesManager::Instance() { return PerRun<ZRCollectablesManager>(); }

void ZRCollectablesManager::Load(const ZRKeyValueStore& store) {
    m_listOfKnownCampaigns.clear();
    std::vector<std::string> references;
    SavedKeyReader{store}(kCampaignListKey, references);
    for (const std::string& reference : references)
        if (auto campaign = ZRCollectableCampaign::Load(store, reference))
            m_listOfKnownCampaigns.push_back(*std::move(campaign));
}

void ZRCollectablesManager::Save(ZRKeyValueStore& store) {
    std::vector<std::string> references;
    for (const ZRCollectableCampaign& campaign : m_listOfKnownCampaigns) {
        // Without a reference there is no key of its own to save under. Load goes by the list
        // alone, so a deleted campaign does not come back even if its old values are still stored.
        if (campaign.Reference.empty()) continue;
        campaign.Save(store);
        references.push_back(campaign.Reference);
    }
    store.SetStringList(kCampaignListKey, references);
}

ZRCollectableCampaign* ZRCollectablesManager::GetCampaignByRef(std::string_view reference) {
    const auto found = std::ranges::find(m_listOfKnownCampaigns, reference, &ZRCollectableCampaign::Reference);
    return found == m_listOfKnownCampaigns.end() ? nullptr : &*found;
}

std::vector<ZRCollectableCampaign*> ZRCollectablesManager::GetCampaignsByToken(std::string_view tokenReference) {
    std::vector<ZRCollectableCampaign*> campaigns;
    for (ZRCollectableCampaign& campaign : m_listOfKnownCampaigns)
        if (campaign.TokenReference == tokenReference) campaigns.push_back(&campaign);
    return campaigns;
}

ZRCollectableCampaign* ZRCollectablesManager::CreateCampaign(std::string reference, std::string tokenReference,
                                                             int total) {
    // With a total of 0 or less a new campaign would be complete from the start. The search for an
    // existing one has to come before the reference is moved away.
    if (total <= 0 || CampaignExists(reference)) return nullptr;
    GameData::GetInstance().RequestSaveGame();
    return &m_listOfKnownCampaigns.emplace_back(std::move(reference), std::move(tokenReference), total);
}

void ZRCollectablesManager::DeleteCampaign(std::string_view reference) {
    const auto isIt = [&](const ZRCollectableCampaign& campaign) { return campaign.Reference == reference; };
    if (m_listOfKnownCampaigns.remove_if(isIt) > 0) GameData::GetInstance().RequestSaveGame();
}

void ZRCollectablesManager::OnCollectTokens(std::string_view tokenReference, int amount) {
    // The counts are raised before the listeners are told, so a listener sees the new ones. A
    // completed campaign only logs a warning, and listeners hear of the token even when no
    // campaign collects it.
    for (ZRCollectableCampaign* campaign : GetCampaignsByToken(tokenReference)) campaign->Increment(amount);
    m_tokenCollectListeners.Emit(tokenReference, amount);
}
