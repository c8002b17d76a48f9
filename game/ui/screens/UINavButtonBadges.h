#pragma once

#include <memory>

#include "engine/scene/Component.h"
#include "game/foundation/data/TimeSpan.h"

class Image;
class Sprite;
class TextLabel;
class UINavButton;
class ZRUIScreenButton;

// A count on the corner of a button, in a wreath of turning spikes. Its own object stays active; `m_root` is the badge.
class UINavButtonNotifier : public Component {
public:
    static void Describe(Fields<UINavButtonNotifier>& f);

    void SetState(bool enabled, int count, bool altColor);
    UINavButton* GetNavButton() const;

    void OnLateFrame(float dt) override;

protected:
    Ref<SceneObject> m_root;
    Ref<TextLabel> m_label;
    Ref<Image> m_glow;

private:
    Ref<ZRUIScreenButton> m_button;
    std::shared_ptr<Sprite> m_glowNormal, m_glowAlt;
    Ref<SceneObject> m_spikes1, m_spikes2;

    bool m_wanted = false;
    int m_count = -1;
    bool m_altColor = false;
    double m_spikeSpin = 0;  // seconds
};

// A countdown on a button, with one of two glows behind it. Its own object stays active; `m_root` is the badge.
class UINavButtonTimer : public Component {
public:
    static void Describe(Fields<UINavButtonTimer>& f);

    // A time of zero hides it. With both glows asked for they stay as they are.
    void SetState(bool enabled, TimeSpan time, bool glowType1Active, bool glowType2Active);
    void SetState(bool enabled) { SetState(enabled, TimeSpan::Zero(), false, false); }

    void OnLateFrame(float dt) override;

private:
    Ref<UINavButton> m_button;  // may be none
    Ref<SceneObject> m_root;
    Ref<TextLabel> m_label;
    Ref<Image> m_glow, m_glow2;

    bool m_wanted = false;
    TimeSpan m_time;
    bool m_glowing = false;
    double m_spikeSpin = 0;  // seconds
};
