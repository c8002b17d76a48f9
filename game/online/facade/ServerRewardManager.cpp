/*
 * Keeps the list of rewards the server has pending and takes them from the front, one by one.
 * RefreshServerRewards fetches the list, StartRewardingProcessNextPendingAward opens a dialog for
 * a new reward, and the dialog reports back through the Flag, TryRemoving and Finish methods. A
 * claim stays in m_claimed, and so in the saved game, until the server confirms the deletion or a
 * later list no longer has the reward. A claimed reward that turns up again is only deleted, not
 * shown.
 */
#include "game/online/facade/ServerRewardManager.h"

#include <algorithm>

#include "engine/core/PerRun.h"
#include "engine/core/SharedRandom.h"
#include "engine/core/Strings.h"
#include "game/foundation/save/ZRKeyValueStore.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/rewards/RewardSystem.h"
#include "game/liveops/quests/QuestSystem.h"
#include "game/online/facade/BackEnd.h"
#include "game/screens/mission/rewards/UIDialog_ServerRewardsPending.h"
#include "game/services/analytics/Analytics.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"

namespace server_reward_manager {

constexpr std::string_view kClaimedKey = "ServerRewards.unconfirmedPendingRewardClaimedUID";

}  // namespace server_reward_manager

ServerRewardManager& ServerRewardManager::GetInstance() { return PerRun<ServerRewardManager>(); }

void ServerRewardManager::Load(const ZRKeyValueStore& store) {
    m_claimed.clear();
    const std::string ids = store.GetString(server_reward_manager::kClaimedKey);
    // Ids are joined by spaces in Save and split into words here, so an id must not contain a
    // space.
    for (std::string_view uid : Strings::Words(ids)) m_claimed.emplace(uid);
}

void ServerRewardManager::Save(ZRKeyValueStore& store) {
    std::string ids;
    for (const std::string& uid : m_claimed) ids += (ids.empty() ? "" : " ") + uid;
    store.SetString(server_reward_manager::kClaimedKey, ids);
}

void ServerRewardManager::RefreshServerRewards() {
    BackEnd* backEnd = BackEnd::GetInstance();
    if (!backEnd) return;
    // The claims are copied when the question is sent. One made while the answer is under way is
    // not in the copy, so this list cannot cause it to be forgotten.
    const auto onRewards = [askedAfter = m_claimed](const std::vector<NRewardsData>& rewards) {
        ServerRewardManager& self = GetInstance();
        // An empty list is not taken as proof that the claimed rewards were deleted; the claims
        // stay.
        if (!rewards.empty()) self.ForgetDeleted(askedAfter, rewards);
        self.OnNRewardsPendingAvailable(rewards);
    };
    backEnd->RequestPendingRewards(onRewards);
}

// What was claimed before the server was asked, and is not on its list, has been deleted.
void ServerRewardManager::ForgetDeleted(const std::set<std::string>& claims, const std::vector<NRewardsData>& listed) {
    for (const std::string& uid : claims) {
        if (std::ranges::find(listed, uid, &NRewardsData::ServerRewardUID) == listed.end()) ConfirmDeletion(uid);
    }
}

void ServerRewardManager::OnNRewardsPendingAvailable(const std::vector<NRewardsData>& rewards) {
    if (rewards.empty()) return;
    m_pendingRewardList.clear();
    // The check runs against the list being rebuilt, so ids A, B, A leave A, B.
    for (const NRewardsData& reward : rewards)
        if (!GetPendingRewardData(reward.ServerRewardUID)) m_pendingRewardList.push_back(reward);
    // Only the first unclaimed periodic challenge in the list is reported to the quests and
    // analytics.
    const auto event = std::ranges::find_if(rewards, [&](const NRewardsData& reward) {
        return reward.isFromPeriodicChallenge && !WasClaimed(reward.ServerRewardUID);
    });
    if (event == rewards.end()) return;
    GameData::GetInstance().GetQuestSystem().HandleQuestEvent(EQuestEvent::Complete, EQuestAct::PeriodicChallengeTop,
                                                              event->PlayerRankTierAchieved);
    Analytics::GetCastedInstance().RecordEvent_ChallengeEnded(event->RewardSource, event->RewardTimeStampRef,
                                                              event->PlayerRankTierAchieved, event->PlayerID,
                                                              event->PlayerLBRank);
}

void ServerRewardManager::StartRewardingProcessNextPendingAward() {
    const std::optional<NRewardsData> next = PeekNextPendingRewardData();
    if (!next) return;
    // This reward was accepted before, perhaps in an earlier run, so no dialog opens and only its
    // deletion is still to be done.
    if (WasClaimed(next->ServerRewardUID)) {
        // As long as the disk is full, only the server has it.
        GameData& data = GameData::GetInstance();
        data.SaveGameIfRequired();
        if (data.IsSaveRequested()) return;
        // The server is asked once. If it refuses, its next list brings the reward back.
        RemovePendingRewardData(*next);
        return TryRemovingPendingRewards(*next);
    }
    m_currentPendingRewardBeingCollected = *next;
    auto* dialog = ZRUIDialogManager::GetListedDialog<UIDialog_ServerRewardsPending>("UIDialog_ServerRewardsPending");
    if (!dialog) return;
    // Only FinishRewardingProcessNextPendingAward clears this, so each dialog opened here has to
    // end in that call. Without a dialog the flag stays as it was and the reward remains in the
    // list.
    m_busyAwardingRewards = true;
    dialog->SetUp();
    UIActions::RequestDialog(dialog);
}

bool ServerRewardManager::WasClaimed(const std::string& uid) const {
    // Load replaces m_claimed but leaves m_awardedThisRun alone. If reward A is accepted and a
    // save without A is then loaded, A still counts as claimed for the rest of the run.
    return m_claimed.contains(uid) || m_awardedThisRun.contains(uid);
}

void ServerRewardManager::FlagCurrentRewardAsUnconfirmedClaimed() {
    // This marks the claim in memory and requests no save itself; Save writes it out the next time
    // it is called.
    const std::string& uid = m_currentPendingRewardBeingCollected.ServerRewardUID;
    m_claimed.insert(uid);
    m_awardedThisRun.insert(uid);
}

void ServerRewardManager::FlagCurrentRewardAsConfirmedClaimed() {
    ConfirmDeletion(m_currentPendingRewardBeingCollected.ServerRewardUID);
}

void ServerRewardManager::ConfirmDeletion(const std::string& uid) {
    // A save is requested only if the claim was still there, so confirming the same id twice asks
    // for one save.
    if (m_claimed.erase(uid) > 0) GameData::GetInstance().RequestSaveGame();
}

void ServerRewardManager::TryRemovingPendingRewards(const NRewardsData& reward) {
    BackEnd* backEnd = BackEnd::GetInstance();
    if (!backEnd) return;
    m_busyRemovingRewards = true;
    // The id is copied, because the reward passed in may be gone or changed when the answer
    // arrives. It may also have left the pending list already, in which case the removal finds
    // nothing.
    const auto onSuccess = [uid = reward.ServerRewardUID](const std::string&) {
        ServerRewardManager& self = GetInstance();
        self.RemovePendingRewardData(uid);
        self.ConfirmDeletion(uid);
        self.m_busyRemovingRewards = false;
    };
    // The claim is kept on failure, so if the reward is listed again the deletion is tried once
    // more without a dialog.
    const auto onFail = [](const std::string&) { GetInstance().m_busyRemovingRewards = false; };
    backEnd->TryRemovingPendingRewards(reward, onSuccess, onFail);
}

void ServerRewardManager::FinishRewardingProcessNextPendingAward() {
    RemovePendingRewardData(m_currentPendingRewardBeingCollected);
    m_busyAwardingRewards = false;
}

std::optional<NRewardsData> ServerRewardManager::PeekNextPendingRewardData() const {
    // A copy is returned, so the caller can still use the reward after removing it from the list.
    return m_pendingRewardList.empty() ? std::nullopt : std::optional(m_pendingRewardList.front());
}

std::optional<NRewardsData> ServerRewardManager::GetPendingRewardData(std::string_view uid) const {
    const auto found = std::ranges::find(m_pendingRewardList, uid, &NRewardsData::ServerRewardUID);
    return found == m_pendingRewardList.end() ? std::nullopt : std::optional(*found);
}

bool ServerRewardManager::RemovePendingRewardData(std::string_view uid) {
    const auto found = std::ranges::find(m_pendingRewardList, uid, &NRewardsData::ServerRewardUID);
    if (found == m_pendingRewardList.end()) return false;
    m_pendingRewardList.erase(found);
    return true;
}

RewardList ServerRewardManager::GetAllRewardInstancesForReward(const NRewardsData& reward, int seed) {
    RewardList all;
    // A seed other than -1 is the same for all ids; -1 is passed on as it is, so a reward with two
    // ids draws two random seeds.
    for (const std::string& id : reward.RewardIDs)
        for (RewardPtr& instance : GetRewardInstanceForRewardID(id, seed)) all.push_back(std::move(instance));
    return all;
}

RewardList ServerRewardManager::GetRewardInstanceForRewardID(const std::string& rewardID, int seed) {
    constexpr int kSeedRange = 100'000;
    if (seed == -1) seed = SharedRandom::Range(-kSeedRange, kSeedRange);
    return GameData::GetInstance().GetRewardSystem().CreateAllRewardInstances(rewardID, seed);
}
