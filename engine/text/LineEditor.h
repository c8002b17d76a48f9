#pragma once

#include <algorithm>
#include <string>
#include <string_view>

// One line of text with a caret and a selection. Places are counted in characters.
class LineEditor {
public:
    enum class Stride { Character, Word, Line };

    const std::u32string& Characters() const { return m_characters; }
    int Length() const { return static_cast<int>(m_characters.size()); }
    int Caret() const { return m_caret; }
    int SelectionStart() const { return std::min(m_caret, m_anchor); }
    int SelectionEnd() const { return std::max(m_caret, m_anchor); }
    bool HasSelection() const { return m_caret != m_anchor; }
    std::string SelectedText() const;

    void Reset(std::string_view text);  // the caret goes to its end
    // In place of the selection, as much as fits under `limit` (0: all). Line breaks become blanks; other control
    // characters are dropped.
    void Insert(std::string_view text, int limit);
    void Erase(int direction, Stride stride);  // the selection, or else from the caret; -1 is backwards

    void PlaceCaret(int place, bool selecting);
    void MoveCaret(int direction, Stride stride, bool selecting);
    void SelectAll();

private:
    int PlaceFromCaret(int direction, Stride stride) const;

    std::u32string m_characters;
    int m_caret = 0;
    int m_anchor = 0;  // the other end of the selection
};
