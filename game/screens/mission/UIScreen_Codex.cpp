/*
 * Builds the tree of unlocked codex entries as rows on Enter, shows the page of the selected row,
 * and removes the rows again on Exit. The whole tree is created at once, and opening or closing a
 * branch only switches rows on and off. A press goes through EntryPressed to SelectEntry, which
 * changes the page, updates the branch and then fits the height of the list. The text block is
 * loaded on Enter and released on Exit, so pages can be read only in between.
 */
#include "game/screens/mission/UIScreen_Codex.h"

#include <algorithm>

#include "engine/assets/Assets.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/LayoutGroups.h"
#include "engine/canvas/RawImage.h"
#include "engine/canvas/UIRect.h"
#include "engine/data/Fields.h"
#include "engine/render/Texture.h"
#include "engine/text/TextLabel.h"
#include "engine/widgets/ScrollArea.h"
#include "game/foundation/data/ZRXmlResources.h"
#include "game/foundation/text/GameText.h"
#include "game/foundation/text/ZRText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/CodexData.h"
#include "game/liveops/quests/QuestSystem.h"
#include "game/shell/frontend/UICodexEntry.h"
#include "game/ui/screens/UINavButton.h"

namespace codex_screen {

constexpr std::string_view kTextBlock = "TextBlock_Codex";

}  // namespace codex_screen

void UIScreen_Codex::Describe(Fields<UIScreen_Codex>& f) {
    f.Base<UIScreenBase_Map>();
    FIELD(m_progressText).Required();
    FIELD(m_progressBar).Required();
    FIELD(m_contentText).Required();
    FIELD(m_contentImage).Required();
    FIELD(m_scrollRect).Required();
    FIELD(m_codexEntryTemplate).Required();
    FIELD(m_codexEntryParent).Required();
    OPERATION(EntryPressed);
}

void UIScreen_Codex::OnCreated() {
    if (!m_codexData) m_codexData = ZRXmlResources::Instance().Find<CodexData>("CodexData");
}

void UIScreen_Codex::Enter() {
    ZRText::LoadAndRegisterBlock(codex_screen::kTextBlock);
    UIScreenBase_Map::Enter();
    if (!m_codexData) return;
    // Has to come before the rows are made, because entries that are still locked get none.
    m_codexData->UpdateUnlocking();
    // The recursion raises the level as it starts, so beginning at -1 puts the topmost entries on
    // level 0.
    m_indentationLevel = -1;
    m_indexCounter = 0;
    m_currentEntry = nullptr;
    AddCodexEntriesRecursive(m_codexData->CodexEntryList);
    m_codexEntryTemplate->Object().SetActive(false);

    const int unlocked = m_codexData->GetNumUnlocked(), all = m_codexData->GetNumEntries();
    // The divisor is at least 1, so an empty codex gives a bar of 0 and no division by zero.
    m_progressBar->SetFillAmount(static_cast<float>(unlocked) / static_cast<float>(std::max(all, 1)));
    m_progressText->SetText(GameText::Format("STR_PROGRESS_X_OF_Y", unlocked, all));
    // With no rows made there is no child 1 to select, child 0 being the template.
    if (m_indexCounter == 0) return;
    UICodexEntry& first = *m_codexEntryParent->Object().Child(1).Get<UICodexEntry>();
    SelectEntry(first, false);
    first.SetClosed();
}

// Numbers the rows depth first. If A holds A1 and is followed by B, they get the indices 0, 1 and
// 2 on the levels 0, 1 and 0, and only A and B start visible. A locked entry is skipped with its
// whole branch and uses up no index.
void UIScreen_Codex::AddCodexEntriesRecursive(Entries& entries) {
    ++m_indentationLevel;
    for (CodexEntry& entry : entries) {
        if (!entry.Unlocked) continue;
        UICodexEntry& row = CopyOf(*m_codexEntryTemplate, {.parent = &m_codexEntryParent->Object()});
        row.SetUp(entry, m_indentationLevel, m_indexCounter++);
        row.Object().SetActive(m_indentationLevel == 0);
        AddCodexEntriesRecursive(entry.CodexEntryList);
    }
    --m_indentationLevel;
}

void UIScreen_Codex::EntryPressed(UICodexEntry* row) {
    if (row && row->GetEntry()) SelectEntry(*row, true);
}

void UIScreen_Codex::SelectEntry(UICodexEntry& row, bool recurse) {
    row.Select();
    // Pressing the current row again does not reload its page or report it to the quests, but it
    // still updates the branch below.
    if (m_currentEntry != &row) {
        for (const UICodexEntry* shown : {m_currentEntry.Get(), &row})
            if (UINavButton* button = shown ? shown->Object().GetBelow<UINavButton>(Hidden::Include) : nullptr)
                button->SetSelected(shown == &row);
        m_currentEntry = &row;
        ShowPage(row);
        GameData::GetInstance().GetQuestSystem().HandleQuestEvent(EQuestEvent::Complete, EQuestAct::LearnCodex,
                                                                  row.GetEntry()->StringID);
    }
    if (recurse) {
        // The state is stored in the entry, where ShowRows finds it when a branch further up is
        // opened or closed.
        row.GetEntry()->Open = row.IsOpen();
        if (row.IsOpen())
            RecursivelyOpen(row.GetEntry()->CodexEntryList);
        else
            RecursivelyClose(row.GetEntry()->CodexEntryList);
    }
    UpdateEntriesScrollHeight();
}

void UIScreen_Codex::ShowPage(const UICodexEntry& row) {
    constexpr Vec2 kGap(50, 20);   // canvas units between the picture and the text
    constexpr float kMargin = 50;  // canvas units below the text
    const std::string text = row.GetTextContent(), picture = row.GetImageContent();
    if (!text.empty() || !picture.empty()) ShowPicture(picture);  // a page without either leaves the last one open
    if (!text.empty()) {
        const auto& texture = m_contentImage->GetTexture();
        m_contentText->SetText(ZRText::Get(codex_screen::kTextBlock, text));
        // The picture was set above because its size is needed here: one of 200 by 100 indents the
        // text by 250 and 120, and no picture means no indent.
        m_contentText->SetIndent(texture ? Vec2(texture->Width(), texture->Height()) + kGap : Vec2());
        // Measured only after text and indent are set, as both affect the bounds.
        m_contentText->GetRect().SetSize(Axis::Vertical, m_contentText->TextBounds().height + kMargin);
    }
    // Scrolling left over from the last page is stopped first, or it would carry the new one
    // along.
    m_scrollRect->StopMovement();
    m_scrollRect->SetVerticalPosition(1);
}

void UIScreen_Codex::ShowPicture(const std::string& name) {
    m_contentImage->SetTexture(name.empty() ? nullptr : Assets::Load<Texture>(name));
    m_contentImage->Object().SetActive(m_contentImage->GetTexture() != nullptr);
    if (m_contentImage->GetTexture()) m_contentImage->SetNativeSize();
}

void UIScreen_Codex::ShowRows(const Entries& entries, bool show) {
    for (const CodexEntry& entry : entries) {
        if (!entry.Unlocked) continue;
        m_codexEntryParent->Object().Child(entry.UIEntryIndex).SetActive(show);
        // Goes down only into open entries. A closed branch inside a reopened one therefore stays
        // hidden, and when its parent closes, its rows are hidden already.
        if (entry.Open) ShowRows(entry.CodexEntryList, show);
    }
}

void UIScreen_Codex::UpdateEntriesScrollHeight() {
    const GridLayout* grid = m_codexEntryParent->Object().Get<GridLayout>();
    // The hidden template is not counted. Five visible rows in cells 60 high give a height of 300.
    const auto shown = std::ranges::count_if(m_codexEntryParent->Object().Children(), &SceneObject::IsActive);
    if (grid) m_codexEntryParent->SetSize(Axis::Vertical, grid->CellSize().y * static_cast<float>(shown));
}

void UIScreen_Codex::Exit() {
    // Runs over a copy of the list, since destroying a row changes the children. They go at once,
    // so that the next Enter finds the template alone and can rely on child 1 being the first new
    // row.
    for (SceneObject* row : std::vector(m_codexEntryParent->Object().Children()))
        if (row != &m_codexEntryTemplate->Object()) row->DestroyNow();
    m_codexEntryTemplate->Object().SetActive(true);
    ZRText::UnregisterBlockAndUnload(codex_screen::kTextBlock);
    UIScreenBase_Map::Exit();
}
