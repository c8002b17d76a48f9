/*
 * Lets the player edit one line that a TextLabel shows. Handle passes keystrokes to m_editor,
 * TakeEditedText copies the result into m_text and reports a change, and Show brings the
 * placeholder, the visible part of the line and the marks up to date. SetText goes through the
 * editor as well, which keeps the two texts in step. BeginEditing and EndEditing enclose the time
 * in which input is taken and the marks exist.
 */
#include "engine/text/TextField.h"

#include <utility>

#include "engine/canvas/Image.h"
#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/input/Input.h"
#include "engine/platform/Window.h"
#include "engine/text/Font.h"
#include "engine/text/TextLabel.h"
#include "engine/text/Utf8.h"

namespace {

constexpr float kBlinkPeriod = 1;     // seconds
constexpr float kCaretWidth = 0.07f;  // ems; also the weight of the line under what is being composed

}  // namespace

void TextField::Describe(Fields<TextField>& f) {
    f.Base<Selectable>();
    f.Base<IDragHandler>();
    f.Base<IPointerClickHandler>();
    f.Base<ISubmitHandler>();
    f.Field("text", &TextField::m_text);
    f.Field("label", &TextField::m_label);
    f.Field("placeholder", &TextField::m_placeholder);
    f.Field("characterLimit", &TextField::m_characterLimit);
    f.Field("selectionColor", &TextField::m_selectionColor);
    FIELD(onValueChanged);
    FIELD(onEndEdit);
    FIELD(onSubmit);
    OPERATION(SetText);
    OPERATION(BeginEditing);
}

void TextField::OnEnabled() {
    Selectable::OnEnabled();
    // The fields write m_text directly, past the editor, so the editor takes it over here.
    m_editor.Reset(m_text);
    Show();
}

void TextField::OnDisabled() {
    EndEditing();
    Selectable::OnDisabled();
}

void TextField::OnDeselected() { EndEditing(); }

void TextField::SetText(std::string_view text) {
    if (text == m_text) return;
    // Replacing everything through the editor applies the same limit and the same treatment of
    // control characters as typing does.
    m_editor.SelectAll();
    m_editor.Insert(text, m_characterLimit);
    TakeEditedText();
    Show();
}

void TextField::BeginEditing() {
    // A press during editing comes here too; returning early keeps m_textBeforeEditing as it was
    // when the editing began.
    if (m_editing || !CanAct()) return;
    // If this deselects another field, that one calls Input::EndTextEntry, which has to happen
    // before text entry begins here.
    if (!HasSelection()) Select();
    m_editing = true;
    m_beganInFrame = Time::Frame();
    m_textBeforeEditing = m_text;
    m_blinkClock = 0;
    m_editor.SelectAll();
    Input::BeginTextEntry(UIRect::Of(Object()).ScreenRect());
}

void TextField::EndEditing() {
    // The flag falls first, so a listener or callback that gets here again returns at once and
    // onEndEdit is emitted once for each editing. It also makes Show go back to the start of the
    // line.
    if (!std::exchange(m_editing, false)) return;
    Input::EndTextEntry();
    for (const Image* mark : {m_caretMark.Get(), m_selectionMark.Get()})
        if (mark) mark->Object().Destroy();
    m_caretMark = m_selectionMark = nullptr;
    Show();
    // Listeners get a copy, as one of them may call SetText while the argument is still in use.
    onEndEdit.Emit(std::string(m_text));
}

void TextField::OnFrame(float) {
    if (m_editing && !IsInteractable()) EndEditing();
    // The Return that began the editing must not end it.
    if (!m_editing || Time::Frame() == m_beganInFrame) return;
    if (Input::WentDown(PadButton::A)) return Handle({.key = Key::Return});
    if (Input::WentDown(PadButton::B)) return Handle({.key = Key::Escape});

    // While an input method composes, the keys are its own, the one that ends the composition too.
    const bool composing = !Input::Composition().empty();
    // The exchange stands first because behind the || it would be skipped while composing, and the
    // frame after the composition would not know of it.
    const bool keysAreTaken = std::exchange(m_wasComposing, composing) || composing;
    m_blinkClock = Math::Repeat(m_blinkClock + Time::UnscaledDelta(), kBlinkPeriod);
    for (const Keystroke& stroke : Input::Keystrokes()) {
        // Strokes that carry text pass even then; only bare keys are left to the input method.
        if (stroke.text.empty() && keysAreTaken) continue;
        m_blinkClock = 0;
        Handle(stroke);
        // Taken over after each stroke, so that a Return later in the same frame submits the text
        // with the strokes before it.
        TakeEditedText();
        // The stroke or a listener may have ended the editing; the remaining strokes are then
        // dropped.
        if (!m_editing) return;
    }
    Show();
}

void TextField::Handle(const Keystroke& stroke) {
    using Stride = LineEditor::Stride;
    const Stride stride = stroke.control ? Stride::Word : Stride::Character;
    const Key key = stroke.key;
    // Text goes before the key: a stroke that carries any is inserted, whatever its key and
    // modifiers.
    if (!stroke.text.empty()) {
        m_editor.Insert(stroke.text, m_characterLimit);
    } else if (key == Key::Left || key == Key::Right) {
        m_editor.MoveCaret(key == Key::Left ? -1 : 1, stride, stroke.shift);
    } else if (key == Key::Home || key == Key::End) {
        m_editor.MoveCaret(key == Key::Home ? -1 : 1, Stride::Line, stroke.shift);
    } else if (key == Key::Backspace || key == Key::Delete) {
        m_editor.Erase(key == Key::Backspace ? -1 : 1, stride);
    } else if (key == Key::Return) {
        onSubmit.Emit(std::string(m_text));
        EndEditing();
    } else if (key == Key::Escape) {
        // This emits onValueChanged if the text had changed, so that the onEndEdit that follows
        // already carries the earlier text.
        SetText(m_textBeforeEditing);
        EndEditing();
    } else if (stroke.control) {
        HandleShortcut(key);
    }
}

void TextField::HandleShortcut(Key key) {
    if (key == Key::A) m_editor.SelectAll();
    if (key == Key::V) m_editor.Insert(Window::Instance().Clipboard(), m_characterLimit);
    // Without a selection, copy and cut leave the clipboard as it is.
    if ((key != Key::C && key != Key::X) || !m_editor.HasSelection()) return;
    Window::Instance().SetClipboard(m_editor.SelectedText());
    if (key == Key::X) m_editor.Insert("", 0);
}

void TextField::TakeEditedText() {
    const std::string text = Utf8::Encode(m_editor.Characters());
    // Strokes that only move the caret leave the text equal and emit nothing. Listeners get the
    // local copy, which a SetText of theirs cannot alter.
    if (std::exchange(m_text, text) != text) onValueChanged.Emit(text);
}

void TextField::OnPointerDown(PointerEvent& event) {
    Selectable::OnPointerDown(event);
    if (!event.IsPrimary()) return;
    BeginEditing();
    // Must follow BeginEditing, which selects all: the press then puts the caret in its place. If
    // the editing was refused, this does nothing.
    PlaceCaretAt(event.position, false);
}

void TextField::OnPointerClick(PointerEvent& event) {
    if (event.IsPrimary() && event.clickCount > 1) m_editor.SelectAll();
}

void TextField::OnDrag(PointerEvent& event) {
    if (event.IsPrimary()) PlaceCaretAt(event.position, true);
}

void TextField::PlaceCaretAt(Vec2 screenPoint, bool selecting) {
    const std::optional<Vec2> point =
        m_editing && m_label ? m_label->GetRect().ScreenToLocal(screenPoint) : std::nullopt;
    if (!point) return;
    // Beyond an edge it takes one character more, which scrolls the line.
    const Rect box = m_label->GetRect().LocalRect();
    const int beyond = point->x < box.x ? -1 : point->x > box.Max().x ? 1 : 0;
    // The label knows only the part that is shown, so its places are shifted: with m_firstShown at
    // 5, the nearest place 8 and the pointer beyond the right edge, the caret goes to 5 + 8 + 1 =
    // 14.
    m_editor.PlaceCaret(m_firstShown + m_label->Arranged().CaretNearest(*point) + beyond, selecting);
    m_blinkClock = 0;
}

void TextField::Show() {
    const std::u32string composed = m_editing ? Utf8::Decode(Input::Composition()) : U"";
    if (m_placeholder) m_placeholder->SetEnabled(m_text.empty() && composed.empty());
    if (!m_label) return;

    // What is being composed stands where it will go: in place of the selection.
    std::u32string line = m_editor.Characters();
    const int start = m_editor.SelectionStart();
    int end = m_editor.SelectionEnd(), caret = m_editor.Caret();
    if (!composed.empty()) {
        line.replace(start, end - start, composed);
        // With "abcd", places 1 to 3 selected and "xyz" being composed, the line reads "axyzd" and
        // the caret stands at 1 + 3 = 4. The editor's own text stays untouched.
        caret = end = start + static_cast<int>(composed.size());
    }
    ShowPart(line, m_editing ? caret : 0);
    if (!m_editing) return;

    // Asked for only after ShowPart, which has just changed the label's text. Even an empty text
    // has one line, so front() exists.
    const TextLayout& layout = m_label->Arranged();
    const float bottom = layout.Lines().front().bottom, height = layout.Lines().front().top - bottom;
    const float stroke = kCaretWidth * m_label->FittedFontSize();
    // Ends of the selection outside the shown part fall on its edges, because CaretX keeps to the
    // ends of the line.
    const float left = layout.CaretX(start - m_firstShown), width = layout.CaretX(end - m_firstShown) - left;
    if (composed.empty()) {
        ShowMark(m_selectionMark, m_selectionColor, {left, bottom, width, height});
    } else {
        ShowMark(m_selectionMark, m_label->GetColor(), {left, bottom, width, stroke});
    }
    const bool lit = m_blinkClock < kBlinkPeriod / 2;
    // Between blinks the mark turns clear instead of going away, as its rectangle is still needed
    // below.
    ShowMark(m_caretMark, lit ? m_label->GetColor() : Color::Clear(),
             {layout.CaretX(caret - m_firstShown) - stroke / 2, bottom, stroke, height});
    Input::BeginTextEntry(m_caretMark->GetRect().ScreenRect());
}

// Gives the label as much of the line around the caret as fits its rectangle.
void TextField::ShowPart(const std::u32string& line, int caret) {
    m_label->SetWrap(false);
    m_label->SetTags(false);
    TextLayout whole;
    // The whole line is measured apart from the label, which holds only a part of it. Tags are off
    // by now, so each character of the line has exactly one in the layout and places can index
    // both.
    whole.SetText(Utf8::Encode(line), *m_label->GetFont(), m_label->Format());
    // edges[i] is where character i begins: advances of 10, 8 and 12 give 0, 10, 18 and 30.
    std::vector<float> edges{0};
    for (const TextLayout::Character& character : whole.Characters()) edges.push_back(edges.back() + character.advance);

    // Never negative, so that the loop that scrolls right stops at the caret at the latest.
    const float room = std::max(m_label->GetRect().Width(), 0.f);
    // The view goes left to the caret, then right until the caret fits, then left again while the
    // rest of the line still fits, which fills the room after a deletion. With five characters of
    // 10, a room of 30 and the caret at 5, it begins at 2.
    m_firstShown = std::min(m_firstShown, caret);
    while (edges[caret] - edges[m_firstShown] > room) ++m_firstShown;
    while (m_firstShown > 0 && edges.back() - edges[m_firstShown - 1] <= room) --m_firstShown;
    int end = caret;
    while (end < std::ssize(line) && edges[end + 1] - edges[m_firstShown] <= room) ++end;
    m_label->SetText(Utf8::Encode(line.substr(m_firstShown, end - m_firstShown)));
}

void TextField::ShowMark(Ref<Image>& mark, Color color, const Rect& rect) {
    if (!mark) {
        UIRect& place = UIRect::Create("Mark", m_label->Object());
        // Anchored at the label's pivot, so that the layout's coordinates serve directly as
        // offsets.
        place.SetAnchors(m_label->GetRect().Pivot(), m_label->GetRect().Pivot());
        mark = &place.Object().Add<Image>();
        // The pointer has to reach the field behind the mark.
        mark->SetBlocksPointer(false);
    }
    mark->SetColor(color);
    mark->GetRect().SetOffsets(rect.Min(), rect.Max());
}
