#pragma once

#include <string>
#include <vector>

#include "engine/scene/Component.h"

class ZRStyledText;

// Shows its texts in turn on one label, each fading in and out. It goes on while the game is paused.
class ZRTextCycler : public Component {
public:
    static void Describe(Fields<ZRTextCycler>& f);
    void OnCreated() override { InitSequence(); }
    void OnFrame(float dt) override;

    // All three start again from the first text.
    void AddString(std::string text);
    void ClearStrings();
    void InitSequence();

    void SetText(std::string_view text);
    void SetAlpha(float alpha);

private:
    float FadeAlpha() const;

    float m_displayTimer = 2.5f;  // seconds for each text, its fades included
    float m_fadeTime = 0.25f;     // seconds
    std::vector<std::string> m_strings;
    Ref<ZRStyledText> m_styledText;  // none: the one on its own object

    size_t m_stringIdx = 0;
    float m_timer = 0;  // seconds left for the present text
};
