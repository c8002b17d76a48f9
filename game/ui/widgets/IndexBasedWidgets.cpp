/*
 * Turns an index into texts and switched sprites. The scroll updater looks each frame for the
 * first marker at or past zero on its axis and, when that marker's index has changed, hands it to
 * its texts and sprite togglers. The texts keep the index, make a string ID or a number of it, and
 * leave the display to their base class or label.
 */
#include "game/ui/widgets/IndexBasedWidgets.h"

#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/animation/SmallMotions.h"
#include "game/foundation/text/Culture.h"
#include "game/foundation/text/ZRText.h"

void ZRUIIndexBasedTextBase::Describe(Fields<ZRUIIndexBasedTextBase>& f) {
    f.Base<ZRTextStringID>();
    FIELD(m_index);
    OPERATION(TriggerRefresh);
}

void ZRUIIndexBasedTextBase::TriggerRefresh(int index) {
    // The index goes in first, since the overrides of RefreshTextFromStringID() read it.
    m_index = index;
    RefreshTextFromStringID();
}

void ZRUIIndexBasedText::Describe(Fields<ZRUIIndexBasedText>& f) {
    f.Base<ZRUIIndexBasedTextBase>();
    FIELD(m_rootStringID);
    FIELD(m_appendIndexToStringId);
    FIELD(m_indexOffset);
}

void ZRUIIndexBasedText::RefreshTextFromStringID() {
    // With an offset of 1, index 0 gives 1: a root of PAGE_ becomes the ID PAGE_1, or the 1 is
    // formatted into the root's own text.
    const int number = m_index + m_indexOffset;
    if (m_appendIndexToStringId) {
        m_stringID = m_rootStringID + std::to_string(number);
        ZRTextStringID::RefreshTextFromStringID();
    } else if (LinkToStyledTextObject()) {
        m_styledTextObject->SetText(Culture::Format(ZRText::Get(m_textBlock, m_rootStringID), number));
    }
}

void ZRUIIndexBasedTextFromList::Describe(Fields<ZRUIIndexBasedTextFromList>& f) {
    f.Base<ZRUIIndexBasedTextBase>();
    FIELD(m_stringIDs);
}

void ZRUIIndexBasedTextFromList::RefreshTextFromStringID() {
    // Keeps the text that was shown before.
    if (m_index < 0 || m_index >= std::ssize(m_stringIDs)) return;
    m_stringID = m_stringIDs[m_index];
    ZRTextStringID::RefreshTextFromStringID();
}

void ZRUIIndexBasedSpriteToggler::Describe(Fields<ZRUIIndexBasedSpriteToggler>& f) {
    f.Base<Component>();
    FIELD(m_spriteToggles);
    OPERATION(TriggerRefresh);
}

void ZRUIIndexBasedSpriteToggler::TriggerRefresh(int index) {
    for (int i = 0; i < std::ssize(m_spriteToggles); ++i)
        if (m_spriteToggles[i]) m_spriteToggles[i]->Toggle(i == index);
}

void ZRUIIndexBasedSpriteToggler::SetTogglesManually(const std::vector<SceneObject*>& objects) {
    m_spriteToggles.clear();
    // An object that is null or has no toggle still takes a slot, so that slot numbers keep
    // matching the indices.
    for (const SceneObject* object : objects)
        m_spriteToggles.emplace_back(object ? object->Get<ZRSpriteToggle>() : nullptr);
}

void ZRUIScrollBasedUpdater::Describe(Fields<ZRUIScrollBasedUpdater>& f) {
    f.Base<Component>();
    FIELD(m_vertical);
    FIELD(m_markers);
    FIELD(m_texts);
    FIELD(m_spriteTogglers);
}

void ZRUIScrollBasedUpdater::SetMarkersManually(const std::vector<SceneObject*>& objects) {
    m_markers.assign(objects.begin(), objects.end());
}

void ZRUIScrollBasedUpdater::Refresh(int index) {
    if (index == m_index) return;
    m_index = index;
    for (const auto& text : m_texts)
        if (text) text->TriggerRefresh(index);
    for (const auto& toggler : m_spriteTogglers)
        if (toggler) toggler->TriggerRefresh(index);
}

void ZRUIScrollBasedUpdater::OnFrame(float) {
    // List order decides, not distance. If no marker qualifies, the last index stays.
    for (int i = 0; i < std::ssize(m_markers); ++i)
        if (m_markers[i] && m_markers[i]->Position()[m_vertical ? 1 : 0] >= 0) return Refresh(i);
}
