#pragma once

#include <string>

#include "engine/scene/Component.h"

class TextLabel;
class UIRect;
struct CodexEntry;

// A row of the codex's list. It is set up again whenever the saved game is.
class UICodexEntry final : public Component {
public:
    static void Describe(Fields<UICodexEntry>& f);

    void SetUp(CodexEntry& entry, int indentLevel, int index);
    void Select();  // marks the page as seen, and opens or closes the row
    void SetClosed() { m_open = false; }
    bool IsOpen() const { return m_open; }
    CodexEntry* GetEntry() const { return m_entry; }
    std::string GetTextContent() const;
    std::string GetImageContent() const;

private:
    Ref<TextLabel> m_text;
    Ref<UIRect> m_backgroundRect;
    Ref<SceneObject> m_newMarker;

    CodexEntry* m_entry = nullptr;
    bool m_open = false;
};

// Marks a button whose action depends on its screen.
class UIConditionalAction final : public Component {
public:
    static void Describe(Fields<UIConditionalAction>& f);
};
