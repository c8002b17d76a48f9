#pragma once

#include <string_view>

#include "engine/scene/Component.h"
#include "game/foundation/data/TimeSpan.h"

class TextLabel;
class UINavButton;
class UINavButtonTimer;

// A button that shows a video, or counts down to the next one.
class UIAdButton final : public Component {
public:
    static void Describe(Fields<UIAdButton>& f);

    void SetAdActive(bool isActive);
    void SetText(std::string_view text);
    void UpdateTimer(TimeSpan time);

private:
    Ref<SceneObject> m_videoImage;
    Ref<UINavButtonTimer> m_timer;  // may be none
    Ref<UINavButton> m_button;
    Ref<TextLabel> m_textLabel;

    bool m_isActive = false;
};
