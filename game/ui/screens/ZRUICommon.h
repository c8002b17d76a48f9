#pragma once

#include "engine/scene/Component.h"

// The three cameras of the UI, and how far a finger must move before it drags. Every screen-group scene brings one, so
// that it can be opened by itself; the screen manager keeps the first and shares it.
class ZRUICommon final : public Component {
public:
    static constexpr int PIXEL_THRESHOLD_NORMAL = 8;
    static constexpr int PIXEL_THRESHOLD_HIGHDPI = 35;
    static constexpr int PIXEL_THRESHOLD_PENCIL = 25;
    static constexpr int PIXEL_THRESHOLD_CLOUD_MOBILE = 20;

    static void Describe(Fields<ZRUICommon>& f);

    void OnFrame(float dt) override;

    Ref<Camera> m_UIBackgroundCamera;
    Ref<Camera> m_UIMainCamera;
    Ref<Camera> m_UIDialogCamera;
    Ref<SceneObject> m_EventSystem;  // hidden in the scene; shown only in the one that is shared

private:
    bool pencilMode = false;
    float m_dpi = 0;  // as last applied
};
