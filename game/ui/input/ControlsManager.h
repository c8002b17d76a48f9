#pragma once

#include <memory>

#include "engine/math/Curve.h"
#include "engine/scene/Component.h"
#include "game/ui/input/IControlsState.h"

class Texture;

namespace ZR {

// Whom the game asks about kinds of input before it reacts or shows a hint. It also holds the tuning of the zoom and
// the mouse pointer's picture. One lives in the persistent scene; without it, all answers are those of a bare device.
class ControlsManager final : public Component {
public:
    struct ZoomAttributeList {
        static void Describe(Fields<ZoomAttributeList>& f);

        float m_maxZoom = 3.5f;          // a factor
        float m_maxZoomDeltaPerSec = 2;  // of that factor
        Curve m_zoomBlurByZoom;          // strength over the zoom, both 0 to 1
        float m_zoomBlurNarrowSize = 1;
        float m_zoomBlurWideSize = 2;
        float m_zoomBlurMaxIntensity = 0.9f;
    };

    static void Describe(Fields<ControlsManager>& f);
    static ControlsManager* Instance() { return s_instance; }
    static const IControlsState& State();
    static const ZoomAttributeList& ZoomAttributes();

    static bool OnOrEmulatingIOS() { return false; }
    static bool OnOrEmulatingTVOS() { return false; }
    static bool OnOrEmulatingWindowsStore() { return false; }
    static bool OnOrEmulatingWindowsFBCloud() { return false; }

    void Init(std::unique_ptr<IControlsState> state = nullptr);  // none: this platform's
    const IControlsState& GetStateObject();
    const IControlsState& InputState() { return GetStateObject(); }

    void RefreshCursor();  // our pointer while the mouse is in use, the system's otherwise
    void ToggleCursor(bool enabled);

    void OnCreated() override { s_instance = this; }
    void OnFrame(float dt) override;

private:
    static inline Ref<ControlsManager> s_instance;

    std::shared_ptr<Texture> m_mouseCursorTex;
    ZoomAttributeList m_zoomAttributes;

    std::unique_ptr<IControlsState> s_stateObject;
    bool m_cursorEnabled = false;
    bool m_updateCursor = false;
};

}  // namespace ZR
