#pragma once

#include <string>

#include "engine/data/Event.h"
#include "engine/text/LineEditor.h"
#include "engine/widgets/Selectable.h"

class Image;
class TextLabel;
struct Keystroke;
struct Rect;

// A line that the player types into. A press or submit begins the editing; Return, or a press elsewhere, ends it, and
// Escape also brings the earlier text back. What is typed is never read as tags.
//
//     <TextField label="Text" placeholder="Hint" characterLimit="20">
//       <onEndEdit><call do="Rename"/></onEndEdit>
//     </TextField>
class TextField : public Selectable, public IDragHandler, public IPointerClickHandler, public ISubmitHandler {
public:
    static void Describe(Fields<TextField>& f);

    const std::string& Text() const { return m_text; }
    void SetText(std::string_view text);  // emits onValueChanged when it differs
    void SetCharacterLimit(int limit) { m_characterLimit = limit; }
    TextLabel* Label() const { return m_label; }
    TextLabel* Placeholder() const { return m_placeholder; }

    bool IsEditing() const { return m_editing; }
    void BeginEditing();  // with all selected
    void EndEditing();

    Event<const std::string&> onValueChanged;
    Event<const std::string&> onEndEdit;
    Event<const std::string&> onSubmit;  // by Return, before onEndEdit

    void OnEnabled() override;
    void OnDisabled() override;
    void OnFrame(float dt) override;
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnSubmit() override { BeginEditing(); }
    void OnDeselected() override;

private:
    void Handle(const Keystroke& stroke);
    void HandleShortcut(Key key);
    void TakeEditedText();
    void PlaceCaretAt(Vec2 screenPoint, bool selecting);
    void Show();
    void ShowPart(const std::u32string& line, int caret);
    void ShowMark(Ref<Image>& mark, Color color, const Rect& rect);

    std::string m_text;
    Ref<TextLabel> m_label;
    Ref<TextLabel> m_placeholder;  // shown while it is empty
    int m_characterLimit = 0;      // 0: none
    Color m_selectionColor = {0.4f, 0.65f, 1, 0.4f};

    LineEditor m_editor;
    bool m_editing = false;
    int64_t m_beganInFrame = 0;
    bool m_wasComposing = false;
    std::string m_textBeforeEditing;
    int m_firstShown = 0;    // a line that is too long scrolls by whole characters
    float m_blinkClock = 0;  // unscaled seconds into a blink, which begins anew as the caret moves
    Ref<Image> m_caretMark, m_selectionMark;
};
