/*
 * Resolves a block and a string id to text through ZRText and writes it to a label. Creation,
 * enabling and RefreshAll all go through RefreshTextFromStringID, which finds the label on demand.
 * The setters only store values for the next refresh.
 */
#include "game/foundation/text/ZRTextStringID.h"

#include "engine/data/Fields.h"
#include "engine/scene/Scenes.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/ZRText.h"

void ZRTextStringID::Describe(Fields<ZRTextStringID>& f) {
    f.Base<Component>();
    FIELD(m_stringID);
    FIELD(m_textBlock);
    FIELD(m_styledTextObject);
    FIELD(m_useCurrentInputMethod);
    OPERATION(RefreshTextFromStringID);
}

void ZRTextStringID::OnCreated() {
    LinkToStyledTextObject();
    RefreshTextFromStringID();
}

void ZRTextStringID::SetStyledTextObject(TextLabel* label) { m_styledTextObject = label; }

bool ZRTextStringID::LinkToStyledTextObject() {
    // A label that was assigned is kept; its own object is searched only while there is none.
    if (!m_styledTextObject) m_styledTextObject = Object().Get<TextLabel>();
    return m_styledTextObject != nullptr;
}

void ZRTextStringID::RefreshTextFromStringID() {
    // Screens set their texts while they are still hidden, before this has been created.
    if (!IsEnabled() || !LinkToStyledTextObject()) return;
    m_styledTextObject->SetText(ZRText::Get(m_textBlock, m_stringID, m_useCurrentInputMethod));
}

bool ZRTextStringID::EditorRefreshTextFromStringID() {
    RefreshTextFromStringID();
    // This judges what the label holds, so for a disabled component it tells of the text from
    // before the call.
    return m_styledTextObject && m_styledTextObject->Text() != ZRText::kMissing;
}

void ZRTextStringID::RefreshAll() {
    for (ZRTextStringID* text : Scenes::FindAll<ZRTextStringID>()) text->RefreshTextFromStringID();
}
