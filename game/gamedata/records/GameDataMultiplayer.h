#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Ref.h"
#include "engine/core/Signal.h"
#include "game/foundation/data/DateTime.h"
#include "game/gamedata/hub/ISaveGameHandler.h"
#include "game/liveops/multiplayer/ValourCrateData.h"
#include "game/online/calls/MultiplayerReplies.h"

class GameDataPeriodicChallengeBase;
class ZRCollectableCampaign;

// The player's side of the multiplayer season: the three opponents on offer, the result of the last match, the valour
// crates, the battle log and the season's tokens. It does nothing until the hub hands it the season.
class GameDataMultiplayer final : public ISaveGameHandler, public Referable {
public:
    using OpponentListCallback = std::function<void(const MultiplayerOpponentList* opponents)>;  // none: no list

    static constexpr std::string_view k_beatenPlayerID = "NeedNewOpponent";
    static constexpr size_t k_amountOfOpponentsNeeded = 3;
    static constexpr float k_maxDelayToRetryRefreshValourChest = 20;  // seconds
    static constexpr std::string_view k_collectionCampaignDialogName = "UIDialog_CollectionEvent_VezidIverod";
    static constexpr std::string_view k_unlockedLiveryName = "premiumlivery_44";
    static constexpr int k_totalAmountOfMPZovovTokensPlayerMustCollect = 15;
    static constexpr std::string_view k_collectabletokenName = "VezidIverod";

    GameDataMultiplayer();
    void Load(const ZRKeyValueStore& store) override;
    void Save(ZRKeyValueStore& store) override;

    // The season.
    void SetMultiplayerPeriodicChallenge(std::shared_ptr<GameDataPeriodicChallengeBase> pc);
    const std::shared_ptr<GameDataPeriodicChallengeBase>& GetMultiplayerPeriodicChallenge() const {
        return m_MPperiodicChallenge;
    }
    bool HasPeriodicChallengeData() const { return m_MPperiodicChallenge != nullptr; }
    bool IsEventActive();

    // Opponents. A list that is held is given at once; any other answer comes in a later frame. An empty callback
    // leaves the one that is waiting in place.
    void FetchOpponentList(OpponentListCallback callback, bool clearExistingList, bool partialListRefresh);
    const MultiplayerOpponentList* GetOpponents() const {
        return m_currentOpponentList ? &*m_currentOpponentList : nullptr;
    }
    void RegenOpponentListIfLevelTooDifferent();  // from that of the last full rescan
    bool HasValidOpponentList() const { return m_opponentListIsValid; }
    void SetCurrentOpponent(std::shared_ptr<MultiplayerOpponentData> opponent);  // reports the start of the match
    const std::shared_ptr<MultiplayerOpponentData>& GetCurrentOpponent() const { return m_selectedOpponent; }
    int GetRescanOpponentsCost() const;
    bool IsVideoAdRescanAllowed() const {
        return m_amountOfVideoAdRescansDoneInCurrentDay < m_maxAmountOfVideoAdRescansPerDay;
    }
    void IncreaseAmountOfVideoAdRescansDone();

    // Results.
    void ReportMatchWin();
    void ReportMatchLoss();
    void SetLastMatchResult(bool won) { m_lastMatchResultWin = won; }
    bool GetLastMatchResult() const { return m_lastMatchResultWin; }
    bool GetIsRankPointChangeAvailable() const { return !m_waitingForRankPointChange; }
    const std::optional<MultiplayerRankPointsChangeData>& GetRankPointChange() const {
        return m_latestRankPointChanges;
    }
    const std::string& GetRankPointCustomError() const { return m_lastRankPointCustomError; }
    const std::vector<MultiplayerMatchLog>& GetMatchHistory() const { return m_matchHistory; }

    // Valour crates.
    void RefreshValourCrateData();
    bool IsValourCrateDataAvailable() const { return m_ValourCrates.has_value(); }
    std::string GetValourCrateRewardID() const { return m_ValourCrates ? m_ValourCrates->GetRewardID() : ""; }
    int GetValourMedalSeed() const { return m_ValourCrates ? m_ValourCrates->GetRewardSeed() : 0; }
    const std::vector<int>* GetValourMedalCosts() const {
        return m_ValourCrates ? &m_ValourCrates->GetCosts() : nullptr;
    }
    void SetFlagNeedToResetValourCrate(bool need) { m_needToResetValourCrate = need; }
    bool GetFlagNeedToResetValourCrate() const { return m_needToResetValourCrate; }
    bool ValorIAPSaleWasPreviouslyGenerated = false;

    // The season's tokens.
    const std::string& TokenReference() const { return m_collectablesType; }
    std::string CollectionCampaignRef() const { return "MP_" + m_collectablesType; }
    std::string CollectionEventName() const;
    int TokensCollectedThisSeason() const { return m_collectablesCollectedThisSeason; }  // may pass the total
    int TokensTotalThisSeason() const { return m_collectablesTotalThisSeason; }
    int TokensRemainingThisSeason() const;
    bool HasCollectables() const { return !m_collectablesType.empty() && m_collectablesTotalThisSeason > 0; }
    bool HasActiveCollectableCampaign() const;
    ZRCollectableCampaign* CurrentCollectableCampaign() const;
    void RefreshCollectableTokens();
    void OnStartNewMultiplayerEvent() { m_collectablesCollectedThisSeason = 0; }
    static void ShowMultiplayerCollectionCampaignDialog(std::string_view campaignReference);
    void DEV_ResetPerSeasonCollection();
    void DEV_ResetEntireCollectionEvent();

private:
    void VisitKeys(const auto& visit);
    void VisitOpponentKeys(const auto& visit);

    template <class... Args>
    auto Reply(void (GameDataMultiplayer::*handler)(Args...));
    void RescanIfSeasonChanged();
    void RebuildOpponentIDList();
    bool HoldsAllOpponents() const;
    bool HoldsBeatenOpponent() const;
    MultiplayerOpponentQuery PrepareOpponentQuery(bool clearExistingList, bool partialListRefresh);
    void RequestOpponents(MultiplayerOpponentQuery query);
    void SendOpponentQuery();
    void OnOpponentListReceived(std::optional<MultiplayerOpponentList> opponents);
    void AnswerNoList();
    void ReportMatchEnd(bool won);
    void OnRankPointChangeReceived(std::optional<MultiplayerRankPointsChangeData> change, std::string customError);
    void OnMatchHistoryReceived(std::vector<MultiplayerMatchLog> history) { m_matchHistory = std::move(history); }
    void SetUpValourCrates(std::optional<ValourCrateData> data);
    void OnTokenCollected(std::string_view tokenReference, int count);

    std::shared_ptr<GameDataPeriodicChallengeBase> m_MPperiodicChallenge;

    std::optional<MultiplayerOpponentList> m_currentOpponentList;
    bool m_opponentListIsValid = false;
    std::vector<std::string> m_currentOpponentIDList;  // all that a save keeps of the list, with the next two
    std::vector<std::string> m_savedDifficultyList;
    int m_savedChallengeIndexForOpponentList = -1;
    int m_levelLastFullRescan = 1;
    OpponentListCallback m_onOpponentListReceivedCallback;
    std::optional<MultiplayerOpponentQuery> m_unsentQuery;
    int m_newestQuery = 0;         // counts those that were sent
    float m_retryWait = 0;         // seconds; it grows until a valid list comes
    int m_triesLeft = 0;           // of the fetch under way
    double m_noRequestBefore = 0;  // unscaled seconds
    int m_maxAmountOfVideoAdRescansPerDay = 0;
    int m_amountOfVideoAdRescansDoneInCurrentDay = 0;
    DateTime m_EndOfDayForCurrentVideoAdRescans;

    std::shared_ptr<MultiplayerOpponentData> m_selectedOpponent;
    std::string m_lastBeatenPlayerID;
    bool m_lastMatchResultWin = false;
    bool m_waitingForRankPointChange = false;
    std::optional<MultiplayerRankPointsChangeData> m_latestRankPointChanges;
    std::string m_lastRankPointCustomError;
    std::vector<MultiplayerMatchLog> m_matchHistory;

    std::optional<ValourCrateData> m_ValourCrates;
    bool m_needToResetValourCrate = false;
    float m_delayValourChestFetching = 1;  // seconds

    std::string m_collectablesType;
    int m_collectablesTotalThisSeason = 0;
    int m_collectablesCollectedThisSeason = 0;
    bool m_holdsCampaign = false;  // it is looked up each time, since a load replaces the campaigns
    Subscription m_tokenCollected;
};
