#pragma once

#include <string>

#include "engine/scene/Component.h"

class TextLabel;

// Fills a label from a text block, and again whenever it is enabled or the language changes.
//
//     <ZRTextStringID m_textBlock="TextBlock_Main" m_stringID="STR_OK"/>
class ZRTextStringID : public Component {
public:
    static void Describe(Fields<ZRTextStringID>& f);
    void OnCreated() override;
    void OnEnabled() override { RefreshTextFromStringID(); }

    // Setting one does not refresh the label.
    const std::string& StringID() const { return m_stringID; }
    void SetStringID(std::string_view stringId) { m_stringID = stringId; }
    const std::string& TextBlock() const { return m_textBlock; }
    void SetTextBlock(std::string_view blockId) { m_textBlock = blockId; }
    TextLabel* StyledTextObject() const { return m_styledTextObject; }
    void SetStyledTextObject(TextLabel* label);
    bool UseInputMethodVariants() const { return m_useCurrentInputMethod; }
    void SetUseInputMethodVariants(bool use) { m_useCurrentInputMethod = use; }

    bool LinkToStyledTextObject();  // takes the label on its own object if it has none; false when it still has none
    virtual void RefreshTextFromStringID();  // nothing while it is switched off
    bool EditorRefreshTextFromStringID();    // false when the text is missing
    static void RefreshAll();                // on active objects; the others follow when they are shown

protected:
    std::string m_stringID = "STR_UNKNOWN";
    std::string m_textBlock;
    Ref<TextLabel> m_styledTextObject;
    bool m_useCurrentInputMethod = false;
};
