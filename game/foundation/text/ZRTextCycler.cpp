/*
 * Rotates a list of strings through one styled label. A countdown in m_timer drives it: while
 * there are strings, each frame takes real time off, moves on when the time runs out, and derives
 * the label's alpha from what is left. Changing the list restarts the sequence.
 */
#include "game/foundation/text/ZRTextCycler.h"

#include "engine/data/Fields.h"
#include "game/foundation/runtime/RealTime.h"
#include "game/foundation/text/ZRStyledText.h"

void ZRTextCycler::Describe(Fields<ZRTextCycler>& f) {
    f.Base<Component>();
    FIELD(m_displayTimer);
    FIELD(m_fadeTime);
    FIELD(m_strings);
    FIELD(m_styledText);
}

void ZRTextCycler::OnFrame(float) {
    if (m_strings.empty()) return;
    m_timer -= RealTime::deltaTime();
    if (m_timer <= 0) {
        // Adding the display time instead of assigning it carries the overshoot over: at -0.1 with
        // 2.5 s, the next text gets 2.4 s.
        m_timer += m_displayTimer;
        m_stringIdx = (m_stringIdx + 1) % m_strings.size();
        SetText(m_strings[m_stringIdx]);
    }
    SetAlpha(m_strings.size() > 1 ? FadeAlpha() : 1);
}

float ZRTextCycler::FadeAlpha() const {
    if (m_fadeTime <= 0) return 1;
    const float elapsed = m_displayTimer - m_timer;
    // Rises over the first m_fadeTime seconds and falls over the last: with 2.5 and 0.25, 0.1 s
    // after the start gives 0.4, and 0.05 s before the end gives 0.2.
    return Math::Clamp01((elapsed < m_fadeTime ? elapsed : m_timer) / m_fadeTime);
}

void ZRTextCycler::AddString(std::string text) {
    m_strings.push_back(std::move(text));
    InitSequence();
}

void ZRTextCycler::ClearStrings() {
    m_strings.clear();
    InitSequence();
}

void ZRTextCycler::InitSequence() {
    m_stringIdx = 0;
    m_timer = m_displayTimer;
    if (!m_styledText) m_styledText = Object().Get<ZRStyledText>();
    if (m_strings.empty()) return SetText("");
    SetText(m_strings.front());
    SetAlpha(m_strings.size() > 1 ? 0 : 1);
}

void ZRTextCycler::SetText(std::string_view text) {
    if (m_styledText) m_styledText->SetText(text);
}

void ZRTextCycler::SetAlpha(float alpha) {
    if (m_styledText) m_styledText->SetColor(m_styledText->GetColor().WithAlpha(alpha));
}
