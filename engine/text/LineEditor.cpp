/*
 * Edits one line of text with a caret and a selection. The text is held as code points, so places
 * count characters and not bytes. The selection lies between the anchor and the caret, and is
 * empty when they meet. Typing and erasing both end in Insert, which replaces the selection.
 */
#include "engine/text/LineEditor.h"

#include "engine/text/LineBreaks.h"
#include "engine/text/Utf8.h"

std::string LineEditor::SelectedText() const {
    return Utf8::Encode(m_characters.substr(SelectionStart(), SelectionEnd() - SelectionStart()));
}

void LineEditor::Reset(std::string_view text) {
    m_characters = Utf8::Decode(text);
    PlaceCaret(Length(), false);
}

void LineEditor::Insert(std::string_view text, int limit) {
    std::u32string typed = Utf8::Decode(text);
    // Must come before the control characters are dropped, or words on two lines would run
    // together.
    std::ranges::replace_if(
        typed, [](char32_t c) { return c == '\n' || c == '\t'; }, ' ');
    std::erase_if(typed, [](char32_t c) { return c < ' ' || c == 0x7F; });

    const int start = SelectionStart(), replaced = SelectionEnd() - start;
    // What is replaced makes room: with limit 10, length 9 and 2 selected, 3 characters fit. A
    // limit of 0 means none.
    if (limit > 0) typed = typed.substr(0, std::max(0, limit - Length() + replaced));
    m_characters.replace(start, replaced, typed);
    PlaceCaret(start + static_cast<int>(typed.size()), false);
}

void LineEditor::Erase(int direction, Stride stride) {
    // At the end of the text nothing gets selected, and Insert then changes nothing.
    if (!HasSelection()) MoveCaret(direction, stride, true);
    Insert("", 0);
}

void LineEditor::PlaceCaret(int place, bool selecting) {
    m_caret = std::clamp(place, 0, Length());
    if (!selecting) m_anchor = m_caret;
}

void LineEditor::MoveCaret(int direction, Stride stride, bool selecting) {
    // A plain step with a selection goes to the selection's edge, not one further.
    const bool leavesSelection = HasSelection() && !selecting && stride == Stride::Character;
    const int edge = direction < 0 ? SelectionStart() : SelectionEnd();
    PlaceCaret(leavesSelection ? edge : PlaceFromCaret(direction, stride), selecting);
}

void LineEditor::SelectAll() {
    m_anchor = 0;
    m_caret = Length();
}

// May return -1 or Length() + 1, which PlaceCaret clamps. A word ends where a line could break: in
// "one two", going right from 0 stops at 4, before the "t". The direction must be -1 or 1.
int LineEditor::PlaceFromCaret(int direction, Stride stride) const {
    if (stride == Stride::Line) return direction < 0 ? 0 : Length();
    int place = m_caret + direction;
    while (stride == Stride::Word && place > 0 && place < Length() &&
           !LineBreaks::IsAllowedBetween(m_characters[place - 1], m_characters[place]))
        place += direction;
    return place;
}
