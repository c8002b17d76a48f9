#pragma once

#include "engine/scene/Component.h"

class Image;
class ZRUIScreenButton;

// While a button cannot be pressed, its sign fades and a padlock shows.
class UILockedLook final : public Component {
public:
    static void Describe(Fields<UILockedLook>& f);

    void OnLateFrame(float dt) override;

private:
    Ref<ZRUIScreenButton> m_button;
    Ref<Image> m_sign;
    Ref<Image> m_padlock;
};
