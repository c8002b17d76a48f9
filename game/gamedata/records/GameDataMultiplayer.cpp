/*
 * Runs the multiplayer season on the player's side: the list of opponents, the match reports, the
 * valour crates and the season's collectable tokens. Setting the periodic challenge starts the
 * work, since it checks the season, the daily rescans and the player's level and sends the first
 * requests. Answers come back later through handlers that store them here. A fetch passes through
 * a query, a possible wait and a check of the answer before its callback gets the list. A win
 * marks the beaten opponent and fetches a successor.
 */
#include "game/gamedata/records/GameDataMultiplayer.h"

#include "engine/core/LetterCase.h"
#include "engine/core/MainThread.h"
#include "engine/core/Time.h"
#include "game/foundation/data/SaturatingAdd.h"
#include "game/foundation/data/ZRVersionNumber.h"
#include "game/foundation/save/SavedKeys.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/gamedata/records/UnlockDefs.h"
#include "game/items/knight/KnightState.h"
#include "game/liveops/events/PeriodicChallengeCollection.h"
#include "game/liveops/guidance/ZRCollectablesManager.h"
#include "game/online/facade/BackEnd.h"
#include "game/online/facade/BackEndTime.h"
#include "game/screens/mission/rewards/UIDialog_CollectionCampaign.h"
#include "game/ui/actions/UIActions.h"

namespace {

constexpr int kOpponentTriesPerFetch = 3;
constexpr float kFirstOpponentRetryWait = 1;     // seconds; it doubles with each invalid list
constexpr float kLongestOpponentRetryWait = 30;  // seconds
constexpr float kValourRetryGrowth = 1.5f;

// The names stand in the order of the list, as the ids from RebuildOpponentIDList do, so that both
// can be sent and saved as matching rows.
std::vector<std::string> DifficultyNames(const MultiplayerOpponentList& opponents) {
    std::vector<std::string> names;
    for (const auto& opponent : opponents) names.push_back(LowerCase(EnumName(opponent->Difficulty)));
    return names;
}

}  // namespace

// A reply may come after a reset has replaced this record.
template <class... Args>
auto GameDataMultiplayer::Reply(void (GameDataMultiplayer::*handler)(Args...)) {
    // The handle is tested when the answer arrives, not when the request is made.
    return [self = Ref(this), handler](Args... args) {
        if (self) (self.Get()->*handler)(std::move(args)...);
    };
}

GameDataMultiplayer::GameDataMultiplayer() { GameData::GetInstance().RegisterSaveGameHandlers(*this); }

void GameDataMultiplayer::VisitKeys(const auto& visit) {
    visit("Multiplayer.FlagNeedToResetValourCrate", m_needToResetValourCrate);
    visit("Multiplayer.LevelLastRescan", m_levelLastFullRescan, {.fallback = 1, .least = 0});
    visit("Multiplayer.AmountOfVideoAdRescansDoneInCurrentDay", m_amountOfVideoAdRescansDoneInCurrentDay, kSavedCount);
    visit("Multiplayer.EndOfDayForCurrentVideoAdRescans", m_EndOfDayForCurrentVideoAdRescans);
    visit("Multiplayer.ValorIAPSaleGenerated", ValorIAPSaleWasPreviouslyGenerated);
    visit("Multiplayer.TokensCollected", m_collectablesCollectedThisSeason, kSavedCount);
    visit("Multiplayer.TokensTotal", m_collectablesTotalThisSeason, kSavedCount);
}

// Kept apart from the other keys because Save writes these only with a list in hand. Without a
// saved index the value is -1, which differs from any season numbered from 0 and so leads to a
// full scan.
void GameDataMultiplayer::VisitOpponentKeys(const auto& visit) {
    visit("Multiplayer.OpponentListIDs", m_currentOpponentIDList);
    visit("Multiplayer.OpponentDifficultyList", m_savedDifficultyList);
    visit("Multiplayer.ChallengeIndexForOpponentList", m_savedChallengeIndexForOpponentList, {.fallback = -1});
}

void GameDataMultiplayer::Load(const ZRKeyValueStore& store) {
    m_currentOpponentList.reset();  // it would be saved over this game's ids
    m_opponentListIsValid = false;
    VisitKeys(SavedKeyReader{store});
    VisitOpponentKeys(SavedKeyReader{store});
    // If the challenge is not known yet, SetMultiplayerPeriodicChallenge makes this check when it
    // arrives.
    if (m_MPperiodicChallenge) RescanIfSeasonChanged();
}

void GameDataMultiplayer::Save(ZRKeyValueStore& store) {
    VisitKeys(SavedKeyWriter{store});
    // Without a list there is nothing to describe, and writing would put stale or empty rows under
    // these keys.
    if (!m_MPperiodicChallenge || !m_currentOpponentList || m_currentOpponentList->empty()) return;
    RebuildOpponentIDList();
    m_savedDifficultyList = DifficultyNames(*m_currentOpponentList);
    // Apart from loading, the remembered season moves on only here. Until a save with a list has
    // been made, RescanIfSeasonChanged still sees the old one.
    m_savedChallengeIndexForOpponentList = m_MPperiodicChallenge->ChallengeIndex();
    VisitOpponentKeys(SavedKeyWriter{store});
}

void GameDataMultiplayer::SetMultiplayerPeriodicChallenge(std::shared_ptr<GameDataPeriodicChallengeBase> pc) {
    assert(pc);
    // This method may run more than once, and a second listener would count each token twice.
    if (!m_tokenCollected.IsListening())
        m_tokenCollected =
            ZRCollectablesManager::Instance().AddTokenCollectListener(Reply(&GameDataMultiplayer::OnTokenCollected));
    m_MPperiodicChallenge = std::move(pc);
    m_maxAmountOfVideoAdRescansPerDay = m_MPperiodicChallenge->MaxVideoAdsRescansPerDay();
    RescanIfSeasonChanged();

    // The count starts anew once its day is over. An end that lies impossibly late is replaced as
    // well, or the used rescans would stay used until then.
    if (m_EndOfDayForCurrentVideoAdRescans < BackEndTime::GetCurrentSyncedUTCTime() ||
        BackEndTime::IsImpossiblyLate(m_EndOfDayForCurrentVideoAdRescans)) {
        m_amountOfVideoAdRescansDoneInCurrentDay = 0;
        m_EndOfDayForCurrentVideoAdRescans = m_MPperiodicChallenge->GetNextEndOfDayOfChallenge();
    }

    // Those of this season stay on offer until the answer, or the page that sells them would close.
    if (m_ValourCrates && m_ValourCrates->GetRewardSeed() != m_MPperiodicChallenge->Seed()) m_ValourCrates.reset();
    RefreshValourCrateData();
    if (BackEnd* backEnd = BackEnd::IfLoggedIn())
        backEnd->RequestMultiplayerMatchHistory(Reply(&GameDataMultiplayer::OnMatchHistoryReceived));
    // If the season check above has begun a full scan, that scan has already noted the present
    // level, so the gain found here is 0.
    RegenOpponentListIfLevelTooDifferent();
    RefreshCollectableTokens();
}

void GameDataMultiplayer::RefreshValourCrateData() {
    // Starts the growing retry delay over, so a refresh gets its full run of retries even after an
    // earlier one gave up.
    m_delayValourChestFetching = 1;
    if (BackEnd* backEnd = BackEnd::IfLoggedIn())
        backEnd->RequestValourCrateData(Reply(&GameDataMultiplayer::SetUpValourCrates));
}

// With a limit of 5 and the last full scan at level 10, level 14 keeps the list and level 15
// replaces it. A level below 10 replaces it too, as the list then belongs to a stronger player.
void GameDataMultiplayer::RegenOpponentListIfLevelTooDifferent() {
    const int levelsGained = GameData::GetInstance().GetPlayerData().GetCurrentLevel() - m_levelLastFullRescan;
    if (levelsGained < 0 || levelsGained >= CoreValues::Get().MultiplayerValues.MaxLevelDiffSinceLastFullRescan)
        FetchOpponentList({}, true, false);
}

// Looks the challenge up on first need and merely stores it. The listener, the daily count and the
// requests are left to SetMultiplayerPeriodicChallenge.
bool GameDataMultiplayer::IsEventActive() {
    if (!m_MPperiodicChallenge)
        m_MPperiodicChallenge =
            GameData::GetInstance().GetPeriodicChallengeCollection().GetChallengeByID("Multiplayer");
    return m_MPperiodicChallenge && m_MPperiodicChallenge->IsChallengeEnterable();
}

// Needs the challenge to be set, which both callers make sure of.
void GameDataMultiplayer::RescanIfSeasonChanged() {
    if (m_savedChallengeIndexForOpponentList != m_MPperiodicChallenge->ChallengeIndex())
        FetchOpponentList({}, true, false);
}

void GameDataMultiplayer::RebuildOpponentIDList() {
    // Keeps the ids that came from the save until a list has arrived, since PrepareOpponentQuery
    // needs them to ask for the same opponents again.
    if (!m_currentOpponentList) return;
    m_currentOpponentIDList.clear();
    for (const auto& opponent : *m_currentOpponentList) m_currentOpponentIDList.push_back(opponent->GSPlayerID);
}

bool GameDataMultiplayer::HoldsAllOpponents() const {
    return m_currentOpponentList && m_currentOpponentList->size() == k_amountOfOpponentsNeeded;
}

// ReportMatchWin puts this marker in place of the beaten opponent's id.
bool GameDataMultiplayer::HoldsBeatenOpponent() const {
    return m_currentOpponentList && std::ranges::any_of(*m_currentOpponentList, [](const auto& opponent) {
               return opponent->GSPlayerID == k_beatenPlayerID;
           });
}

void GameDataMultiplayer::FetchOpponentList(OpponentListCallback callback, bool clearExistingList,
                                            bool partialListRefresh) {
    // A full list with a beaten opponent in it would otherwise be handed out as it stands.
    partialListRefresh |= !clearExistingList && HoldsBeatenOpponent();  // whose successor has not come
    if (HoldsAllOpponents() && !clearExistingList && !partialListRefresh) {
        if (callback) callback(GetOpponents());
        return;
    }
    // One callback is kept. A new one takes the place of one still waiting, while a fetch without
    // a callback leaves that one to get the coming answer.
    if (callback) m_onOpponentListReceivedCallback = std::move(callback);
    m_triesLeft = kOpponentTriesPerFetch;
    RequestOpponents(PrepareOpponentQuery(clearExistingList, partialListRefresh));
}

MultiplayerOpponentQuery GameDataMultiplayer::PrepareOpponentQuery(bool clearExistingList, bool partialListRefresh) {
    const GameData& data = GameData::GetInstance();
    MultiplayerOpponentQuery query;
    query.playerLevel = data.GetPlayerData().GetCurrentLevel();
    query.playerWargearScore = data.GetMainKnightState()->CalcTotalGearScore();
    query.compatibleProfileVersion = ZRVersionNumber::GetCurrentVersionNumber().ToInt();

    // Must come before the list is cleared below, because a full scan then names these ids as the
    // ones not to offer again.
    RebuildOpponentIDList();
    if (clearExistingList || m_currentOpponentIDList.size() != k_amountOfOpponentsNeeded) {
        if (m_currentOpponentList) m_currentOpponentList->clear();
        m_levelLastFullRescan = query.playerLevel;
    } else {
        // If three opponents are needed and B of A, B and C was beaten, this sends A, the marker
        // and C, and the exclusion below names B.
        query.specificIDs = m_currentOpponentIDList;
        // Straight after a load there is no list yet, so the saved names go with the saved ids.
        query.difficulties = m_currentOpponentList ? DifficultyNames(*m_currentOpponentList) : m_savedDifficultyList;
    }

    if (!partialListRefresh) {
        query.idsNotInList = m_currentOpponentIDList;
    } else if (!m_lastBeatenPlayerID.empty()) {
        query.idsNotInList = {m_lastBeatenPlayerID};
    }
    return query;
}

// Of those that come during a wait, the latest is sent.
void GameDataMultiplayer::RequestOpponents(MultiplayerOpponentQuery query) {
    // A query still in the slot means that a send is already posted for a later frame, and that
    // send will pick up the new one. A second send would find the slot empty and read a missing
    // query.
    const bool wasWaiting = m_unsentQuery.has_value();
    m_unsentQuery = std::move(query);
    if (!wasWaiting) SendOpponentQuery();
}

void GameDataMultiplayer::SendOpponentQuery() {
    BackEnd* backEnd = BackEnd::IfLoggedIn();
    // Posts itself again until the wait after an invalid list is over. Without a login there is
    // nothing to wait for, and the caller gets its answer below.
    if (backEnd && Time::UnscaledNow() < m_noRequestBefore)
        return MainThread::Post(Reply(&GameDataMultiplayer::SendOpponentQuery));

    // Emptying the slot ends the wait. If it stayed full, RequestOpponents would take later
    // queries for waiting ones and not send them.
    const MultiplayerOpponentQuery query = *std::exchange(m_unsentQuery, std::nullopt);
    if (!backEnd) return AnswerNoList();
    // The server knows the offers of its last answer alone.
    backEnd->RequestMultiplayerOpponentList(
        [self = Ref(this), number = ++m_newestQuery](std::optional<MultiplayerOpponentList> opponents) {
            // If query 5 goes out before 4 is answered, the answer to 4 is dropped when it comes.
            if (self && number == self->m_newestQuery) self->OnOpponentListReceived(std::move(opponents));
        },
        query);
}

// No answer, an empty list and a list with even one unusable knight are all treated as invalid.
// The ids of the unusable ones are reported to the server first.
void GameDataMultiplayer::OnOpponentListReceived(std::optional<MultiplayerOpponentList> opponents) {
    std::vector<std::string> invalidIDs;
    for (const auto& opponent : opponents.value_or(MultiplayerOpponentList()))
        if (!opponent->HasValidKnightState()) invalidIDs.push_back(opponent->GSPlayerID);
    if (BackEnd* backEnd = BackEnd::GetInstance()) backEnd->ReportInvalidOpponents(invalidIDs);

    m_opponentListIsValid = opponents && !opponents->empty() && invalidIDs.empty();
    if (!m_opponentListIsValid) {
        m_currentOpponentList.reset();
        // After a good list the wait is 0, so repeated failures give 1, 2, 4, 8, 16 and then 30
        // seconds. It is set before the tries are counted, so it also holds back the next fetch
        // when this one gives up.
        m_retryWait = std::clamp(m_retryWait * 2, kFirstOpponentRetryWait, kLongestOpponentRetryWait);
        m_noRequestBefore = Time::UnscaledNow() + m_retryWait;
        if (--m_triesLeft <= 0) return AnswerNoList();
        // The list has just been dropped, so even a fetch that began as a partial one goes on as a
        // full scan.
        return RequestOpponents(PrepareOpponentQuery(true, false));
    }

    m_retryWait = m_noRequestBefore = 0;
    // Stable, so opponents of equal difficulty keep the order in which the server sent them.
    std::ranges::stable_sort(
        *opponents, [](const auto& a, const auto& b) { return MultiplayerOpponentDifficultyComparer()(*a, *b); });
    m_currentOpponentList = std::move(opponents);
    // Taken out before the call, so a callback that fetches again can leave a new one without
    // losing it.
    if (const OpponentListCallback callback = std::exchange(m_onOpponentListReceivedCallback, {}))
        callback(GetOpponents());
    GameData::GetInstance().RequestSaveGame();
}

// In the next frame, since a screen that gets no list may ask again at once.
void GameDataMultiplayer::AnswerNoList() {
    if (!m_onOpponentListReceivedCallback) return;
    // The callback leaves the record now, not in the next frame, so a fetch made in between keeps
    // its own.
    MainThread::Post([self = Ref(this), callback = std::exchange(m_onOpponentListReceivedCallback, {})] {
        if (self) callback(nullptr);
    });
}

// Null just clears the selection. Without a login the opponent is still selected, but no match is
// announced to the server.
void GameDataMultiplayer::SetCurrentOpponent(std::shared_ptr<MultiplayerOpponentData> opponent) {
    m_selectedOpponent = std::move(opponent);
    if (!m_selectedOpponent) return;
    GameDataPlayer& player = GameData::GetInstance().GetPlayerData();
    // Done before the gear score is read for the report below.
    player.RecalcStats();

    BackEnd* backEnd = BackEnd::IfLoggedIn();
    if (!backEnd || !m_MPperiodicChallenge) return;
    backEnd->StartMultiplayerMatch({.opponent = *m_selectedOpponent,
                                    .playerKnightLevel = player.GetCurrentLevel(),
                                    .playerWargearScore = player.GetGearScore(),
                                    .playerProfileVersion = ZRVersionNumber::GetCurrentVersionNumber().ToInt(),
                                    .playerKnightName = player.GetKnightName(),
                                    .seasonIndex = m_MPperiodicChallenge->ChallengeIndex(),
                                    .leaderboardPartitionID = m_MPperiodicChallenge->GetLeaderboardPartitionValue()});
}

int GameDataMultiplayer::GetRescanOpponentsCost() const {
    return m_MPperiodicChallenge ? m_MPperiodicChallenge->RescanOpponentCost() : 0;
}

void GameDataMultiplayer::IncreaseAmountOfVideoAdRescansDone() {
    m_amountOfVideoAdRescansDoneInCurrentDay = SaturatingAdd(m_amountOfVideoAdRescansDoneInCurrentDay, 1);
}

void GameDataMultiplayer::ReportMatchWin() {
    // Comes first because it sends the opponent's id, which the marking below may overwrite.
    ReportMatchEnd(true);
    if (!m_selectedOpponent) return;

    // The server then replaces that one alone.
    m_lastBeatenPlayerID = m_selectedOpponent->GSPlayerID;
    // The selected opponent can be the same object as the one in the list, so the comparison uses
    // the id copied above. The copied list shares its opponents by pointer, so the marks reach the
    // held list.
    for (const auto& opponent : m_currentOpponentList.value_or(MultiplayerOpponentList()))
        if (opponent->GSPlayerID == m_lastBeatenPlayerID) opponent->GSPlayerID = k_beatenPlayerID;
    FetchOpponentList({}, false, true);
}

void GameDataMultiplayer::ReportMatchLoss() { ReportMatchEnd(false); }

void GameDataMultiplayer::ReportMatchEnd(bool won) {
    m_lastMatchResultWin = won;
    if (!m_selectedOpponent) return;
    // Set before the report, because without a login the handler runs at once and clears it again.
    m_waitingForRankPointChange = true;
    BackEnd* backEnd = BackEnd::IfLoggedIn();
    if (!backEnd) return OnRankPointChangeReceived(std::nullopt, "no_connection");
    backEnd->StopMultiplayerMatch(m_selectedOpponent->GSPlayerID, won,
                                  Reply(&GameDataMultiplayer::OnRankPointChangeReceived));
}

void GameDataMultiplayer::OnRankPointChangeReceived(std::optional<MultiplayerRankPointsChangeData> change,
                                                    std::string customError) {
    // Failure ends the wait too, leaving no change and the error text in its place.
    m_waitingForRankPointChange = false;
    m_latestRankPointChanges = change;
    m_lastRankPointCustomError = std::move(customError);
    if (!change || change->ValourMedalsEarnedForMatch <= 0) return;
    GameData::GetInstance().GetPlayerData().AddCurrency(change->ValourMedalsEarnedForMatch, ECurrencyType::ValourMedal);
    GameData::GetInstance().SaveGameNow();  // the server pays only once
}

void GameDataMultiplayer::SetUpValourCrates(std::optional<ValourCrateData> data) {
    if (data) {
        m_ValourCrates = std::move(data);
        // SetMultiplayerPeriodicChallenge compares this seed to tell crates of an earlier season
        // from the present ones.
        if (m_MPperiodicChallenge) m_ValourCrates->SetSeed(m_MPperiodicChallenge->Seed());
        return;
    }
    m_delayValourChestFetching =
        std::min(m_delayValourChestFetching * kValourRetryGrowth, k_maxDelayToRetryRefreshValourChest);
    if (m_delayValourChestFetching >= k_maxDelayToRetryRefreshValourChest) return;
    if (UIActions* actions = UIActions::GetInstance())
        actions->RefreshValourChestDataWithDelay(Reply(&GameDataMultiplayer::SetUpValourCrates),
                                                 m_delayValourChestFetching);
}

std::string GameDataMultiplayer::CollectionEventName() const { return "<" + UpperCase(m_collectablesType) + ">"; }

int GameDataMultiplayer::TokensRemainingThisSeason() const {
    return SaturatingAdd(m_collectablesTotalThisSeason, -m_collectablesCollectedThisSeason);
}

bool GameDataMultiplayer::HasActiveCollectableCampaign() const {
    const ZRCollectableCampaign* campaign = CurrentCollectableCampaign();
    return campaign && !campaign->IsComplete();
}

// The flag keeps the manager from being asked for a campaign that RefreshCollectableTokens has not
// set up.
ZRCollectableCampaign* GameDataMultiplayer::CurrentCollectableCampaign() const {
    return m_holdsCampaign ? ZRCollectablesManager::Instance().GetCollectionCampaign(CollectionCampaignRef()) : nullptr;
}

void GameDataMultiplayer::RefreshCollectableTokens() {
    // Cleared first, so each early return below leaves the record without a campaign.
    m_holdsCampaign = false;
    const PeriodicChallengeData* season = m_MPperiodicChallenge ? m_MPperiodicChallenge->GetChallengeData() : nullptr;
    if (!season) return;
    m_collectablesType = season->m_ChallengeDef.CollectablesType;
    m_collectablesTotalThisSeason = season->m_ChallengeDef.CollectablesTotal;
    if (!HasCollectables()) return;

    ZRCollectablesManager& manager = ZRCollectablesManager::Instance();
    // An existing campaign is kept with its progress, since this runs each time the challenge is
    // set.
    if (!manager.CampaignExists(CollectionCampaignRef()))
        manager.CreateCampaign(CollectionCampaignRef(), std::string(k_collectabletokenName),
                               k_totalAmountOfMPZovovTokensPlayerMustCollect);
    // Must precede the next line, which uses the campaign without a null test and would get null
    // while the flag is off.
    m_holdsCampaign = true;
    if (CurrentCollectableCampaign()->IsComplete())
        GameData::GetInstance().GetUnlockDefs().GetUnlockDef(k_unlockedLiveryName).MarkAsUnlocked();
}

void GameDataMultiplayer::OnTokenCollected(std::string_view tokenReference, int count) {
    // Tokens of other types are ignored, and so are those that come once the season's total has
    // been reached.
    if (tokenReference == m_collectablesType && TokensRemainingThisSeason() > 0)
        m_collectablesCollectedThisSeason = SaturatingAdd(m_collectablesCollectedThisSeason, count);
}

void GameDataMultiplayer::ShowMultiplayerCollectionCampaignDialog(std::string_view campaignReference) {
    // Does nothing if no dialog is listed under that name.
    if (auto* dialog = UIDialog_CollectionCampaign::FindListed(k_collectionCampaignDialogName))
        dialog->SetupAndQueueDialog(campaignReference, k_unlockedLiveryName);
}

// Sets back this season's count alone. The campaign keeps its progress, and a complete one unlocks
// the livery again in the refresh.
void GameDataMultiplayer::DEV_ResetPerSeasonCollection() {
    m_collectablesCollectedThisSeason = 0;
    RefreshCollectableTokens();
}

void GameDataMultiplayer::DEV_ResetEntireCollectionEvent() {
    ZRCollectablesManager::Instance().DeleteCampaign(CollectionCampaignRef());  // the refresh makes it anew
    DEV_ResetPerSeasonCollection();
}
