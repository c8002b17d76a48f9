/*
 * Decides for a set of carousel cards whether each has something to offer, what it displays and
 * where a press leads. Several cards read game data in Refresh and keep the result in members, so
 * Refresh has to run before their other methods are asked. CheckWantsToBeShown answers from those
 * members or from live data, and OnAboutToShow fills in texts and counters, or hides a card whose
 * content is gone. ActivitySelected opens a screen or dialog, or has the card's holder choose
 * again. The duel card also keeps a countdown outside its object, and the video card pays out in a
 * callback.
 */
#include "game/liveops/guidance/activities/RecommendedActivities.h"

#include <fmt/format.h>

#include "engine/canvas/Image.h"
#include "engine/core/PerRun.h"
#include "engine/data/Fields.h"
#include "engine/render/Screen.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/TextLabel.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Slider.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/runtime/ZRInternet.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/GameDataAdvertising.h"
#include "game/gamedata/records/GameDataMultiplayer.h"
#include "game/gamedata/records/GameDataSettings.h"
#include "game/gamedata/records/UnlockDefs.h"
#include "game/gamedata/rewards/RewardKinds.h"
#include "game/gamedata/rewards/RewardSystem.h"
#include "game/gamedata/rewards/SupplyDrop.h"
#include "game/gamedata/rewards/SupplyRun.h"
#include "game/hud/tutorials/WargearTutorialsChecker.h"
#include "game/items/Inventory.h"
#include "game/items/InventoryItem.h"
#include "game/items/crafting/GameDataCrafting.h"
#include "game/liveops/events/PeriodicChallengeCollection.h"
#include "game/liveops/guidance/ZRCollectableCounter.h"
#include "game/liveops/guidance/ZRCollectablesManager.h"
#include "game/liveops/quests/QuestSystem.h"
#include "game/online/facade/BackEndTime.h"
#include "game/online/facade/NakamaSalesManager.h"
#include "game/screens/knight/forge/ItemIcons.h"
#include "game/screens/knight/loot/UIScreen_SupplyRun.h"
#include "game/screens/knight/photo/PhotoModeAR.h"
#include "game/services/adverts/AdvertPoint.h"
#include "game/services/adverts/UIDialog_AdReward.h"
#include "game/services/adverts/ZRAdvertisingOfferwall.h"
#include "game/services/analytics/Analytics.h"
#include "game/services/analytics/AnalyticsHelper.h"
#include "game/services/platform/UIActions_GameServices.h"
#include "game/services/platform/ZRFacebook.h"
#include "game/shell/frontend/UIScreen_Home.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/widgets/ZRRecommendedActivityHolder.h"

namespace recommended_activities {
namespace {

// The same point plays the video and records how it ended, so both go under one name.
constexpr AdvertPoint kAdvert{.name = "Recommended_FreeOre"};
// A screen of 1920 by 1080 has a ratio of about 1.78 and counts as wide; 1024 by 768 has about
// 1.33 and does not. Exactly 1.5 is not wide, as the comparison is strict.
constexpr float kWideScreen = 1.5f;  // width over height

// Shared by the anniversary card and the photo card, so both follow the same server event.
bool IsContestInAR() {
    return NakamaSalesManager::IsServerTimedEventActive(NakamaSalesManager::TimedEventTypes::XJPhotoCompAR);
}

}  // namespace
}  // namespace recommended_activities

// ---- Cards without fields of their own

void RecommendedQuestReward::Describe(Fields<RecommendedQuestReward>& f) { f.Base<ZRRecommendedActivityBase>(); }
void RecommendedDailyEvents::Describe(Fields<RecommendedDailyEvents>& f) { f.Base<ZRRecommendedActivityBase>(); }
void RecommendedSalvageTeam::Describe(Fields<RecommendedSalvageTeam>& f) { f.Base<ZRRecommendedActivityBase>(); }
void RecommendedSupplyDrop::Describe(Fields<RecommendedSupplyDrop>& f) { f.Base<ZRRecommendedActivityBase>(); }
void RecommendedOfferwall::Describe(Fields<RecommendedOfferwall>& f) { f.Base<ZRRecommendedActivityBase>(); }
void RecommendedMonthlyPass::Describe(Fields<RecommendedMonthlyPass>& f) { f.Base<ZRRecommendedActivityBase>(); }
void RecommendedAnniversaryEvent::Describe(Fields<RecommendedAnniversaryEvent>& f) {
    f.Base<ZRRecommendedActivityBase>();
}

void RecommendedMonthlyPass::ActivitySelected() {
    // Passes the press on to the card's own button, found even while it is hidden. Without a
    // button the press does nothing.
    if (const auto* button = Object().GetBelow<Button>(Hidden::Include)) button->onClick.Emit();
}

// ---- The forge

void RecommendedForgeItemReady::Describe(Fields<RecommendedForgeItemReady>& f) {
    f.Base<ZRRecommendedActivityBase>();
    FIELD(m_itemIconBG);
    FIELD(m_itemIcon);
    FIELD(m_itemText);
}

void RecommendedForgeItemReady::Refresh() {
    const GameDataCrafting& forge = GameData::GetInstance().GetCraftingData();
    const int pipeline = forge.GetFirstCompletedPipeline();
    // Pipeline 0 is a valid one, so only a negative number means that nothing is finished.
    m_itemToShow = pipeline < 0 ? nullptr : forge.GetPipelineItem(pipeline);
    // The old icon and text stay in place, which does no harm to the display: without an item
    // CheckWantsToBeShown answers no.
    if (!m_itemToShow) return;
    if (m_itemIconBG && m_itemIcon) ItemIcons::Show(*m_itemIconBG, *m_itemIcon, *m_itemToShow);
    SceneUtil::SetText(m_itemText, m_itemToShow->GetNameText());
}

bool RecommendedForgeItemReady::CheckWantsToBeShown() {
    // The flags are brought up to date first, because the next line reads one of them. The item
    // comes from the last Refresh.
    WargearTutorialsChecker::UpdateTutorialFlags();
    return m_itemToShow && WargearTutorialsChecker::IsCraftingCollectTutorialComplete();
}

// The forge opens on the first item that waits, which is the one shown here.
void RecommendedForgeItemReady::ActivitySelected() { UIActions::GoToCraftingScreen(); }

// ---- Quests, events and supplies

bool RecommendedQuestReward::CheckWantsToBeShown() {
    return GameData::GetInstance().IsFeatureUnlocked(FeatureAccess::Quests) &&
           GameData::GetInstance().GetQuestSystem().GetNumCompletedQuests() > 0;
}

void RecommendedQuestReward::ActivitySelected() { UIActions::GoToScreenWithInventoryLimitCheck("Quests"); }

bool RecommendedDailyEvents::CheckWantsToBeShown() {
    GameData& data = GameData::GetInstance();
    // Stands first in the chain, so the inventory's limit status is updated even when the feature
    // turns out to be locked.
    return data.GetInventory().UpdateAndCheckLimitStatus(Inventory::LimitStatus::SuperHard) &&
           data.IsFeatureUnlocked(FeatureAccess::DailyChallenge) &&
           data.GetPeriodicChallengeCollection().ChallengeCount() > 0;
}

void RecommendedDailyEvents::ActivitySelected() { UIActions::GoToScreenWithInventoryLimitCheck("EventsOverview"); }

bool RecommendedSalvageTeam::CheckWantsToBeShown() {
    return GameData::GetInstance().IsFeatureUnlocked(FeatureAccess::SupplyRun) && SupplyRun::IsFreeSalvageAvailable();
}

void RecommendedSalvageTeam::ActivitySelected() {
    // The mode is set before the screen is asked for, so that it is in place when the screen
    // opens.
    UIScreen_SupplyRun::SetMode(SingleCrateScreen::SupplyRun);
    UIActions::GoToScreenWithInventoryLimitCheck("SupplyRun");
}

bool RecommendedSupplyDrop::CheckWantsToBeShown() {
    return GameData::GetInstance().GetPlayerData().IsPurchasedFirstPremiumCrate();
}

void RecommendedSupplyDrop::ActivitySelected() { UIActions::GoToScreenWithInventoryLimitCheck("SupplyDrops"); }

// ---- Duels

int& RecommendedMultiplayer::s_timesToIgnoreTheLastShownCooldown() {
    // A type of its own keeps this counter apart from other integers held by PerRun. As it lives
    // outside the card, a new card object carries on with the same countdown.
    struct Showing {
        int refreshesLeft = 0;
    };
    return PerRun<Showing>().refreshesLeft;
}

void RecommendedMultiplayer::Describe(Fields<RecommendedMultiplayer>& f) {
    f.Base<ZRRecommendedActivityBase>();
    FIELD(m_firstShowPriority);
    FIELD(m_maxNumberOfTimesToShow);
    FIELD(m_cooldownAfterShown_hrs);
    FIELD(m_cooldownAfterMPBattle_hrs);
}

// Works out both cooldowns and whether a new showing begins. With three refreshes per showing and
// the last one long past, the first refresh sets the countdown to 2 and marks the first showing.
// The next two ignore the cooldown that showing the card has started, counting down to 1 and 0. On
// the fourth the cooldown counts again and the card stays away.
void RecommendedMultiplayer::Refresh() {
    // Leaves the earlier results as they are. Both cooldown flags start out true, and
    // CheckWantsToBeShown asks for the button as well.
    if (!UIScreen_Home::MultiplayerButtonIsActive()) return;
    const GameDataPlayer& player = GameData::GetInstance().GetPlayerData();
    // With 24 hours, a time of 10:00 holds until just before 10:00 the next day. A time that
    // BackEndTime calls impossibly late is not counted, or the cooldown would last until that time
    // plus the hours.
    const auto runs = [](DateTime since, float hours) {
        return BackEndTime::GetCurrentSyncedUTCTime() < since + TimeSpan::FromHours(hours) &&
               !BackEndTime::IsImpossiblyLate(since);
    };
    m_lastShowCooldownActive = runs(player.LastTimeSawMultiplayerRecActivity(), m_cooldownAfterShown_hrs);
    // The countdown below lifts only the cooldown of the last showing. A match started in the
    // meantime still keeps the card away.
    m_lastMatchCooldownActive = runs(player.LastTimeStartedMultiplayerMatch(), m_cooldownAfterMPBattle_hrs);
    m_isFirstShowing = false;
    int& refreshesLeft = s_timesToIgnoreTheLastShownCooldown();
    if (refreshesLeft > 0) {
        m_lastShowCooldownActive = false;
        --refreshesLeft;
    } else if (!m_lastShowCooldownActive) {
        // The present refresh is already one of the showing, hence one less. A maximum of 1 leaves
        // 0, so the next refresh obeys the cooldown again.
        refreshesLeft = m_maxNumberOfTimesToShow - 1;
        m_isFirstShowing = true;
    }
}

void RecommendedMultiplayer::CalculatePriority() {
    // Only the refresh that opens a showing gets the special priority; the remaining ones compete
    // at the standard one.
    m_CurrentPriority = m_isFirstShowing ? m_firstShowPriority : m_StandardPriority;
}

bool RecommendedMultiplayer::CheckWantsToBeShown() {
    return UIScreen_Home::MultiplayerButtonIsActive() && !m_lastShowCooldownActive && !m_lastMatchCooldownActive;
}

void RecommendedMultiplayer::OnAboutToShow() {
    if (!UIScreen_Home::MultiplayerButtonIsActive()) return HideActivity();
    // Written each time the card is about to appear, not just the first, so the cooldown counts
    // from the last appearance. The save that follows lets it outlast the session.
    GameData::GetInstance().GetPlayerData().SetLastTimeSawMultiplayerRecActivity(
        BackEndTime::GetCurrentSyncedUTCTime());
    GameData::GetInstance().RequestSaveGame();
}

void RecommendedMultiplayer::ActivitySelected() {
    // Asked again at the press, as the button may have become inactive since the card appeared.
    if (UIScreen_Home::MultiplayerButtonIsActive()) UIScreen_Home::OnMultiplayerBtnPressed();
}

// ---- Collections

void RecommendedCollectablesMPZovov::Describe(Fields<RecommendedCollectablesMPZovov>& f) {
    f.Base<ZRRecommendedActivityBase>();
    FIELD(m_counter);
}

void RecommendedCollectablesMPZovov::Refresh() {
    const GameDataMultiplayer& season = GameData::GetInstance().GetMultiplayerData();
    m_active = season.HasActiveCollectableCampaign();
    const ZRCollectableCampaign* campaign = m_active ? season.CurrentCollectableCampaign() : nullptr;
    // The empty name stands for no campaign, and OnAboutToShow hides the card on it. That also
    // covers a season that reports an active campaign but returns none.
    m_campaignName = campaign ? campaign->Reference : "";
}

bool RecommendedCollectablesMPZovov::CheckWantsToBeShown() {
    return UIScreen_Home::MultiplayerButtonIsActive() && m_active;
}

void RecommendedCollectablesMPZovov::OnAboutToShow() {
    if (m_campaignName.empty()) return HideActivity();
    // The counter stays visible when the collection is complete.
    if (m_counter) m_counter->Setup(m_campaignName, {}, /*hideWhenComplete*/ false);
}

void RecommendedCollectablesMPZovov::ActivitySelected() { UIScreen_Home::OnMultiplayerBtnPressed(); }

void RecommendedOstrevanKnight::Describe(Fields<RecommendedOstrevanKnight>& f) {
    f.Base<ZRRecommendedActivityBase>();
    FIELD(m_campaignType);
    FIELD(m_counter);
    FIELD(m_progressSlider);
}

void RecommendedOstrevanKnight::Refresh() {
    GameDataSimpleCollectionsManager& collections = GameData::GetInstance().GetSimpleCollectionsData();
    // The tokens are refreshed before the campaign is asked about, so the answer rests on their
    // present state.
    collections.RefreshCollectableTokens();
    m_active = collections.HasActiveCollectableCampaign(m_campaignType);
}

bool RecommendedOstrevanKnight::CheckWantsToBeShown() {
    // Once this livery is unlocked the card no longer wants to be shown, even if its campaign is
    // still active.
    return m_active && SupplyDrop::IsFTUECompleted() &&
           !GameData::GetInstance().GetUnlockDefs().GetUnlockDef("premiumlivery_47").IsUnlocked();
}

void RecommendedOstrevanKnight::OnAboutToShow() {
    // Looked up afresh instead of being kept from Refresh, so no pointer to a campaign is held
    // between the calls. The result can be null even when m_active is set.
    const ZRCollectableCampaign* campaign =
        m_active ? GameData::GetInstance().GetSimpleCollectionsData().GetCollectableCampaign(m_campaignType) : nullptr;
    if (!campaign) return HideActivity();
    if (m_counter) m_counter->Setup(campaign->Reference, {}, /*hideWhenComplete*/ false);
    if (!m_progressSlider) return;
    // Decided anew at each showing, so a change of window size or rotation is picked up the next
    // time.
    m_progressSlider->Object().SetActive(Screen::Size().x / Screen::Size().y > recommended_activities::kWideScreen);
    m_progressSlider->SetValue(campaign->Progress());
}

void RecommendedOstrevanKnight::ActivitySelected() {
    // The carousel is told to move on before the dialog opens over it.
    m_ActivityHolder->ReEvaluateActivitiesAndTransitionNow();
    GameDataSimpleCollectionsManager::ShowCollectionCampaignDialog(static_cast<int>(m_campaignType));
}

// ---- Friends

void RecommendedFacebook::Describe(Fields<RecommendedFacebook>& f) {
    f.Base<ZRRecommendedActivityBase>();
    FIELD(m_actionText);
    FIELD(m_rewardText);
    FIELD(m_PriorityIfLoggedIn);
}

void RecommendedFacebook::CalculatePriority() {
    // Read from the live login, so the priority changes at the next calculation after logging in
    // or out.
    m_CurrentPriority = ZRFacebook::IsLoggedIn() ? m_PriorityIfLoggedIn : m_StandardPriority;
}

bool RecommendedFacebook::CheckWantsToBeShown() {
    return GameData::GetInstance().IsFeatureUnlocked(FeatureAccess::HomeFacebookButton) && ZRInternet::IsConnected();
}

// The two texts are chosen separately. A player who is logged out and has not had the bonus sees
// the connect text with the bonus in hard currency. One who is logged out but has had it sees the
// connect text with the line about friends.
void RecommendedFacebook::OnAboutToShow() {
    const CoreValues& values = CoreValues::Get();
    const bool loggedIn = ZRFacebook::IsLoggedIn();
    SceneUtil::SetText(m_actionText, GameText::Get(loggedIn ? "STR_FB_INVITE_FRIENDS" : "STR_FBCONNECT"));
    if (!loggedIn && !GameData::GetInstance().GetPlayerData().GetHasRecievedFacebookIncentive())
        return SceneUtil::SetText(
            m_rewardText, GameText::GetCurrencyString(ECurrencyType::Hard, values.FacebookIncentiveHardCurrency));
    // The sum per friend is promised only while the settings do not report every friend as
    // rewarded.
    SceneUtil::SetText(m_rewardText, GameData::GetInstance().GetSettings().IsEveryFriendRewarded()
                                         ? GameText::Get("STR_FB_INVITE_FRIENDS")
                                         : GameText::Format("STR_FB_EARN_X_GOLD_PER_FRIEND",
                                                            values.SocialValues.HardCurrencyPerRewardedFBInvite));
}

void RecommendedFacebook::ActivitySelected() {
    // The connection may have dropped since the card appeared. The press then only makes the
    // carousel choose again, and CheckWantsToBeShown turns this card down while offline.
    if (ZRInternet::IsConnected()) {
        if (ZRFacebook::IsLoggedIn())
            ZRFacebook::InviteFriends();
        else
            UIActions_GameServices::ConfigureFacebookLogin();
    }
    m_ActivityHolder->ReEvaluateActivitiesAndTransitionNow();
}

std::string RecommendedFacebook::GetAnalyticsName() const {
    // The login state is part of the name, so the two uses of the card can be told apart in the
    // figures.
    return ZRFacebook::IsLoggedIn() ? "Facebook(LoggedIn)" : "Facebook(NotLoggedIn)";
}

// ---- The offerwall, and what the server sets a time for

bool RecommendedOfferwall::CheckWantsToBeShown() { return ZRAdvertisingOfferwall::IsOfferwallAvailable(); }

void RecommendedOfferwall::ActivitySelected() {
    ZRAdvertisingOfferwall::DisplayOfferwall();
    GameDataAdvertising& adverts = GameData::GetInstance().GetAdvertisingData();
    // Counted before the event is built, so the event includes this visit: after four earlier ones
    // it reports five.
    adverts.IncrementOfferwallVisitsCount();
    Analytics::GetCastedInstance().RecordEvent_OfferwallState(Analytics::EOfferwallType::View, "offerwall_recommended",
                                                              0, adverts.GetOfferwallVisitsCount(),
                                                              adverts.GetOfferwallSuccessCount());
}

bool RecommendedAnniversaryEvent::CheckWantsToBeShown() { return recommended_activities::IsContestInAR(); }

void RecommendedAnniversaryEvent::ActivitySelected() { UIActions::GoToScreen("Shop"); }

void RecommendedArPhotoMode::Describe(Fields<RecommendedArPhotoMode>& f) {
    f.Base<ZRRecommendedActivityBase>();
    FIELD(m_competitionElements);
    FIELD(m_normalElements);
    FIELD(OnClick);
}

bool RecommendedArPhotoMode::CheckWantsToBeShown() {
    // During a contest the card may return however often the mode was used. Otherwise one use in
    // the session is enough to keep it away.
    return PhotoModeAR::GetArAvailable() &&
           (recommended_activities::IsContestInAR() || !PhotoModeAR::WasUsedThisSession());
}

void RecommendedArPhotoMode::OnAboutToShow() {
    const bool contest = recommended_activities::IsContestInAR();
    // Both groups are set each time, since the contest may have begun or ended since the last
    // showing.
    SceneUtil::SetActive(m_competitionElements, contest);
    SceneUtil::SetActive(m_normalElements, !contest);
}

void RecommendedArPhotoMode::ActivitySelected() {
    Analytics& analytics = Analytics::GetCastedInstance();
    // Read once, so that the event recorded and the place the player is taken to agree even if the
    // contest ends in between.
    const bool contest = recommended_activities::IsContestInAR();
    if (contest)
        analytics.RecordEvent_UIInteraction("RecommendedArPhotoMode", true);
    else
        analytics.RecordEvent_PhotoModeEntered("RecommendedActivity");
    m_ActivityHolder->ReEvaluateActivitiesAndTransitionNow();
    if (contest)
        UIActions::GoToScreen("XJPhotoCompAR");
    else
        OnClick.Emit();
}

std::string RecommendedArPhotoMode::GetAnalyticsName() const {
    return PhotoModeAR::GetArAvailable() ? "ARPhotoMode(Available)" : "ARPhotoMode(NotAvailable)";
}

// ---- Ore for a video

void RecommendedWatchVideo::Describe(Fields<RecommendedWatchVideo>& f) {
    f.Base<ZRRecommendedActivityBase>();
    FIELD(m_actionText);
    // This operation is what plays the video; ActivitySelected only moves the carousel on.
    OPERATION(WatchAdForFreeSoftCurrency);
}

void RecommendedWatchVideo::OnAboutToShow() {
    // Seed and index are fixed at 0, so the player's level is the one input that varies here. The
    // instance is kept, so FinishVideo awards the very reward that the text has named.
    m_VideoAdSoftCurrencyReward = GameData::GetInstance().GetRewardSystem().GetRewardInstance(
        "VideoAdvertRewards", "FreeSoftCurrency", GameData::GetInstance().GetPlayerData().GetCurrentLevel(), /*seed*/ 0,
        /*idx*/ 0);
    const auto* ore = CurrencyOf(m_VideoAdSoftCurrencyReward);
    // The text makes a promise only for a positive amount of soft currency; otherwise it is left
    // blank.
    const bool pays = ore && ore->m_curType == ECurrencyType::Soft && ore->m_count > 0;
    SceneUtil::SetText(m_actionText,
                       pays ? GameText::Format("STR_WATCH_VIDEO_TO_GAIN",
                                               GameText::GetCurrencyString(ECurrencyType::Soft, ore->m_count))
                            : "");
    // In this class the answer is a fixed no, so the card hides itself here after its reward and
    // text have been set up.
    if (!CheckWantsToBeShown()) HideActivity();
}

void RecommendedWatchVideo::ActivitySelected() { m_ActivityHolder->ReEvaluateActivitiesAndTransitionNow(); }

void RecommendedWatchVideo::WatchAdForFreeSoftCurrency() {
    // The carousel stands still while the video plays. Both callbacks below undo this, so a new
    // way out of the video has to do so too.
    if (m_ActivityHolder) m_ActivityHolder->Pause(true);
    // The card may be gone by the time the video ends. The handle is tested in the callback before
    // the card is used.
    const auto finished = [self = Ref(this)](bool allowReward) {
        if (self) self->FinishVideo(allowReward);
    };
    const auto closed = [self = Ref(this)] {
        // A video that ran to its end is left to FinishVideo, so its outcome is not recorded a
        // second time as a failure.
        if (Analytics::GetStatsTracker().IsVideoAdvertFinished()) return;
        // Comes before the test of the handle, so a video that was broken off is recorded even if
        // the card no longer exists.
        recommended_activities::kAdvert.RecordFinished(false);
        if (self && self->m_ActivityHolder) self->m_ActivityHolder->Pause(false);
    };
    recommended_activities::kAdvert.ShowVideo(finished, closed);
}

void RecommendedWatchVideo::FinishVideo(bool rewarded) {
    const auto* ore = CurrencyOf(m_VideoAdSoftCurrencyReward);
    // A finished video pays nothing if the stored reward holds no currency.
    if (rewarded && ore) {
        m_VideoAdSoftCurrencyReward->Award(ItemCrateType::Bonus);
        GameData::GetInstance().GetAdvertisingData().SetFreeSoftCurrencyTime();
        UIDialog_AdReward::Announce(GameText::Format("STR_WATCH_VIDEO_COMPLETION_FREEORE",
                                                     GameText::GetCurrencyString(ECurrencyType::Soft, ore->m_count)),
                                    [] { UIActions::GoToScreen("OpenSalvage"); });
        // Requested after both the award and the time of the free ore are set, so one save covers
        // them together.
        GameData::GetInstance().RequestSaveGame();
        ZRDeltaDNAProducts received;
        received.AddVirtualCurrency(AnalyticsHelper::CreateVirtualCurrency(ECurrencyType::Soft, ore->m_count));
        // Booked as a purchase at a price of 0 hard currency with the ore as the goods received,
        // and marked as not coming from the store.
        Analytics::GetCastedInstance().RecordEvent_Transaction(
            AnalyticsHelper::CreatePurchaseTransaction("Supersonic Ad", "supersonic_free_ore", ECurrencyType::Hard, 0,
                                                       received),
            /*isStorePurchase*/ false);
    }
    // Recorded with or without a reward, and before the holder is tested, so a missing holder does
    // not lose it.
    recommended_activities::kAdvert.RecordFinished(rewarded);
    if (!m_ActivityHolder) return;
    // The pause is lifted first; then the carousel chooses again and switches at once, without
    // waiting for its next turn.
    m_ActivityHolder->Pause(false);
    m_ActivityHolder->ReEvaluateActivitiesAndTransitionNow();
    m_ActivityHolder->ChangeActivityImmediately();
}

std::string RecommendedWatchVideo::GetAnalyticsName() const {
    const auto* currency = CurrencyOf(m_VideoAdSoftCurrencyReward);
    // For 500 soft currency this gives WatchVideo(500Soft). The amount is that of the reward last
    // set up in OnAboutToShow.
    return currency ? fmt::format("WatchVideo({}{})", currency->m_count, EnumName(currency->m_curType))
                    : "WatchVideo(ERROR)";
}
