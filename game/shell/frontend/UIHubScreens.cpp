#include "game/shell/frontend/UIHubScreens.h"

#include "engine/core/PerRun.h"
#include "engine/data/Fields.h"
#include "engine/input/Selection.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/TextLabel.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/ScrollArea.h"
#include "game/foundation/data/ZRXmlResources.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/text/Culture.h"
#include "game/foundation/text/ZRTextStringID.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/GameDataSettings.h"
#include "game/items/PlayerStats.h"
#include "game/liveops/guidance/NewsData.h"
#include "game/liveops/quests/QuestSystem.h"
#include "game/liveops/quests/QuestsNPC.h"
#include "game/online/server/GameServerNotice.h"
#include "game/screens/knight/loot/UIScreen_OpenSalvage.h"
#include "game/screens/mission/UIQuestPanel.h"
#include "game/shell/FrontEnd.h"
#include "game/ui/widgets/ZRUICreditsScroll.h"
#include "game/ui/widgets/ZRUICustomLayout.h"

namespace hub_screens {

struct WebPage {
    std::string s_url;
};

void Greet(QuestsNPC& quartermaster) {
    const bool anyDone = GameData::GetInstance().GetQuestSystem().GetNumCompletedQuests() > 0;
    quartermaster.PlayAnimation(anyDone ? QuestsNPC::EAnimation::Celebrate : QuestsNPC::EAnimation::Idle);
}

}  // namespace hub_screens

void UIScreen_Quests::Describe(Fields<UIScreen_Quests>& f) {
    f.Base<UIFrontEndScreen>();
    FIELD(m_questPanelTemplate);
}

void UIScreen_Quests::BeginEnter() {
    GameData::GetInstance().GetPlayerData().RecalcStats();
    QuestsNPC* giver = FindQuestGiver();
    if (giver && giver->Object().IsActive()) hub_screens::Greet(*giver);  // while the crates still cover her
    UIFrontEndScreen::BeginEnter();
}

void UIScreen_Quests::Enter() {
    if (m_questPanelTemplate) ShowPanels();
    QuestsNPC* giver = FindQuestGiver();
    if (giver && !giver->Object().IsActive()) {
        giver->Object().SetActive(true);
        hub_screens::Greet(*giver);
    }
    UIFrontEndScreen::Enter();
}

// On any other page she would stand in front of the knight.
void UIScreen_Quests::Exit() {
    UIFrontEndScreen::Exit();
    if (UIScreen_OpenSalvage::IsNext()) return;
    if (QuestsNPC* giver = FindQuestGiver()) giver->Object().SetActive(false);
}

QuestsNPC* UIScreen_Quests::FindQuestGiver() {
    const FrontEnd* host = FrontEnd::GetInstance();
    return host ? host->GetQuestsNPC() : nullptr;
}

void UIScreen_Quests::ShowPanels() {
    const std::vector<std::shared_ptr<QuestSlot>>& slots = GameData::GetInstance().GetQuestSystem().GetQuestSlots();
    m_questPanelTemplate->Object().SetActive(false);
    while (m_questPanels.size() < slots.size())
        m_questPanels.push_back(&CopyOf(*m_questPanelTemplate, {.parent = m_questPanelTemplate->Object().Parent()}));
    for (size_t i = 0; i < m_questPanels.size(); ++i) {
        if (i < slots.size()) m_questPanels[i]->Init(slots[i]);
        m_questPanels[i]->Object().SetActive(i < slots.size());
    }
    if (!m_questPanels.empty()) m_questPanels.back()->HideSeparator();
}

void UIScreen_Quests::OnApplicationResumed() {
    for (UIQuestPanel* panel : m_questPanels) panel->Refresh();
}

void UIScreen_Profile::Describe(Fields<UIScreen_Profile>& f) {
    f.Base<UIFrontEndScreen>();
    FIELD(m_values1);
    FIELD(m_values2);
    FIELD(m_gearScoreText);
}

void UIScreen_Profile::Enter() {
    GameDataPlayer& player = GameData::GetInstance().GetPlayerData();
    player.RecalcStats();
    if (m_gearScoreText) m_gearScoreText->SetText(std::to_string(player.GetGearScore()));
    const PlayerStats& stats = player.GetStats();
    if (m_values1)
        m_values1->SetText(Culture::Format("{0:n0}\n{1:n0}\n{2:n0}\n{3:n0}", stats.m_iItemToughness,
                                           stats.m_iItemStrength, stats.m_iItemCritChance, stats.m_iItemCritDamage));
    UIFrontEndScreen::Enter();
}

void UIScreen_News::Describe(Fields<UIScreen_News>& f) {
    f.Base<UIFrontEndScreen>();
    FIELD(m_customLayoutContainer);
    FIELD(m_shownWithoutNews);
    FIELD(m_nextButton);
    FIELD(m_prevButton);
    OPERATION(NextButtonPressed);
    OPERATION(PreviousButtonPressed);
    OPERATION(ActionButtonPressed);
}

void UIScreen_News::Enter() {
    m_newsData = ZRXmlResources::Instance().Find<NewsData>("NewsData");
    m_newsIndex = 0;
    SceneUtil::SetActive(m_shownWithoutNews, PageCount() == 0);
    for (Button* button : {m_prevButton, m_nextButton})
        if (button) button->Object().SetActive(PageCount() > 0);
    TurnTo(0);
    UIFrontEndScreen::Enter();
}

int UIScreen_News::PageCount() const { return m_newsData ? static_cast<int>(m_newsData->NewsSceneList.size()) : 0; }

void UIScreen_News::TurnTo(int index) {
    if (index < 0 || index >= PageCount()) return;
    m_newsIndex = index;
    const NewsScene& page = m_newsData->NewsSceneList[index];
    if (m_customLayoutContainer) {
        m_customLayoutContainer->Open(page.CustomScene);
        if (auto* layout = dynamic_cast<ZRUICustomLayoutWithButton*>(m_customLayoutContainer->GetCurrentLayout()))
            layout->SetButtonActive(page.HasAction(), page.ButtonWidth);
    }
    const bool isSteered = Selection::IsMarked();
    if (m_prevButton) m_prevButton->SetInteractable(index > 0);
    if (m_nextButton) m_nextButton->SetInteractable(index < PageCount() - 1);
    // At either end the keys go on with the other arrow, and not with the page's own button, which leads away.
    Button* other = index > 0 ? m_prevButton : m_nextButton;
    if (isSteered && !Selection::Current() && other) other->Select();

    GameData& data = GameData::GetInstance();
    if (page.Index <= data.GetSettings().NewsIndexRead) return;
    data.GetSettings().NewsIndexRead = page.Index;
    data.RequestSaveGame();
}

void UIScreen_News::ActionButtonPressed() {
    if (m_newsIndex < PageCount()) m_newsData->NewsSceneList[m_newsIndex].DoAction();
}

void UIScreen_Credits::Describe(Fields<UIScreen_Credits>& f) {
    f.Base<UIFrontEndScreen>();
    FIELD(m_creditsScroll);
}

void UIScreen_Credits::Enter() {
    UIFrontEndScreen::Enter();
    if (m_creditsScroll) m_creditsScroll->Reset();
}

void UIScreen_WebPage::Describe(Fields<UIScreen_WebPage>& f) {
    f.Base<UIFrontEndScreen>();
    FIELD(m_displayText);
    OPERATION(ShowPage);
}

void UIScreen_WebPage::ProvideURL(std::string url) { PerRun<hub_screens::WebPage>().s_url = std::move(url); }

void UIScreen_WebPage::ShowPage(std::string_view textID) {
    ZRTextStringID* source = m_displayText ? m_displayText->Object().Get<ZRTextStringID>() : nullptr;
    if (!source) return;
    source->SetStringID(textID == "STR_PRIVACY_TEXT" ? GameServerNotice::PrivacyTextID() : textID);
    source->RefreshTextFromStringID();
    if (ScrollArea* scroll = m_displayText->Object().GetAbove<ScrollArea>()) scroll->SetVerticalPosition(1);
}

void UIScreen_UpdateInfo::Describe(Fields<UIScreen_UpdateInfo>& f) { f.Base<UIFrontEndScreen>(); }
