#pragma once

#include "engine/scene/Component.h"

// The host of the game between missions: it brings up the saved game and the screens, and opens on "Home".
class FrontEnd final : public Component {
public:
    static void Describe(Fields<FrontEnd>& f);
    static FrontEnd* GetInstance() { return s_instance; }  // none in a mission

    void OnCreated() override;
    void OnDestroyed() override;

    Ref<Camera> m_FE3DCamera;

private:
    Routine Open();

    static inline Ref<FrontEnd> s_instance;
};
