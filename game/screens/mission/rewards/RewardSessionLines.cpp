// What the server would send: there are none in a session but these lines.

#include "engine/scene/SceneObject.h"
#include "engine/session/Session.h"
#include "engine/session/SessionTable.h"
#include "game/foundation/data/DateTime.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/GameDataMultiplayer.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/gamedata/rewards/RewardSystem.h"
#include "game/liveops/events/PeriodicChallengeData.h"
#include "game/liveops/guidance/ZRCollectablesManager.h"
#include "game/online/facade/BackEnd.h"
#include "game/online/facade/ServerRewardManager.h"
#include "game/screens/mission/rewards/UIDialog_CollectionCampaign.h"
#include "game/screens/mission/rewards/UIDialog_DailyRewards.h"
#include "game/screens/mission/rewards/UIDialog_ServerRewardsPending.h"
#include "game/services/purchases/ZRStoreManager.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"

namespace reward_session_lines {

void SendReward(Session&, const SessionArguments& line) {
    const NRewardsData reward{.ServerRewardUID = line.Text(1),
                              .RewardTimeStampRef = "20260314_7",
                              .RewardSource = line.Text(0),
                              .MessageString = line.Has(2) ? line.Text(2) : "",
                              .ChallengeName = "STR_MULTIPLAYER",
                              .RewardIDs = {line.Text(1)},
                              .PlayerRankTierAchieved = 3,
                              .PlayerLBRank = 1204,
                              .NumParticipants = 34071,
                              .PlayerScore = 56780,
                              .BestPlayerName = "Wilhelmina of Ash",
                              .BestPlayerScore = 1204350};
    ServerRewardManager::GetInstance().OnNRewardsPendingAvailable({reward});
}

void SendCalendar(Session& session, const SessionArguments& line, bool claimed) {
    auto* dialog = ZRUIDialogManager::GetListedDialog<UIDialog_DailyRewards>("UIDialog_DailyRewards");
    if (!dialog) return session.Fail("the calendar is shown in the front end only");
    constexpr const char* kWeek[] = {"Quest_Progress", "BlueCrateRandomItems", "Quest_VIP", "LevelUpGold",
                                     "Quest_Daily",    "Free_Valor_Medals",    "N_Emblem58"};
    DailyRewardResponse reply{.IndexOfCurrentReward = line.Int(0)};
    for (const char* set : kWeek)
        reply.RewardsList.RewardsList.push_back(
            {.RewardID = set, .VIPRewardID = "Quest_VIP", .IsSpecial = set == kWeek[std::size(kWeek) - 1]});
    GameData::GetInstance().GetPlayerData().DR_SetLastRewardIndex_Reg(line.Int(0) - (claimed ? 0 : 1));
    dialog->SetupAndQueueDialog(UIDialog_DailyRewards::DisplayModes::Normal, reply,
                                {.regularRewardAvailable = !claimed, .vipRewardAvailable = !claimed}, true);
}

void OpenCollection(Session& session, const SessionArguments& line) {
    auto* dialog = UIDialog_CollectionCampaign::FindListed("UIDialog_CollectionEvent_" + line.Text(0));
    if (!dialog) return session.Fail("there is no such collection");
    const bool isThessyn = line.Text(0) == "Thessyn";
    auto& collections = ZRCollectablesManager::Instance();
    collections.DeleteCampaign(line.Text(0));
    ZRCollectableCampaign* campaign =
        collections.CreateCampaign(line.Text(0), isThessyn ? "OstrevanKnight_S" : "VezidIverod", line.Int(2));
    if (!campaign) return session.Fail("a collection needs a token at least");
    campaign->CurrentCollected = line.Int(1);
    dialog->SetupAndQueueDialog(line.Text(0), isThessyn ? "premiumlivery_47" : "premiumlivery_44");
}

// Signed in for as long as it takes to ask for a season's chests.
struct ChestMerchant final : BackEnd {
    bool IsNakamaLoggedIn() const override { return true; }
    bool IsSyncedTimeValid() const override { return true; }
    void RequestValourCrateData(ValourCrateCallback reply) override { reply(stock); }

    ValourCrateData stock;
};

void SellValourChests(Session& session, const SessionArguments& line) {
    const GameData& data = GameData::GetInstance();
    if (!data.GetRewardSystem().GetRewardSet(line.Text(0))) return session.Fail("there is no such reward set");
    const auto season = std::make_shared<PeriodicChallengeData>();
    season->m_challengeID = season->m_ChallengeDef.SpecialType = "Multiplayer";
    season->m_ChallengeState = {
        .Active = true, .StartDate = DateTime::UtcNow().AddHours(-1), .EndDate = DateTime::UtcNow().AddDays(7)};
    const auto event = std::make_shared<GameDataPeriodicChallengeBase>();
    event->Init(season);
    event->RefreshPeriodicChallengeData(season);

    ChestMerchant merchant;
    BackEnd::UseInstead(merchant);
    merchant.stock = ValourCrateData(line.Text(0), {90, 12, 60});
    data.GetMultiplayerData().SetMultiplayerPeriodicChallenge(event);
    UIActions::GetInstance()->GoToSingleCrateRewardScreen("ValourCrates");
}

}  // namespace reward_session_lines

void RegisterRewardSessionLines() {
    using namespace reward_session_lines;
    SessionTable::AddAction("send reward SOURCE SET [MESSAGE]", SendReward);
    SessionTable::AddAction("send calendar of day #DAY",
                            [](Session& session, const SessionArguments& line) { SendCalendar(session, line, false); });
    SessionTable::AddAction("send calendar of day #DAY claimed",
                            [](Session& session, const SessionArguments& line) { SendCalendar(session, line, true); });
    SessionTable::AddAction("sell reward SET", [](Session&, const SessionArguments& line) {
        ZRStoreManager::GetInstance().PendingLocalRewards().push_back(line.Text(0));
    });
    SessionTable::AddAction("sell valour chests SET", SellValourChests);
    SessionTable::AddAction("open collection NAME #COLLECTED #TOTAL", OpenCollection);
}
