#pragma once

#include <string>
#include <vector>

#include "game/foundation/data/ZRXmlResource.h"
#include "game/gamedata/hub/ISaveGameHandler.h"

// A page of the codex, and the pages under it. Its texts are in "TextBlock_Codex".
struct CodexEntry {
    static void Describe(Fields<CodexEntry>& f);

    std::vector<CodexEntry> CodexEntryList;
    std::string StringID;      // the title
    std::string TextContent;   // the body
    std::string ImageContent;  // a texture; may be empty
    std::string UnlockAt;      // the level to clear; empty for a page that is always open

    bool Seen = false;
    bool Unlocked = false;  // as of the last UpdateUnlocking
    bool Open = false;      // these two are the codex screen's
    int UIEntryIndex = 0;
};

// The lore that the campaign uncovers, from assets/data/CodexData.xml.
class CodexData final : public ZRXmlResource, public ISaveGameHandler {
public:
    static void Describe(Fields<CodexData>& f);
    void PostLoad() override;
    void Load(const ZRKeyValueStore& store) override;
    void Save(ZRKeyValueStore& store) override;

    void BuildLinearCodexEntryList();
    const std::vector<CodexEntry*>& GetLinearList() const { return m_linearList; }  // each page before those under it
    int GetNumEntries() const { return static_cast<int>(m_linearList.size()); }
    int GetNumUnlocked() const;
    void UpdateUnlocking();  // also closes every page

    std::vector<CodexEntry> CodexEntryList;

private:
    static void Add(std::vector<CodexEntry>& sourceEntries, std::vector<CodexEntry*>& targetList);

    std::vector<CodexEntry*> m_linearList;
};
