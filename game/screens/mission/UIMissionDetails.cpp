/*
 * Fills the briefing panel for the mission and challenge selected in UIActions_Missions. Refresh
 * picks a challenge, and SelectChallenge takes the player's pick. Both store the index first and
 * then run UpdateChallengeHolderVisibility and UpdateChallenge, which read it back from there.
 * UpdateChallenge gets the task text and a Reward from ShowPatrol or ShowObjective, hands them to
 * the methods that display them, and ends by choosing between briefing and scores. That choice
 * lives in m_detailsMode, which ToggleMode flips.
 */
#include "game/screens/mission/UIMissionDetails.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/canvas/Image.h"
#include "engine/canvas/UIRect.h"
#include "engine/data/Fields.h"
#include "engine/scene/Scenes.h"
#include "engine/text/TextLabel.h"
#include "engine/widgets/ScrollArea.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/text/GameText.h"
#include "game/foundation/text/ZRLanguages.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/GameDataPatrol.h"
#include "game/gamedata/rewards/RewardSystem.h"
#include "game/items/Inventory.h"
#include "game/liveops/guidance/InterventionData.h"
#include "game/liveops/multiplayer/LeaderboardPanel.h"
#include "game/online/facade/BackEnd.h"
#include "game/screens/mission/UIMissionChallenge.h"
#include "game/screens/mission/UIMissionFitness.h"
#include "game/screens/mission/rewards/UIRewardView.h"
#include "game/shell/FrontEnd.h"
#include "game/shell/widgets/UICharacterPortraits.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/actions/UIActions_Missions.h"
#include "game/ui/dialogs/ZRUIDialogDefinition.h"
#include "game/ui/screens/UINavButton.h"

namespace mission_details {

// Looked up anew at each call, so it follows the selection. It can be null, and so can the
// challenge below.
GameDataLevel* SelectedLevel() {
    return GameData::GetInstance().GetLevel(UIActions_Missions::GetSelectedMissionIndex());
}

GameDataChallenge* SelectedChallenge() {
    const GameDataLevel* level = SelectedLevel();
    return level ? level->GetChallenge(UIActions_Missions::GetSelectedChallengeIndex()) : nullptr;
}

// Counts the unbroken run of open challenges from the first one, and stops at the first that is
// locked or missing. Open, open, locked, open gives 2.
int CountOpenChallenges(const GameDataLevel& level) {
    int count = 0;
    while (level.GetChallenge(count) && level.GetChallenge(count)->GetUnlocked()) ++count;
    return count;
}

// The campaign tells of more missions than have a place to be played in.
bool CanBePlayed(const GameDataChallenge& challenge) {
    // A patrol, or a challenge that names no gameplay scene, needs only the environment of its
    // level. Others need both scenes to be loadable.
    const bool hasOwnScene = !challenge.IsPatrol() && !challenge.GetGameplayScene().empty();
    return Scenes::CanLoad(challenge.GetLevel().GetEnvScene()) &&
           (!hasOwnScene || Scenes::CanLoad(challenge.GetFullGameplaySceneName()));
}

bool ShowsDeployment(const GameDataLevel& level) {
    const GameData& data = GameData::GetInstance();
    if (!data.IsFeatureUnlocked(FeatureAccess::Wargear)) return false;
    // Learning lasts until either the other wargear buttons are unlocked or this intervention is
    // done. While it lasts, the two levels named below get the ready button in place of
    // deployment.
    const bool isLearning =
        !data.IsFeatureUnlocked(FeatureAccess::OtherWargearButtons) && !InterventionData::IsDone("UJ02EquipShield_06");
    return !isLearning || (level.GetID() != "RS01" && level.GetID() != "RS01A");
}

// Into the middle of a sentence, in languages that have small letters there.
std::string ChanceInSentence(float chance) {
    const std::string words = GameText::GetChanceString(chance);
    switch (ZRLanguages::GetCurrentLanguage()) {
    case ZRLanguage::fr_FR:
    case ZRLanguage::fr_CA:
    case ZRLanguage::pt_PT:
    case ZRLanguage::pt_BR:
    case ZRLanguage::ru_RU: return Culture::ToLower(words);
    default: return words;
    }
}

// The level at which the reward is worked out. Outside patrols it is the enemy's level. The
// initial patrol goes by the player's level and later ones by their enemy level, each with an
// offset of its own from the core values.
int RewardLevel(GameDataChallenge& challenge) {
    const GameDataPatrol* patrol = challenge.AsPatrol();
    if (!patrol) return challenge.GetEnemyLevel();
    const auto& values = CoreValues::Get().Patrols;
    return patrol->IsInitialPatrol() ? GameData::GetInstance().GetPlayerData().GetCurrentLevel() +
                                           values.InitialPatrolSoftCurrencyRewardLevelOffset
                                     : patrol->GetEnemyLevel() + values.PatrolSoftCurrencyRewardLevelOffset;
}

}  // namespace mission_details

void UIMissionDetails::Describe(Fields<UIMissionDetails>& f) {
    f.Base<Component>();
    FIELD(m_mainDetailsPanel).Required();
    FIELD(m_panelWidthMin);
    FIELD(m_panelWidthMax);
    FIELD(m_title).Required();
    FIELD(m_challengeHolders).Required();
    FIELD(m_scorePanels).Required();
    FIELD(m_leaderBoardPanel).Required();
    FIELD(m_leaderBoardsButtonText).Required();
    FIELD(m_leaderBoardsButton).Required();
    FIELD(m_leaderBoardRoot).Required();
    FIELD(m_missionDetailsRoot).Required();
    FIELD(m_ObjectiveHeader).Required();
    FIELD(m_ObjectiveInfo).Required();
    FIELD(m_missionDescriptionScrollRect).Required();
    FIELD(m_missionDescription).Required();
    FIELD(m_missionImage).Required();
    FIELD(m_missionRewardIdentifiedText).Required();
    FIELD(m_starRewardRoot).Required();
    FIELD(m_rewardDisplay).Required();
    FIELD(m_bonusItemPanel).Required();
    FIELD(m_bonusItemDisplay).Required();
    FIELD(m_bonusItemChanceText).Required();
    FIELD(m_fitness).Required();
    FIELD(m_readyButton).Required();
    FIELD(m_deploymentButton).Required();
    FIELD(m_backButton).Required();
    FIELD(m_rescanPatrolButton).Required();
    FIELD(m_rescanPatrolConfirmDialog).Required();
    FIELD(m_indentDescriptionTweak);
    OPERATION(ToggleMode);
    OPERATION(OpenConfirmRescanPatrolDialog);
}

void UIMissionDetails::Refresh(bool onEnter, bool autoSelectChallenge) {
    // Fetched before anything uses it: the reset below and ShowObjective both go through this
    // pointer, and skip the scores if it is empty.
    m_leaderboardPanelComponent = m_leaderBoardPanel->Get<LeaderboardPanel>();
    if (onEnter) {
        for (int i = 0; i < std::ssize(m_challengeHolders); ++i) {
            // Init drops the selection and the line of the last visit, so it has to come before
            // the holders are set up further down.
            m_challengeHolders[i]->Init();
            m_challengeHolders[i]->Object().SetName(fmt::format("ObjectiveButton{}", i));
        }
        m_rescanPatrolButton->SetActive(false);
        if (m_leaderboardPanelComponent) m_leaderboardPanelComponent->Reset();
    }
    FitToScreen();
    GameDataLevel* level = mission_details::SelectedLevel();
    // Without a level the panel only gets its width, and keeps whatever texts it had.
    if (!level) return;
    m_title->SetText(level->GetMissionTitle());
    // This has to come first: the holders compare their number with the picked index, and
    // UpdateChallenge shows the challenge found under it.
    PickChallenge(*level, autoSelectChallenge);
    UpdateChallengeHolderVisibility();
    UpdateChallenge();
    m_leaderBoardsButtonText->SetText(GameText::Get("STR_LEADERBOARDS"));
    // ChooseMode does this too, but UpdateChallenge leaves before reaching it when there is no
    // challenge.
    UpdatePanelDisplayMode();
    ShowButtons(*level);
    m_missionDescriptionScrollRect->SetVerticalPosition(1);
}

void UIMissionDetails::FitToScreen() {
    const float narrowness = std::clamp(FrontEnd::GetAspectModifier(), 0.f, 1.f);
    // Narrowness 0 gives the greatest width and 1 the least. With limits of 600 and 800, a value
    // of 0.5 gives 700. The width is set only when it differs, so repeated calls on the same
    // screen resize nothing.
    const float width = std::lerp(static_cast<float>(m_panelWidthMax), static_cast<float>(m_panelWidthMin), narrowness);
    if (m_mainDetailsPanel->Width() != width) m_mainDetailsPanel->SetSize(Axis::Horizontal, width);
}

// The one that was picked before, or else the first without a star.
void UIMissionDetails::PickChallenge(GameDataLevel& level, bool autoSelectChallenge) {
    const int open = mission_details::CountOpenChallenges(level);
    int picked = level.GetSelectedChallenge();
    // Runs from the last open challenge down, so the lowest one without a star is written last and
    // wins. Stars of 2, 0, 0 pick index 1. If each has a star, the earlier pick stays, or 0 where
    // there was none. With autoSelectChallenge an earlier pick gives way to a challenge without a
    // star.
    if (picked < 0 || autoSelectChallenge)
        for (int i = open - 1; i >= 0; --i)
            if (level.GetChallenge(i)->GetBestStars() == 0) picked = i;
    picked = std::max(picked, 0);
    UIActions_Missions::SetSelectedChallengeIndex(picked);
    // The level remembers its own pick for the next visit, while UIActions_Missions holds the one
    // in force now. SelectChallenge writes the two together as well.
    level.SetSelectedChallenge(picked);
    // No more than there are holders, as SelectChallenge refuses an index from this number up.
    m_numChallenges = std::min(open, static_cast<int>(m_challengeHolders.size()));
}

// Either deployment or ready is shown, and not both. Beside deployment the back button is visible
// even when going back is still locked, but then it cannot be pressed.
void UIMissionDetails::ShowButtons(const GameDataLevel& level) {
    const bool deploys = mission_details::ShowsDeployment(level);
    const bool mayGoBack = GameData::GetInstance().IsFeatureUnlocked(FeatureAccess::BackOutOfMissionDetails);
    m_deploymentButton->Object().SetActive(deploys);
    m_readyButton->Object().SetActive(!deploys);
    m_backButton->Object().SetActive(mayGoBack || deploys);
    m_backButton->SetInteractable(mayGoBack);
}

void UIMissionDetails::SelectChallenge(int challengeIndex) {
    GameDataLevel* level = mission_details::SelectedLevel();
    if (!level || challengeIndex >= m_numChallenges) return;
    level->SetSelectedChallenge(challengeIndex);
    UIActions_Missions::SetSelectedChallengeIndex(challengeIndex);
    UpdateChallengeHolderVisibility();
    UpdateChallenge();
}

void UIMissionDetails::UpdateChallengeHolderVisibility() {
    // Needs a selected level. Both callers have tested for one before they come here.
    GameDataLevel& level = *mission_details::SelectedLevel();
    int open = 0;
    for (int i = 0; i < std::ssize(m_challengeHolders); ++i) {
        const GameDataChallenge* challenge = level.GetChallenge(i);
        const bool visible = challenge && challenge->GetUnlocked();
        // The number given is the count of open challenges so far, and the holder with the picked
        // number is drawn as selected. A hidden holder ignores it.
        m_challengeHolders[i]->SetUp(visible, open, level, open == UIActions_Missions::GetSelectedChallengeIndex());
        if (visible) ++open;
    }
}

// Does nothing without a challenge, so the panel then keeps what it showed. The description is
// filled by reference while the reward comes back as the result, because patrols and objectives
// find both in different places.
void UIMissionDetails::UpdateChallenge() {
    GameDataChallenge* challenge = mission_details::SelectedChallenge();
    if (!challenge) return;
    std::string description;
    const bool isPatrol = challenge->GetID() == "Patrol";
    SceneUtil::SetActive(m_scorePanels, !isPatrol);
    m_rescanPatrolButton->SetActive(isPatrol);
    const Reward reward = isPatrol ? ShowPatrol(*challenge, description) : ShowObjective(*challenge, description);
    ShowDescription(*challenge, std::move(description));
    ShowReward(*challenge, reward);
    ShowBonusItem(*challenge);
    // Both buttons go by the scenes alone. Fitness is shown beside them and does not lock them
    // here.
    const bool canBePlayed = mission_details::CanBePlayed(*challenge);
    m_readyButton->SetInteractable(canBePlayed);
    m_deploymentButton->SetInteractable(canBePlayed);
    ShowFitness();
    ChooseMode(*challenge);
}

void UIMissionDetails::ShowFitness() {
    GameDataChallenge* challenge = mission_details::SelectedChallenge();
    if (!challenge) return;
    // Remembered so that FollowRepairs can tell when the verdict on screen has gone out of date.
    m_knightCanWalk = GameData::GetInstance().GetPlayerData().IsStructuralIntegrityAboveMinimumAllowed();
    m_fitness->ShowFor(*challenge, mission_details::CanBePlayed(*challenge));
}

void UIMissionDetails::FollowRepairs() {
    // Only crossing the minimum redraws the verdict. Repairs that stay on one side of it change
    // nothing here, which keeps the advisor from running at each call.
    if (m_knightCanWalk != GameData::GetInstance().GetPlayerData().IsStructuralIntegrityAboveMinimumAllowed())
        ShowFitness();
}

// Copes with a challenge that has no patrol record: the threat line is then empty and the rescan
// button is locked. A patrol can be rescanned only after at least one attempt.
UIMissionDetails::Reward UIMissionDetails::ShowPatrol(GameDataChallenge& challenge, std::string& description) {
    const GameDataPatrol* patrol = challenge.AsPatrol();
    m_ObjectiveHeader->SetText(GameText::Get("STR_PATROL_MISSION"));
    m_ObjectiveInfo->SetText(
        patrol ? GameText::Format("STR_PATROL_THREAT_LEVEL", GameText::Get(patrol->GetThreatString(true))) : "");
    description = GameText::Get(challenge.GetLevel().GetDescription());
    if (UINavButton* rescan = m_rescanPatrolButton->Get<UINavButton>())
        rescan->SetInteractable(patrol && patrol->GetAttemptCount() > 0);
    // The currency stays 0, so ShowReward leaves the amount that the reward set gives.
    return {.set = "Patrol_Reward", .source = ""};
}

UIMissionDetails::Reward UIMissionDetails::ShowObjective(const GameDataChallenge& challenge, std::string& description) {
    const bool isStory = challenge.GetID() == "Story";
    // For side challenges this one key leads to the texts: STR_A would name the header,
    // STR_A_DESC_SHORT the short line and STR_A_DESC the description. The story takes its texts
    // from the challenge and the level instead.
    const std::string id = challenge.GetChallengeIdStringLocalisationId();
    if (isStory) {
        m_ObjectiveHeader->SetText(GameText::Get("STR_PRIMARY_OBJECTIVE"));
        m_ObjectiveInfo->SetText(GameText::Get(challenge.GetShortDesc()));
        description = GameText::Get(challenge.GetLevel().GetDescription());
    } else {
        m_ObjectiveHeader->SetText(Culture::ToUpper(GameText::Get(id)));
        m_ObjectiveInfo->SetText(GameText::Get(id + "_DESC_SHORT"));
        description = GameText::Get(id + "_DESC");
    }
    if (m_leaderboardPanelComponent)
        m_leaderboardPanelComponent->Refresh("LB_Missions", "challengeID",
                                             challenge.GetLevel().GetID() + "_" + challenge.GetID(),
                                             LeaderboardView::Default, true);
    // What can still be earned, with the player's VIP bonus. When nothing is left, the reward is
    // marked as not shown and ShowReward hides its whole block.
    const int currency = GameData::GetInstance().GetPlayerData().WithVIPBonus(challenge.GetAvailableCurrencyReward());
    return {.set = "Mission_StarReward",
            .source = isStory ? "Story" : "Challenge",
            .currency = currency,
            .shown = currency > 0};
}

void UIMissionDetails::ShowDescription(const GameDataChallenge& challenge, std::string description) {
    constexpr std::string_view kDefaultSpeaker = "orlena";
    constexpr float kGap = 10;  // canvas units between the portrait and the text
    const std::string& speaker = challenge.GetLevel().GetDescriptionCharacter();
    // Only the story has a speaker. For other challenges, or a speaker without a portrait, this is
    // null, and the text goes without picture, name and indent.
    const UICharacterPortrait* portrait =
        challenge.IsStory() ? UICharacterPortraits::GetInstance().FindById(speaker.empty() ? kDefaultSpeaker : speaker)
                            : nullptr;
    m_missionImage->Object().SetActive(portrait != nullptr);
    if (portrait) {
        const Vec2 size = m_missionImage->GetRect().Size();
        m_missionImage->SetSprite(portrait->m_portrait);
        // The text keeps clear of the picture by its size and the gap. A portrait of 120 by 150
        // with a tweak of -5 gives an indent of 130 by 155.
        m_missionDescription->SetIndent(size + Vec2(kGap, kGap + m_indentDescriptionTweak));
        description = fmt::format("<#FEBD06>{}:</color>\n{}", GameText::Get(portrait->m_nameStringID), description);
    } else {
        // Takes back the indent that a story shown earlier may have left on the same label.
        m_missionDescription->SetIndent({});
    }
    // Tokens are replaced last, when the speaker's name has been put in front, so those in either
    // part are found.
    m_missionDescription->SetText(GameText::ReplaceTokens(description));
}

void UIMissionDetails::ShowReward(GameDataChallenge& challenge, const Reward& reward) {
    m_starRewardRoot->SetActive(reward.shown);
    if (!reward.shown) return;
    const RewardPtr shown = GameData::GetInstance().GetRewardSystem().GetRewardInstance(
        reward.set, reward.source, mission_details::RewardLevel(challenge));
    // An amount of 0 means that the reward's own currency stands, as it does for patrols.
    if (shown && reward.currency > 0) shown->OverrideCurrencyValue(reward.currency);
    m_rewardDisplay->ShowReward(shown.get());
    m_missionRewardIdentifiedText->SetText(challenge.GetID() == "Patrol"
                                               ? GameText::Get("STR_REWARD_FOR_COMPLETION")
                                               : GameText::Format("STR_REWARD_FOR_3STAR", "<sprite=11>:"));
}

// The whole panel goes when the inventory fails the check of its hard limit. With room but no
// bonus item, the panel stays and the chance is left empty.
void UIMissionDetails::ShowBonusItem(const GameDataChallenge& challenge) {
    const bool hasRoom = GameData::GetInstance().GetInventory().UpdateAndCheckLimitStatus(Inventory::LimitStatus::Hard);
    m_bonusItemPanel->SetActive(hasRoom);
    if (!hasRoom) return;
    const RewardPtr item = challenge.GetBonusItem();
    m_bonusItemDisplay->ShowReward(item.get());
    // The drop chance is a fraction and the text takes a percentage, so 0.25 goes in as 25.
    m_bonusItemChanceText->SetText(
        item ? GameText::Format("STR_X_CHANCE_TO_ACQUIRE",
                                mission_details::ChanceInSentence(challenge.GetBonusItemDropChance() * 100))
             : "");
}

void UIMissionDetails::ChooseMode(const GameDataChallenge& challenge) {
    const bool hasScores =
        GameData::GetInstance().IsFeatureUnlocked(FeatureAccess::Leaderboards) && !challenge.IsPatrol();
    m_leaderBoardsButton->SetActive(hasScores);
    // Nobody is sent to an empty list: scores come from the server.
    const bool wantsScores =
        m_leaderboardButtonUsed ? !m_detailsMode : challenge.GetBestStars() > 0 && BackEnd::IfLoggedIn();
    m_detailsMode = !(hasScores && wantsScores);
    UpdatePanelDisplayMode();
    UpdateLeaderboardButtonState();
}

void UIMissionDetails::UpdatePanelDisplayMode() {
    m_leaderBoardRoot->SetActive(!m_detailsMode);
    m_missionDetailsRoot->SetActive(m_detailsMode);
    // The label names the side that the button leads to, not the one on view.
    m_leaderBoardsButtonText->SetText(GameText::Get(m_detailsMode ? "STR_LEADERBOARDS" : "STR_MISSION_DETAILS"));
}

void UIMissionDetails::ToggleMode() {
    // From here on ChooseMode no longer goes by stars and login.
    m_leaderboardButtonUsed = true;
    m_detailsMode = !m_detailsMode;
    UpdatePanelDisplayMode();
}

void UIMissionDetails::UpdateLeaderboardButtonState() {
    if (!m_leaderboardButtonComponent) m_leaderboardButtonComponent = m_leaderBoardsButton->Get<UINavButton>();
    if (!m_leaderboardButtonComponent) return;
    // While the scores are open the button stays usable even without a login, or the player could
    // not get back to the briefing.
    const bool interactable = !m_detailsMode || BackEnd::IfLoggedIn();
    if (m_leaderboardButtonComponent->IsInteractable() != interactable)
        m_leaderboardButtonComponent->SetInteractable(interactable);
}

void UIMissionDetails::OpenConfirmRescanPatrolDialog() { UIActions::RequestDialog(m_rescanPatrolConfirmDialog); }
