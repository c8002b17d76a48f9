/*
 * Counts the tokens found for each standing collection and leads a finished one to its reward
 * dialog. A token signal raises the collection's own count, which is what gets saved; a refresh
 * then copies it into the matching campaign of ZRCollectablesManager, creating that campaign if
 * needed. Awarding refreshes first and then asks the campaign whether it is complete. The list of
 * collections is built on first use, so loading or a query may come before Init.
 */
#include "game/gamedata/records/GameDataSimpleCollectionsManager.h"

#include "game/foundation/data/SaturatingAdd.h"
#include "game/foundation/save/SavedKeys.h"
#include "game/gamedata/hub/GameData.h"
#include "game/liveops/guidance/ZRCollectablesManager.h"
#include "game/screens/mission/rewards/UIDialog_CollectionCampaign.h"

namespace {

// No separator precedes the suffix: "OstrevanKnight_S" gives
// "SimpleCollection.OstrevanKnight_STokensCollected". Token names must be unique, or two
// collections would share a saved count.
std::string TokensCollectedKey(const std::string& tokenName) {
    return "SimpleCollection." + tokenName + "TokensCollected";
}

}  // namespace

using SimpleCollectionCampaign = GameDataSimpleCollectionsManager::SimpleCollectionCampaign;

SimpleCollectionCampaign::SimpleCollectionCampaign(int tokensNeeded, std::string tokenName,
                                                   std::string unlockedLiveryName, std::string collectionDialogName)
    : m_tokenName(std::move(tokenName)),
      m_unlockedLiveryName(std::move(unlockedLiveryName)),
      m_collectionCampaignDialogName(std::move(collectionDialogName)),
      m_totalCollectablesNeeded(tokensNeeded) {
    // The listener captures this, so the object must stay at one address; that is why it cannot be
    // copied and the manager holds it by unique_ptr.
    m_tokenCollected = ZRCollectablesManager::Instance().AddTokenCollectListener(
        [this](std::string_view tokenReference, int count) { OnCollectableTokenCollected(tokenReference, count); });
}

// The count may pass the target, so 14 held of 12 gives 0 and not -2.
int SimpleCollectionCampaign::TokensStillToCollect() const {
    return std::max(0, m_totalCollectablesNeeded - m_collectablesCollected);
}

// False before the first refresh as well as after the reward, because no campaign is looked up
// until then.
bool SimpleCollectionCampaign::HasActiveCollectableCampaign() const {
    const ZRCollectableCampaign* campaign = GetCollectableCampaign();
    return campaign && !campaign->Rewarded;
}

ZRCollectableCampaign* SimpleCollectionCampaign::GetCollectableCampaign() const {
    return m_holdsCampaign ? ZRCollectablesManager::Instance().GetCollectionCampaign(CollectionCampaignRef()) : nullptr;
}

void SimpleCollectionCampaign::RefreshCollectableTokens() {
    ZRCollectablesManager& manager = ZRCollectablesManager::Instance();
    if (!manager.CampaignExists(CollectionCampaignRef()))
        manager.CreateCampaign(CollectionCampaignRef(), m_tokenName, m_totalCollectablesNeeded);
    m_holdsCampaign = true;
    // Overwrites the campaign's count with this one, so progress written only to the campaign is
    // lost here.
    if (ZRCollectableCampaign* campaign = GetCollectableCampaign())
        campaign->CurrentCollected = m_collectablesCollected;
}

void SimpleCollectionCampaign::ShowCollectionCampaignDialog() const {
    if (auto* dialog = UIDialog_CollectionCampaign::FindListed(m_collectionCampaignDialogName))
        dialog->SetupAndQueueDialog(CollectionCampaignRef(), m_unlockedLiveryName);
}

// The target is checked before adding, not after: 11 of 12 plus 3 becomes 14, and later tokens are
// ignored. The campaign sees the new count at the next refresh.
void SimpleCollectionCampaign::OnCollectableTokenCollected(std::string_view tokenReference, int count) {
    if (tokenReference == m_tokenName && TokensStillToCollect() > 0)
        m_collectablesCollected = SaturatingAdd(m_collectablesCollected, count);
}

void SimpleCollectionCampaign::DEV_ResetEntireCollectionEvent() {
    ZRCollectablesManager::Instance().DeleteCampaign(CollectionCampaignRef());
    // Must be zeroed before the refresh, which would otherwise copy the old count into the new
    // campaign.
    m_collectablesCollected = 0;
    RefreshCollectableTokens();
}

void GameDataSimpleCollectionsManager::Init() {
    GenerateCampaignCollList();
    GameData::GetInstance().RegisterSaveGameHandlers(*this);
    m_initialised = true;
}

void GameDataSimpleCollectionsManager::GenerateCampaignCollList() {
    // Keeps repeated calls from adding second copies, each with its own listener. Counts therefore
    // survive another Init.
    if (!m_collectionCampaigns.empty()) return;
    // One for each SimpleCampaignType, in its order.
    m_collectionCampaigns.push_back(std::make_unique<SimpleCollectionCampaign>(
        12, "OstrevanKnight_S", "premiumlivery_47", "UIDialog_CollectionEvent_Thessyn"));
}

// The enum value is the list position, so a new type needs its entry at the same place. Passing
// Count throws out_of_range.
SimpleCollectionCampaign& GameDataSimpleCollectionsManager::Campaign(SimpleCampaignType type) {
    GenerateCampaignCollList();
    return *m_collectionCampaigns.at(static_cast<size_t>(type));
}

// Fills only the collections' own counts; the campaigns follow at the next refresh.
void GameDataSimpleCollectionsManager::Load(const ZRKeyValueStore& store) {
    GenerateCampaignCollList();
    for (const auto& campaign : m_collectionCampaigns)
        SavedKeyReader{store}(TokensCollectedKey(campaign->m_tokenName), campaign->m_collectablesCollected,
                              kSavedCount);
}

void GameDataSimpleCollectionsManager::Save(ZRKeyValueStore& store) {
    GenerateCampaignCollList();
    for (const auto& campaign : m_collectionCampaigns)
        store.SetInt(TokensCollectedKey(campaign->m_tokenName), campaign->m_collectablesCollected);
}

void GameDataSimpleCollectionsManager::RefreshCollectableTokens() {
    Campaign(SimpleCampaignType::OstrevanKnight_S).RefreshCollectableTokens();
}

void GameDataSimpleCollectionsManager::ShowCollectionCampaignDialog(int tokenType) {
    // The number comes in as a plain int, and one out of range would make the lookup throw.
    if (tokenType < 0 || tokenType >= static_cast<int>(SimpleCampaignType::Count)) return;
    GameData::GetInstance()
        .GetSimpleCollectionsData()
        .Campaign(static_cast<SimpleCampaignType>(tokenType))
        .ShowCollectionCampaignDialog();
}

void GameDataSimpleCollectionsManager::AwardItemsForCompleteCollections() {
    SimpleCollectionCampaign& collection =
        GameData::GetInstance().GetSimpleCollectionsData().Campaign(SimpleCampaignType::OstrevanKnight_S);
    // Needed before the check below: it makes the campaign available and brings its count up to
    // date. Without it, a collection not yet refreshed would look inactive and its dialog would
    // not appear.
    collection.RefreshCollectableTokens();
    // The dialog grants the livery and marks the campaign rewarded.
    if (collection.HasActiveCollectableCampaign() && collection.GetCollectableCampaign()->IsComplete())
        collection.ShowCollectionCampaignDialog();
}
