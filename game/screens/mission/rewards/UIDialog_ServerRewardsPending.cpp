/*
 * Presents the reward that ServerRewardManager is currently handing out and awards it on
 * acceptance. SetUp copies its data, makes the reward instances and picks one of three panels by
 * the source: a challenge result, a day's participation or a plain message. OnPressedAcceptReward
 * awards those same instances, flags the claim, saves, and only after a finished save asks for the
 * reward to be removed from the server. The manager goes on to the next reward from here only if
 * the salvage screen does not open.
 */
#include "game/screens/mission/rewards/UIDialog_ServerRewardsPending.h"

#include <fmt/format.h>

#include <utility>

#include "engine/data/Fields.h"
#include "engine/text/Markup.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/liveops/events/ServerRewardSubDialogPanel.h"
#include "game/online/facade/ServerRewardManager.h"
#include "game/screens/knight/loot/UIScreen_OpenSalvage.h"
#include "game/services/analytics/Analytics.h"
#include "game/services/analytics/AnalyticsHelper.h"
#include "game/shell/widgets/UIIcons.h"
#include "game/ui/screens/ZRUIScreenManager.h"

namespace server_rewards {

constexpr std::string_view kSupport = "Support";
constexpr int kTiers = 6;  // with a comment; there is one rank below them
constexpr int kTiersOfDuels = 13;

// Groups the digits as the culture does and shows no decimals: 1234567 reads 1,234,567 in English.
std::string Number(int value) { return Culture::Format("{0:n0}", value); }

// A seed of -1 means that there is none, and the panel then gets no seed at all.
std::optional<int> ItemSeedOf(const NRewardsData& reward) {
    const int seed = reward.GetItemGenerationSeed();
    return seed == -1 ? std::nullopt : std::optional(seed);
}

// " #7" of the seventh event, or ": 14/03/2026" of a daily one. What is no date is left out.
std::string OccurrenceOf(const NRewardsData& reward) {
    const std::string& reference = reward.RewardTimeStampRef;
    // Only what follows the first underscore is kept, so "abc_7" gives " #7". It is escaped so
    // that nothing in it is read as markup.
    if (const size_t mark = reference.find('_'); mark != std::string::npos)
        return " #" + Markup::Escape(reference.substr(mark + 1));
    // Without an underscore the reference has to be exactly day, month and a year of four digits;
    // the output uses the culture's short date.
    const std::optional<DateTime> date = DateTime::ParseExact(reference, "ddMMyyyy");
    return date ? Culture::Format(": {0:d}", *date) : "";
}

// A tier without an icon has no picture.
UIIcons::Icon RankIconOf(PeriodicChallengeContext context, int tier) {
    const UIIcons& icons = UIIcons::GetInstance();
    const bool duels = context == PeriodicChallengeContext::Multiplayer;
    const int count = duels ? icons.GetNumMultiplayerRanks() : icons.GetNumChallengeRanks();
    // Tiers count from 1 and icons from 0, so tier 1 takes icon 0. Tier 0 and tiers above the
    // number of icons give null.
    if (tier < 1 || tier > count) return nullptr;
    return duels ? icons.GetMultiplayerRankIcon(tier - 1) : icons.GetChallengeRankIcon(tier - 1);
}

// Empty for a tier that does not exist.
std::string RankNameOf(PeriodicChallengeContext context, int tier) {
    using Event = GameDataPeriodicChallengeBase;
    // Outside duels this is 7, the rank below the six commented tiers: it has a name here, but
    // GetFinalTierCommentText returns nothing for it.
    const int lowest = context == PeriodicChallengeContext::Multiplayer ? kTiersOfDuels : kTiers + 1;
    return tier < 1 || tier > lowest ? "" : Event::GetRankString(Event::RankStringType::Short, context, tier);
}

// Called while a challenge or participation reward is being shown, thus before the player accepts
// it. ShowMessage does not call it.
void Record(std::string_view name, const std::string& productID, const RewardList& rewards) {
    Analytics::GetCastedInstance().RecordEvent_Transaction(
        AnalyticsHelper::CreateReceiveTransaction(name, productID, AnalyticsHelper::CreateProducts(rewards, {})),
        false);
}

}  // namespace server_rewards

void UIDialog_ServerRewardsPending::Describe(Fields<UIDialog_ServerRewardsPending>& f) {
    f.Base<ZRUIDialogBase>();
    FIELD(m_serverRewardSubDialogPanels).Required();
    OPERATION(OnPressedAcceptReward);
}

void UIDialog_ServerRewardsPending::SetUp() {
    // A copy, so that accepting still works on this reward whatever the manager holds by then.
    m_rewardsData = ServerRewardManager::GetInstance().m_currentPendingRewardBeingCollected;
    m_rewardInstanceList =
        ServerRewardManager::GetAllRewardInstancesForReward(m_rewardsData, m_rewardsData.GetItemGenerationSeed());
    m_rewardSource = m_rewardsData.RewardSource;
    m_rewardChallengeName = m_rewardsData.ChallengeName;

    // A source that is not named here, support among them, ends up with the plain message.
    if (m_rewardSource == "DailyChallenge" || m_rewardSource == "PeriodicChallenge") return ShowChallengeResult();
    if (m_rewardSource == "Multiplayer_Daily_Participation") return ShowParticipation();
    ShowMessage();
}

// Activates one panel and hides the others. The Panel value is the index, so the scene has to list
// the panels in the order Generic, Challenge, Participation.
ServerRewardSubDialogPanel& UIDialog_ServerRewardsPending::Show(Panel panel) {
    for (int i = 0; i < PanelCount; ++i) m_serverRewardSubDialogPanels[i]->Object().SetActive(i == panel);
    return *m_serverRewardSubDialogPanels[panel];
}

void UIDialog_ServerRewardsPending::ShowChallengeResult() {
    using namespace server_rewards;
    using enum PeriodicChallengeContext;
    // The name of the challenge decides, not its source: this one key means duels, and any other
    // name counts as single player.
    const auto context = m_rewardChallengeName == "STR_MULTIPLAYER" ? Multiplayer : Singleplayer;
    const int tier = m_rewardsData.PlayerRankTierAchieved;
    std::string place = Number(m_rewardsData.PlayerLBRank);
    // Rank 12 of 3400 reads "12 / 3,400" in English; without a number of participants it is just
    // "12".
    if (m_rewardsData.NumParticipants > 0) place += " / " + Number(m_rewardsData.NumParticipants);

    // The panel is always given six lines in this order. A tier without a name or comment leaves
    // an empty string in its place, so the later lines do not move up.
    Show(Challenge).Setup(
        {.rewards = m_rewardInstanceList,
         .reason = GameText::Get(m_rewardChallengeName) + OccurrenceOf(m_rewardsData),
         .extraLines = {Number(m_rewardsData.PlayerScore), RankNameOf(context, tier), std::move(place),
                        GetFinalTierCommentText(context, tier), Number(m_rewardsData.BestPlayerScore),
                        Markup::Escape(m_rewardsData.BestPlayerName)},
         .image = RankIconOf(context, tier),
         .itemSeed = ItemSeedOf(m_rewardsData)});
    Record("Periodic Challenge", fmt::format("{} Reward - Tier {}", m_rewardChallengeName, tier), m_rewardInstanceList);
}

// The tier affects only the icon and the recorded product name; the text is the same for every
// tier.
void UIDialog_ServerRewardsPending::ShowParticipation() {
    using namespace server_rewards;
    const int tier = m_rewardsData.PlayerRankTierAchieved;
    Show(Participation)
        .Setup({.rewards = m_rewardInstanceList,
                .reason = GameText::Get("STR_MULTIPLAYER_REWARD_AVAILABLE"),
                .extraLines = {GameText::Get("STR_MULTIPLAYER_PARTICIPATION_DAILY_REWARD_INFO")},
                .image = RankIconOf(PeriodicChallengeContext::Multiplayer, tier)});
    Record("Multiplayer Daily Participation",
           fmt::format("{} Daily Participation Reward - Tier {}", m_rewardChallengeName, tier), m_rewardInstanceList);
}

// A message sent with the reward is used as it stands; otherwise the game's own text is formatted
// with the number of rewards. Only a sent message has its characters checked against the font,
// since it does not come from the game's texts.
void UIDialog_ServerRewardsPending::ShowMessage() {
    const bool written = !m_rewardsData.MessageString.empty();
    const std::string message =
        written ? m_rewardsData.MessageString
                : GameText::ReplaceTokens(GameText::Format("STR_GENERIC_REWARD_BODY", m_rewardInstanceList.size()));
    Show(Generic).Setup({.rewards = m_rewardInstanceList,
                         .reason = GameText::Get("STR_GENERIC_REWARD_HEADER"),
                         .extraLines = {message},
                         .itemSeed = server_rewards::ItemSeedOf(m_rewardsData),
                         .checkCharactersInFont = written});
}

// The tier becomes the end of the text key, so tier 3 looks up a key ending in RANK_3. The bounds
// keep keys from being built for tiers beyond the 6 or 13 that have a comment.
std::string UIDialog_ServerRewardsPending::GetFinalTierCommentText(PeriodicChallengeContext context, int tier) {
    using namespace server_rewards;
    switch (context) {
    case PeriodicChallengeContext::Singleplayer:
        if (tier < 1 || tier > kTiers) return {};
        return GameText::Get(fmt::format("STR_DAILY_EVENT_RESULTS_REWARDMSG_RANK_{}", tier));
    case PeriodicChallengeContext::Multiplayer:
        if (tier < 1 || tier > kTiersOfDuels) return {};
        return GameText::Get(fmt::format("STR_MULTIPLAYER_EVENT_RESULTS_REWARDMSG_RANK_{}", tier));
    }
    return {};
}

void UIDialog_ServerRewardsPending::OnPressedAcceptReward() {
    // The list is emptied before the awards, so another press cannot award the same rewards again.
    for (const RewardPtr& reward : std::exchange(m_rewardInstanceList, {})) reward->Award(ItemCrateType::Bonus);
    ServerRewardManager& manager = ServerRewardManager::GetInstance();
    manager.FlagCurrentRewardAsUnconfirmedClaimed();
    // The reward and the note that it was claimed go into one save, before the server forgets it. Wherever the game
    // ends, it is neither lost nor given twice.
    GameData& data = GameData::GetInstance();
    data.SaveGameNow();
    // A save that is still requested has not gone through, and the server must then keep the
    // reward for now.
    const bool saved = !data.IsSaveRequested();
    Close();
    const bool opens = UIScreen_OpenSalvage::EnterSalvageScreen(
        ZRUIScreenManager::HOME_SCREEN_ID, {},
        m_rewardSource == server_rewards::kSupport ? "" : ZRUIScreenManager::HOME_SCREEN_ID);
    if (saved) manager.TryRemovingPendingRewards(m_rewardsData);   // or else before the next reward
    if (!opens) manager.FinishRewardingProcessNextPendingAward();  // or else the salvage screen does
    Analytics::GetCastedInstance().RecordEvent_ServerRewardAccepted(m_rewardSource);
}
