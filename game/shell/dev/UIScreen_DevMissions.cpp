/*
 * Fills a list with the enabled levels and starts the chosen one. Enter gives each level an entry
 * copied from a template and binds it through Init; Refresh then shows the level with one of its
 * challenges. CycleChallenges moves to the next challenge, and Pressed stores the selection in
 * GameData before leaving the front end.
 */
#include "game/shell/dev/UIScreen_DevMissions.h"

#include <fmt/format.h>

#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/shell/FrontEnd.h"
#include "game/shell/dev/DevLabel.h"
#include "game/ui/screens/ZRUIScreenManager.h"

void LevelListEntry::Describe(Fields<LevelListEntry>& f) {
    f.Base<Component>();
    FIELD(m_IDLabel);
    FIELD(m_NameLabel);
    FIELD(m_ChalIDLabel);
    FIELD(m_ChalNameLabel);
    FIELD(m_ChalDescLabel);
    FIELD(m_ChalButtonLabel);
    FIELD(m_EnemyLevelLabel);
    FIELD(m_totalScoreLabel);
    FIELD(m_stars);
    OPERATION(CycleChallenges);
    OPERATION(Pressed);
}

void LevelListEntry::Init(GameDataLevel& level) {
    m_Level = &level;
    m_iChallenge = 0;
    Refresh();
}

// Looks the challenge up again from the current index. If the level has none there, the challenge
// labels are left untouched, and CycleChallenges and Pressed do nothing.
void LevelListEntry::Refresh() {
    WriteLabel(m_IDLabel, m_Level->GetID());
    WriteLabel(m_NameLabel, m_Level->GetMissionTitle());
    m_Challenge = m_Level->GetChallenge(m_iChallenge);
    if (!m_Challenge) return;

    WriteLabel(m_ChalIDLabel, m_Challenge->GetID());
    WriteLabel(m_ChalNameLabel, GameText::Get(m_Challenge->GetName()));
    WriteLabel(m_ChalDescLabel, GameText::Get(m_Challenge->GetShortDesc()));
    WriteLabel(m_EnemyLevelLabel, fmt::format("Lvl {}", m_Challenge->GetEnemyLevel()));
    WriteLabel(m_ChalButtonLabel, fmt::format("{} / {}", m_iChallenge + 1, m_Level->GetNumChallenges()));
    WriteLabel(m_totalScoreLabel, Culture::Format("{0:n0}", m_Challenge->GetBestScore()));
    // With a best result of 2 stars, stars 0 and 1 are shown and star 2 is hidden.
    for (int star = 0; star < std::ssize(m_stars); ++star)
        SceneUtil::SetActive(m_stars[star], star < m_Challenge->GetBestStars());
}

void LevelListEntry::CycleChallenges() {
    if (!m_Challenge) return;
    // Wraps round: with 3 challenges, index 2 is followed by 0.
    m_iChallenge = (m_iChallenge + 1) % m_Level->GetNumChallenges();
    Refresh();
}

void LevelListEntry::Pressed() {
    if (!m_Challenge || !FrontEnd::GetInstance()) return;
    GameData& data = GameData::GetInstance();
    data.SetSelectedLevel(m_Level);
    data.SetSelectedChallenge(m_Challenge);
    // Comes after the selection is set, since the items depend on the current challenge.
    if (data.AutoLoadoutEnabled) data.ForceEquipRecommendedItemsForCurrentChallenge();
    FrontEnd::GetInstance()->ExitFE();
}

void UIScreen_DevMissions::Describe(Fields<UIScreen_DevMissions>& f) {
    f.Base<UIScreen>();
    FIELD(m_LevelListEntryTemplate);
    OPERATION(BackButtonPressed);
    OPERATION(EquipmentButtonPressed);
}

void UIScreen_DevMissions::BeginEnter() {
    if (FrontEnd* frontEnd = FrontEnd::GetInstance()) frontEnd->ChangeCamera("Default", false);
}

void UIScreen_DevMissions::Enter() {
    if (!m_LevelListEntryTemplate) return;
    size_t shown = 0;
    for (const auto& level : GameData::GetInstance().GetLevels()) {
        if (!level->GetEnabled()) continue;
        // A new copy is made only when the existing entries run out, so entering again reuses the
        // earlier ones.
        if (shown == m_LevelEntries.size())
            m_LevelEntries.emplace_back(
                &CopyOf(*m_LevelListEntryTemplate, {.parent = m_LevelListEntryTemplate->Object().Parent()}));
        LevelListEntry& entry = *m_LevelEntries[shown++];
        entry.Init(*level);
        entry.Object().SetName(level->GetID());
        // The template is hidden, so its copy has to be switched on.
        entry.Object().SetActive(true);
    }
}

void UIScreen_DevMissions::BackButtonPressed() { ZRUIScreenManager::GoBackToScreen("DevMenu"); }
