#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/scene/Component.h"

class Image;
class TextLabel;
class UINavButton;

// Plays one of the game's own adverts over everything, with a button that ends it at any time.
class AdvertPage final : public Component {
public:
    static constexpr int kStepOrder = -200;  // before whatever else asks for the back key
    static constexpr float kDuration = 8;    // real seconds

    struct Showing {
        std::string spot;                // a template of assets/templates/adverts/
        bool pays = false;               // and says so
        std::function<void()> onEnded;   // it has been seen whole
        std::function<void()> onClosed;  // by the player, whenever they like
    };

    static void Describe(Fields<AdvertPage>& f);
    static AdvertPage& Open(Showing showing);
    // Each once before any comes again.
    static std::string_view NextSpot();

    void Close();

    void OnFrame(float dt) override;

private:
    void ShowTime();

    Ref<SceneObject> m_stage;
    Ref<TextLabel> m_status;
    Ref<Image> m_ring;
    Ref<UINavButton> m_closeButton;

    Showing m_showing;
    float m_time = 0;  // seconds
    int m_secondsShown = -1;
};
