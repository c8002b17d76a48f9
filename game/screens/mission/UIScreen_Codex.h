#pragma once

#include <memory>
#include <vector>

#include "game/screens/mission/map/UIScreenBase_Map.h"

class CodexData;
class Image;
class RawImage;
class ScrollArea;
class TextLabel;
class UICodexEntry;
class UIRect;
struct CodexEntry;

// The codex: a tree of pages that fills as missions are won, and the page that is open.
class UIScreen_Codex final : public UIScreenBase_Map {
public:
    static void Describe(Fields<UIScreen_Codex>& f);

    void EntryPressed(UICodexEntry* row);

    void OnCreated() override;
    void Enter() override;
    void Exit() override;

private:
    using Entries = std::vector<CodexEntry>;

    void AddCodexEntriesRecursive(Entries& entries);
    void SelectEntry(UICodexEntry& row, bool recurse);
    void ShowPage(const UICodexEntry& row);
    void ShowPicture(const std::string& name);
    void ShowRows(const Entries& entries, bool show);
    void RecursivelyOpen(const Entries& entries) { ShowRows(entries, true); }
    void RecursivelyClose(const Entries& entries) { ShowRows(entries, false); }
    void UpdateEntriesScrollHeight();

    Ref<TextLabel> m_progressText;
    Ref<Image> m_progressBar;
    Ref<TextLabel> m_contentText;
    Ref<RawImage> m_contentImage;
    Ref<ScrollArea> m_scrollRect;            // of the page
    Ref<UICodexEntry> m_codexEntryTemplate;  // the first child of the next
    Ref<UIRect> m_codexEntryParent;          // with a grid of rows

    std::shared_ptr<CodexData> m_codexData;
    Ref<UICodexEntry> m_currentEntry;
    int m_indentationLevel = -1;
    int m_indexCounter = 0;
};
