#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/scene/Component.h"

class Image;
class RawImage;
class Texture;
class TextLabel;
class UINavButton;

// A line of a SimulatedPage's list: a picture or a sign, two texts, and something to press.
class SimulatedPageRow final : public Component {
public:
    struct Contents {
        std::string title;
        std::string detail;
        std::string sprite = "ui/Basic#Diamond";
        std::shared_ptr<Texture> picture;  // in place of the sprite
        std::string action;                // the button's caption; without one there is no button
        std::function<void(SimulatedPageRow&)> onAction;
        bool isDone = false;    // ticked off
        bool isPlayer = false;  // framed, to be found among others
    };

    static void Describe(Fields<SimulatedPageRow>& f);

    void Show(const Contents& contents);
    void SetDone();  // a tick takes the button's place
    void Press();

private:
    Ref<Image> m_sign;
    Ref<RawImage> m_picture;
    Ref<TextLabel> m_title, m_detail;
    Ref<UINavButton> m_button;
    Ref<SceneObject> m_tick;
    Ref<SceneObject> m_frame;

    std::function<void(SimulatedPageRow&)> m_onAction;
};
