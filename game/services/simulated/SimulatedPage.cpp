#include "game/services/simulated/SimulatedPage.h"

#include <algorithm>

#include "engine/canvas/LayoutElements.h"
#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Template.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/shell/Global.h"
#include "game/ui/screens/UINavButton.h"

void SimulatedPage::Describe(Fields<SimulatedPage>& f) {
    f.Base<Component>();
    FIELD(m_title).Required();
    FIELD(m_message).Required();
    FIELD(m_notice).Required();
    FIELD(m_body).Required();
    FIELD(m_list).Required();
    FIELD(m_rows).Required();
    FIELD(m_mainButton).Required();
    FIELD(m_otherButton).Required();
    FIELD(m_backButton).Required();
    OPERATION(ChooseMain);
    OPERATION(ChooseOther);
    OPERATION(ChooseBack);
}

SimulatedPage& SimulatedPage::Open(Contents contents) {
    const std::vector<SimulatedPage*> below = Scenes::FindAll<SimulatedPage>();
    SceneObject& object = Template::Find("services/SimulatedPage")->Copy();
    object.KeepAcrossScenes();
    auto& page = *object.Get<SimulatedPage>();
    for (SimulatedPage* other : below)
        if (!other->m_above) other->m_above = &page;
    page.SetUp(std::move(contents));
    return page;
}

void SimulatedPage::SetUp(Contents contents) {
    m_contents = std::move(contents);
    m_title->SetText(m_contents.title);
    m_message->SetText(m_contents.message);
    m_message->Object().SetActive(!m_contents.message.empty());
    m_notice->SetText(m_contents.notice.empty() ? GameText::Get("STR_SIMULATED") : m_contents.notice);
    const auto setUpButton = [](UINavButton& button, const Choice& choice) {
        button.Object().SetActive(!choice.caption.empty());
        if (button.m_textLabel) button.m_textLabel->SetText(choice.caption);
    };
    setUpButton(*m_mainButton, m_contents.main);
    setUpButton(*m_otherButton, m_contents.other);
    setUpButton(*m_backButton, m_contents.back);
}

SimulatedPageRow& SimulatedPage::AddRow(const SimulatedPageRow::Contents& contents) {
    m_list->SetActive(true);
    auto& row = *Template::Find("services/SimulatedPageRow")->Copy({.parent = m_rows}).Get<SimulatedPageRow>();
    row.Show(contents);
    constexpr float kRowStep = 124, kMostHeight = 508;  // canvas units; more is scrolled to
    m_list->Get<LayoutElement>()->SetPreferredHeight(
        std::min(kMostHeight, kRowStep * static_cast<float>(m_rows->ChildCount())));
    return row;
}

void SimulatedPage::OnFrame(float) {
    if (m_above || !Global::BackButtonPressed()) return;
    Global::UseUpBackButton();
    ChooseBack();
}

void SimulatedPage::Choose(const Choice& choice) {
    const std::function<void()> onChosen = choice.onChosen;
    Object().DestroyNow();
    if (onChosen) onChosen();
}
