#pragma once

#include <string>

#include "engine/scene/Component.h"

class Canvas;
class ZRUICommon;

// The root of a screen-group scene. It hands itself and the screens below it to the screen manager.
class ZRUIScreenGroup final : public Component {
public:
    // When a group is kept loaded. One without any is loaded while its screen is shown.
    static constexpr int Usage_FrontEnd = 1;
    static constexpr int Usage_Game = 2;
    static constexpr int Usage_Prologue = 4;

    static void Describe(Fields<ZRUIScreenGroup>& f);

    const std::string& GetSceneName() const { return ThisScene; }

    void OnCreated() override;

    Ref<ZRUICommon> UICommon;
    Ref<Canvas> UICanvas;     // may be none
    std::string ThisScene;    // as in ScreenGroups.cpp
    std::string ParentScene;  // loaded with it when its scene is opened by itself
    bool m_dontUseSafeZone = false;
};
