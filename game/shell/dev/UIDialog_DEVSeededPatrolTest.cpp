#include "game/shell/dev/UIDialog_DEVSeededPatrolTest.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/data/Fields.h"
#include "game/foundation/data/Invariant.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataChapter.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/records/GameDataPatrol.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/online/facade/BackEnd.h"
#include "game/shell/FrontEnd.h"
#include "game/shell/dev/DevLabel.h"
#include "game/shell/dev/DeveloperMode.h"
#include "game/shell/widgets/DeviceKeyboard.h"
#include "game/ui/actions/UIActions_Missions.h"

namespace seeded_patrol {

std::string TextOf(const TextLabel* label) { return label ? label->Text() : ""; }

std::vector<std::string> CampaignInOrder() {
    const GameData& data = GameData::GetInstance();
    std::vector<std::string> ids;
    for (int chapter = 0; chapter < data.GetNumChapters(); ++chapter)
        for (int position = 0; position < data.GetChapter(chapter).GetNumLevels(); ++position)
            ids.push_back(data.GetChapter(chapter).GetLevelID(position));
    return ids;
}

void BeginEvent(std::shared_ptr<const PeriodicChallengeData> reply) {
    if (!reply || !FrontEnd::GetInstance()) return;
    GameData& data = GameData::GetInstance();
    const auto event = std::make_shared<GameDataPeriodicChallengeBase>();
    event->Init(std::move(reply));
    if (!data.BeginPeriodicChallenge(event)) return;
    data.SetPeriodicChallengeTestSeed(event->Seed());
    FrontEnd::GetInstance()->ExitFE();
}

}  // namespace seeded_patrol

void UIDialog_DEVSeededPatrolTest::Describe(Fields<UIDialog_DEVSeededPatrolTest>& f) {
    f.Base<ZRUIDefaultDialog>();
    FIELD(m_selectedPatrolEnv);
    FIELD(m_patrolEnvText);
    FIELD(m_SeedDisplayText);
    FIELD(m_PeriodicChallengeIDDisplayText);
    FIELD(m_ProgressionLevelText);
    FIELD(m_selectedProgressionLevel);
    FIELD(m_patrolModeBtnText);
    FIELD(m_ePatrolMode);
    FIELD(m_normalPatrolVisibleItems);
    FIELD(m_PeriodicChallengeVisibleItems);
    OPERATION(OpenTextEntry);
    OPERATION(SwitchPatrolEnv);
    OPERATION(SwitchBetweenPatrolModes);
    OPERATION(DecreaseProgressionLevel);
    OPERATION(IncreaseProgressionLevel);
    OPERATION(StartSeededPatrolBtnPressed);
}

std::string UIDialog_DEVSeededPatrolTest::GetPatrolLevelName(EPatrolEnv env) {
    const std::string_view name = EnumName(env);
    return name.empty() ? "" : fmt::format("[{}Patrol]", name);
}

void UIDialog_DEVSeededPatrolTest::Open() {
    if (DeveloperMode::IsOn()) ZRUIDefaultDialog::Open();
}

void UIDialog_DEVSeededPatrolTest::OnCreated() {
    WriteLabel(m_SeedDisplayText, "Select Seed");
    WriteLabel(m_PeriodicChallengeIDDisplayText, "Select PC ID");
    SetProgressionLevel(m_selectedProgressionLevel);
    ShowChoices();
}

void UIDialog_DEVSeededPatrolTest::OnFrame(float dt) {
    ZRUIDefaultDialog::OnFrame(dt);
    if (!m_kb || m_kb->IsOpen()) return;
    TextLabel* edited = m_editingSeed ? m_SeedDisplayText : m_PeriodicChallengeIDDisplayText;
    if ((m_kb->IsDone() || !m_kb->Text().empty()) && edited) edited->SetPlainText(m_kb->Text());
    m_kb->Close();
    m_kb = nullptr;
}

void UIDialog_DEVSeededPatrolTest::OpenTextEntry(std::string_view field) {
    m_editingSeed = field == "seed";
    m_kb = &DeviceKeyboard::Open("", m_editingSeed ? "Enter Seed..." : "Enter PC ID");
}

void UIDialog_DEVSeededPatrolTest::SwitchPatrolEnv() {
    const bool last = m_selectedPatrolEnv == EPatrolEnv::FD;
    m_selectedPatrolEnv = last ? EPatrolEnv::RS : static_cast<EPatrolEnv>(static_cast<int>(m_selectedPatrolEnv) + 1);
    ShowChoices();
}

void UIDialog_DEVSeededPatrolTest::SwitchBetweenPatrolModes() {
    m_ePatrolMode = m_ePatrolMode == EPatrolMode::Normal ? EPatrolMode::PeriodicChallenge : EPatrolMode::Normal;
    ShowChoices();
}

void UIDialog_DEVSeededPatrolTest::ShowChoices() {
    WriteLabel(m_patrolEnvText, fmt::format("Env: {}", EnumName(m_selectedPatrolEnv)));
    WriteLabel(m_patrolModeBtnText, std::string(EnumName(m_ePatrolMode)));
    SceneUtil::SetActive(m_normalPatrolVisibleItems, m_ePatrolMode == EPatrolMode::Normal);
    SceneUtil::SetActive(m_PeriodicChallengeVisibleItems, m_ePatrolMode == EPatrolMode::PeriodicChallenge);
}

void UIDialog_DEVSeededPatrolTest::SetProgressionLevel(int position) {
    const std::vector<std::string> ids = seeded_patrol::CampaignInOrder();
    if (ids.empty()) return;
    m_selectedProgressionLevel = std::clamp(position, 0, static_cast<int>(ids.size()) - 1);
    WriteLabel(m_ProgressionLevelText, ids[m_selectedProgressionLevel]);
}

void UIDialog_DEVSeededPatrolTest::StartSeededPatrolBtnPressed() {
    const std::optional<int> seed = Invariant::ParseInt(seeded_patrol::TextOf(m_SeedDisplayText));
    if (!seed) return;
    m_ePatrolMode == EPatrolMode::Normal ? StartPatrol(*seed) : StartEvent(*seed);
    Close();
}

void UIDialog_DEVSeededPatrolTest::StartPatrol(int seed) const {
    GameData& data = GameData::GetInstance();
    GameDataLevel* level = data.GetLevelByID("PL01");
    if (!level || !level->GetPatrol() || !FrontEnd::GetInstance()) return;
    UIActions_Missions::SetCurrentMission(data.GetLevelIndexByID(level->GetID()));
    UIActions_Missions::SetSelectedChallengeIndex(0);
    UIActions_Missions::EnterMission();
    // That passes over a patrol which the player has yet to open.
    data.SetSelectedLevel(level);
    data.SetSelectedChallenge(level->GetPatrol());
    level->OverrideEnvironment(GetPatrolLevelName(m_selectedPatrolEnv));
    level->GetPatrol()->SetDebugPatrolValues(seed, EnumName(m_selectedPatrolEnv),
                                             seeded_patrol::TextOf(m_ProgressionLevelText));
    FrontEnd::GetInstance()->ExitFE();
}

void UIDialog_DEVSeededPatrolTest::StartEvent(int seed) const {
    if (BackEnd* backEnd = BackEnd::GetInstance())
        backEnd->GetPCStateForSpecificDate(seeded_patrol::TextOf(m_PeriodicChallengeIDDisplayText), seed,
                                           seeded_patrol::BeginEvent);
}
