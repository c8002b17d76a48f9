/*
 * Shows one quest slot and takes the player to where its quest can be done. Init hands over the
 * slot, Refresh chooses between a message and the quest, and OnFrame refreshes when the slot no
 * longer matches the quest and completion last shown. The helpers in quest_panel turn the type of
 * a quest into a Place, which GoToCampaign opens or picks out on the map. The stored quest is the
 * one on display, so the way to its screen fits what the player sees even while a refresh is held
 * back.
 */
#include "game/screens/mission/UIQuestPanel.h"

#include "engine/canvas/Image.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/runtime/ZRInternet.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataChapter.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/items/crafting/WargearAdvisor.h"
#include "game/liveops/quests/ProgressQuests.h"
#include "game/liveops/quests/QuestSlot.h"
#include "game/screens/knight/forge/UIScreen_Crafting.h"
#include "game/screens/knight/loot/UIScreen_OpenSalvage.h"
#include "game/screens/mission/map/UIScreen_CampaignMap.h"
#include "game/screens/mission/rewards/UIRewardView.h"
#include "game/services/platform/UIActions_GameServices.h"
#include "game/services/platform/ZRFacebook.h"
#include "game/shell/FrontEnd.h"
#include "game/shell/frontend/UIHubScreens.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/actions/UIActions_Missions.h"
#include "game/ui/screens/ZRUIScreenButton.h"

namespace quest_panel {

// Used for levels and challenges alike. It cannot be 0, which is a real challenge index.
constexpr int kNone = -1;

// Where a quest can be done: a mission whose details are opened, or one that is only picked out on the map.
struct Place {
    int mission = kNone;  // a level index; none is the map itself
    bool opensDetails = true;
    int challenge = kNone;  // on which they open; none leaves it to them
};

// The level is looked up first, so an index without a level ends here before its chapter is asked
// for. A mission is open only if both its chapter and the level itself are unlocked.
bool IsOpen(const GameData& data, int level) {
    return data.GetLevel(level) && GameDataUnlocking::GetChapterUnlocked(data.GetChapterIndexFromLevel(level)) &&
           GameDataUnlocking::GetLevelUnlocked(level);
}

// A challenge that is absent or still locked gives kNone, which leaves the choice to the mission's
// details.
int OpenChallengeOf(const QuestTypeMission& quest) {
    const GameDataChallenge* challenge = quest.FindChallenge();
    return challenge && challenge->GetUnlocked() ? challenge->GetLevel().GetChallengeIndex(challenge->GetID()) : kNone;
}

Place PlaceOf(const GameData& data, const QuestTypeMission& quest) {
    const bool isPatrol = quest.GetQuestEvent() == EQuestEvent::PatrolMission;
    // A quest that counts challenges goes to a random challenge and the mission that challenge
    // belongs to. If none is found, it falls through to the suggestion below.
    if (quest.CountMissions() && quest.GetQuestEvent() == EQuestEvent::MissionChallenge) {
        if (const GameDataChallenge* objective = QuestTypeMission::FindRandomChallenge()) {
            const GameDataLevel& level = objective->GetLevel();
            return {.mission = data.GetLevelIndexByID(level.GetID()),
                    .challenge = level.GetChallengeIndex(objective->GetID())};
        }
    }
    // A quest that counts missions gets a suggested one, while any other is led to the mission
    // whose ID it carries.
    const int mission =
        quest.CountMissions() ? data.SuggestMission(isPatrol, !isPatrol) : data.GetLevelIndexByID(quest.GetMissionID());
    // A mission that is not open yet keeps its index but not its details, so it is only picked out
    // on the map.
    if (!isPatrol) return {mission, IsOpen(data, mission), OpenChallengeOf(quest)};
    if (GameDataUnlocking::GetLevelUnlocked(mission)) return {mission};
    // The wanted patrol is locked, so the first patrol slot is picked out instead, without
    // details. With no slots at all the map opens on its own.
    const std::vector<int>& slots = data.GetPatrols().GetLevelIndices();
    return {slots.empty() ? kNone : slots.front(), false};
}

int MissionAgainst(const GameData& data, GameData::EnemyKinds enemies) {
    return data.SuggestMission(false, true, enemies);
}

// Tries the quest's type against one kind after another, and the first that fits decides. The call
// for a QuestTypeMission picks the overload above, so it does not recurse.
Place PlaceOf(const GameData& data, const QuestTypeBase& quest) {
    if (dynamic_cast<const QuestTypeProgressCounter*>(&quest) || dynamic_cast<const QuestTypeEventCounter*>(&quest)) {
        // A mission not yet played comes first. Only when there is none left does the wider
        // suggestion, with both flags set, take over.
        const int unplayed = data.SuggestUnplayedMissionIndex();
        return {unplayed != kNone ? unplayed : data.SuggestMission(true, true)};
    }
    if (const auto* missions = dynamic_cast<const QuestTypeMission*>(&quest)) return PlaceOf(data, *missions);
    if (const auto* faction = dynamic_cast<const QuestTypeKillFaction*>(&quest)) {
        if (faction->GetFaction() == "Ulvek") return {MissionAgainst(data, {.ulveks = true})};
        if (faction->GetFaction() == "Zovov") return {MissionAgainst(data, {.zovov = true})};
        // A faction without a search of its own leads to the bare map.
        return {};
    }
    if (const auto* kills = dynamic_cast<const QuestTypeKill*>(&quest)) {
        if (kills->GetType() != QuestTypeKill::EType::Melee)
            return {MissionAgainst(data, {.vehicles = kills->GetType() == QuestTypeKill::EType::Vehicle})};
        // A place has its duels in the story, and hardly any in its further tasks.
        return {.mission = MissionAgainst(data, {.meleeEnemies = true}), .challenge = 0};
    }
    if (const auto* weapon = dynamic_cast<const QuestTypeKillWithSpecificWeapon*>(&quest))
        return {data.SuggestMissionWithPreferredItem(weapon->GetWeaponSubType())};
    return {};
}

}  // namespace quest_panel

void UIQuestPanel::Describe(Fields<UIQuestPanel>& f) {
    f.Base<Component>();
    FIELD(m_inactiveLayout).Required();
    FIELD(m_activeLayout).Required();
    FIELD(m_questCompletedGroup).Required();
    FIELD(m_questProgressGroup).Required();
    FIELD(m_inactiveInfo).Required();
    FIELD(m_questTitle).Required();
    FIELD(m_questTimer).Required();
    FIELD(m_questProgress).Required();
    FIELD(m_questDescription).Required();
    FIELD(m_rewardInfo);
    FIELD(m_questProgressBar).Required();
    FIELD(m_reward).Required();
    FIELD(m_debugSkipButton).Required();
    FIELD(m_collectButton).Required();
    FIELD(m_goToButton).Required();
    FIELD(m_goToLabel).Required();
    FIELD(m_separator);
    OPERATION(CollectReward);
    OPERATION(GoToScreen);
    OPERATION(CheatSkip);
}

void UIQuestPanel::Init(std::shared_ptr<QuestSlot> slot) {
    m_slot = std::move(slot);
    Refresh();
}

void UIQuestPanel::Refresh() {
    if (!m_slot) return;
    // The snapshot is taken before the early returns, so a locked or empty slot also counts as
    // shown and OnFrame does not refresh it over and over.
    m_quest = m_slot->GetQuest();
    m_shownCompleted = m_slot->IsCompleted();
    for (TextLabel* title : m_questTitle) title->SetText(m_slot->GetTitle());
    // The lock is tested before the quest, so a locked slot shows its own message even if it holds
    // a quest.
    if (!m_slot->IsUnlocked()) return ShowMessage(m_slot->GetLockedMessage());
    if (!m_quest) return ShowMessage(m_slot->GetNoQuestMessage());
    ShowQuest();
}

void UIQuestPanel::ShowMessage(const std::string& message) {
    m_activeLayout->SetActive(false);
    m_inactiveLayout->SetActive(true);
    m_inactiveInfo->SetText(message);
    ShowButtons(false);
}

void UIQuestPanel::ShowQuest() {
    const bool completed = m_slot->IsCompleted();
    m_activeLayout->SetActive(true);
    m_inactiveLayout->SetActive(false);
    m_questDescription->SetText(m_quest->GetFormattedDescription());
    ShowButtons(completed);
    m_questCompletedGroup->SetActive(completed);
    m_questProgressGroup->SetActive(!completed);
    // A completed quest has nothing left to run out, so its timer is hidden even if the slot uses
    // one.
    m_questTimer->Object().SetActive(m_slot->UsesTimer() && !completed);
    RefreshTimers();
    if (!completed) {
        m_questProgress->SetText(m_quest->GetFormattedProgress());
        m_questProgressBar->SetFillAmount(m_quest->GetProgressBarValue());
        RefreshGoToButton();
    }
    m_reward->ShowReward(m_slot->GetReward().get());
    m_goToLabel->SetText(m_quest->GetGoToString());
}

void UIQuestPanel::RefreshGoToButton() {
    // A quest that needs no connection keeps the button usable. For the others it follows the
    // connection, and comes back by itself once that does.
    const bool leadsOn = !m_quest->IsRequiresInternetConnection() || ZRInternet::IsConnected();
    // This runs on each frame while the quest is unfinished, so the button is touched only when
    // its state differs.
    if (m_goToButton->InteractableFlag() != leadsOn) m_goToButton->SetInteractable(leadsOn);
}

void UIQuestPanel::ShowButtons(bool collect) {
    m_debugSkipButton->SetActive(false);
    m_collectButton->SetActive(collect);
}

void UIQuestPanel::ShowSeparator() { SceneUtil::SetActive(m_separator, true); }
void UIQuestPanel::HideSeparator() { SceneUtil::SetActive(m_separator, false); }

void UIQuestPanel::OnFrame(float) {
    if (!m_slot) return;
    RefreshTimers();
    if (m_quest && !m_shownCompleted) RefreshGoToButton();
    UIScreen_Quests* screen = UIScreen_Quests::GetInstance();
    // The quest is compared by pointer, so a new quest object counts as a change even if it reads
    // the same as the last.
    const bool changed = m_quest != m_slot->GetQuest() || m_shownCompleted != m_slot->IsCompleted();
    // During a fade of the quest screen the change is left alone. The snapshot stays old
    // meanwhile, so the same comparison finds it again once the fade is over.
    if (changed && !(screen && screen->IsFading())) Refresh();
    if (m_justSkipped <= 0) return;
    --m_justSkipped;
    Refresh();
}

void UIQuestPanel::RefreshTimers() {
    // A locked slot keeps the message that Refresh gave it, which the text for a missing quest
    // must not replace.
    if (!m_slot->IsUnlocked()) return;
    // Without a quest the message is fetched anew on each frame, so wording that changes with time
    // stays current.
    if (!m_quest) return m_inactiveInfo->SetText(m_slot->GetNoQuestMessage());
    if (m_slot->UsesTimer() && !m_slot->IsCompleted()) m_questTimer->SetText(m_slot->GetTimerString());
}

void UIQuestPanel::CollectReward() {
    if (!m_slot) return;
    // The slot pays out before the save is requested, so the request comes after the reward and
    // not ahead of it.
    m_slot->CollectReward();
    UIScreen_OpenSalvage::EnterSalvageScreen();
    GameData::GetInstance().RequestSaveGame();
}

void UIQuestPanel::CheatSkip() {
    constexpr int kFramesUntilTheQuestSystemHasSeenIt = 2;
    if (!m_slot) return;
    m_slot->CheatSkip();
    // OnFrame counts this down, so two more refreshes follow the one below, as it goes from 2 to 1
    // and from 1 to 0.
    m_justSkipped = kFramesUntilTheQuestSystemHasSeenIt;
    Refresh();
    GameData::GetInstance().RequestSaveGame();
}

void UIQuestPanel::GoToScreen() {
    // An empty slot still leads somewhere: GoToCampaign copes with a missing quest and opens the
    // map.
    if (!m_quest) return GoToCampaign();
    using enum QuestTypeBase::EScreen;
    switch (m_quest->GetScreen()) {
    case Campaign: return GoToCampaign();
    case Crafting: return GoToCraftingScreen();
    case Wargear: return UIActions::GoToScreen("Wargear");
    case Settings: return UIActions::GoToScreen("Settings");
    case Codex: return UIActions::GoToScreen("Codex");
    case Customisation: return UIActions::GoToScreen("Customise");
    case PeriodicChallenge: return UIActions::GoToScreenWithInventoryLimitCheck("EventsOverview");
    case ViewKnight: return UIActions::GoToScreen("ViewKnight");
    case FacebookConnect:
    case FacebookInvite: return GoToSocialNetwork();
    case None:
    case Count: return;
    }
}

void UIQuestPanel::GoToSocialNetwork() {
    // Inviting needs a login. Whoever lacks one is sent to the login below, even for an invitation
    // quest.
    if (m_quest->GetScreen() == QuestTypeBase::EScreen::FacebookInvite && ZRFacebook::IsLoggedIn())
        return ZRFacebook::InviteFriends();
    UIActions_GameServices::ConfigureFacebookLogin();
}

void UIQuestPanel::GoToCraftingScreen() {
    auto quest = std::dynamic_pointer_cast<const QuestTypeCrafting>(m_quest);
    // The cast gives null for a quest of another kind and for no quest at all, and then nothing
    // happens.
    if (!quest) return;
    UIActions::SetWargearScreenMode(WargearScreenMode::Normal);
    // Before the first lesson nothing could be chosen, and only this way leads into it.
    if (!GameDataUnlocking::IsFullCraftingAvailable()) return UIActions::GoToCraftingScreen();
    UIActions_Missions::SelectNoChallenge();
    UIScreen_Crafting::SetEntryMode(CraftingScreenMode::Crafting, ItemSlot::None);
    // The advisor reads the item type here, before the next line moves the pointer away and leaves
    // it null.
    if (FrontEnd* host = FrontEnd::GetInstance()) host->GetWargearAdvisor().SetUpForQuest(quest->GetItemSubType());
    UIScreen_Crafting::SetDoingQuestCrafting(std::move(quest));
    UIActions::GoToScreen("Crafting");
}

void UIQuestPanel::GoToCampaign() {
    const GameData& data = GameData::GetInstance();
    // Three outcomes follow. An open mission goes straight to its details, a mission without
    // details is selected before the map opens, and kNone selects nothing.
    const quest_panel::Place place = m_quest ? quest_panel::PlaceOf(data, *m_quest) : quest_panel::Place();
    if (place.mission != quest_panel::kNone && place.opensDetails)
        return UIScreen_CampaignMap::GoToMissionDetails(place.mission, place.challenge);
    if (const GameDataLevel* level = data.GetLevel(place.mission))
        UIScreen_CampaignMap::SelectMissionBeforeEnter(level->GetID(), false, false);  // which turns to its page
    UIActions::GoToScreen("CampaignMap");
}
