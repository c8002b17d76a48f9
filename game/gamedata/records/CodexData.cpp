/*
 * Loads the tree of codex pages and flattens it into one list of pointers, which saving, counting
 * and unlocking all walk. PostLoad builds that list before it registers for saved games, because
 * Load and Save depend on it.
 */
#include "game/gamedata/records/CodexData.h"

#include <algorithm>

#include "engine/data/Fields.h"
#include "game/foundation/save/ZRKeyValueStore.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataUnlocking.h"

namespace {

constexpr std::string_view kCodexSeenKey = "Codex.Seen.Flags";

}  // namespace

void CodexEntry::Describe(Fields<CodexEntry>& f) {
    FIELD(StringID);
    FIELD(TextContent);
    FIELD(ImageContent);
    FIELD(UnlockAt);
    FIELD(CodexEntryList).ItemsNamed("CodexEntry");
}

void CodexData::Describe(Fields<CodexData>& f) {
    f.Base<ZRXmlResource>();
    FIELD(CodexEntryList).ItemsNamed("CodexEntry");
}

void CodexData::PostLoad() {
    BuildLinearCodexEntryList();
    GameData::GetInstance().RegisterSaveGameHandlers(*this);
}

void CodexData::Load(const ZRKeyValueStore& store) {
    // The flag's number is the page's place in the list, so a page inserted in the middle shifts
    // the flags of all later ones.
    for (int i = 0; i < GetNumEntries(); ++i) m_linearList[i]->Seen = store.GetBitFlag(kCodexSeenKey, i);
}

void CodexData::Save(ZRKeyValueStore& store) {
    for (int i = 0; i < GetNumEntries(); ++i) store.SetBitFlag(kCodexSeenKey, i, m_linearList[i]->Seen);
}

void CodexData::BuildLinearCodexEntryList() {
    m_linearList.clear();
    Add(CodexEntryList, m_linearList);
}

// The pointers lead into the vectors of the tree, so the list must be rebuilt whenever pages are
// added or removed.
void CodexData::Add(std::vector<CodexEntry>& sourceEntries, std::vector<CodexEntry*>& targetList) {
    for (CodexEntry& entry : sourceEntries) {
        targetList.push_back(&entry);
        Add(entry.CodexEntryList, targetList);
    }
}

int CodexData::GetNumUnlocked() const {
    return static_cast<int>(std::ranges::count_if(m_linearList, &CodexEntry::Unlocked));
}

void CodexData::UpdateUnlocking() {
    for (CodexEntry* entry : m_linearList) {
        entry->Unlocked = entry->UnlockAt.empty() || GameDataUnlocking::GetLevelCompleted(entry->UnlockAt, 0, 0);
        entry->Open = false;
    }
    // The first page is open whatever its UnlockAt says.
    if (!m_linearList.empty()) m_linearList.front()->Unlocked = true;
}
