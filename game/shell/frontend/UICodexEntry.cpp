#include "game/shell/frontend/UICodexEntry.h"

#include <utility>

#include "engine/canvas/UIRect.h"
#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/text/ZRText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/CodexData.h"

void UICodexEntry::Describe(Fields<UICodexEntry>& f) {
    f.Base<Component>();
    FIELD(m_text);
    FIELD(m_backgroundRect);
    FIELD(m_newMarker);
    OPERATION(Select);
}

void UICodexEntry::SetUp(CodexEntry& entry, int indentLevel, int index) {
    constexpr float kFullWidth = 430, kIndent = 50;  // canvas units
    m_entry = &entry;
    entry.UIEntryIndex = index + 1;
    if (m_text) m_text->SetText(ZRText::Get("TextBlock_Codex", entry.StringID));
    if (m_backgroundRect)
        m_backgroundRect->SetSize(Axis::Horizontal, kFullWidth - kIndent * static_cast<float>(indentLevel));
    SceneUtil::SetActive(m_newMarker, !entry.Seen);
    m_open = false;
}

void UICodexEntry::Select() {
    if (m_entry && !std::exchange(m_entry->Seen, true)) GameData::GetInstance().RequestSaveGame();
    SceneUtil::SetActive(m_newMarker, false);
    m_open = !m_open;
}

std::string UICodexEntry::GetTextContent() const { return m_entry ? m_entry->TextContent : ""; }

std::string UICodexEntry::GetImageContent() const { return m_entry ? m_entry->ImageContent : ""; }

void UIConditionalAction::Describe(Fields<UIConditionalAction>& f) { f.Base<Component>(); }
