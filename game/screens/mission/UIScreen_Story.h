#pragma once

#include <optional>

#include "game/liveops/guidance/StoryScene.h"
#include "game/shell/frontend/UIFrontEndScreen.h"

// One page of the story: a layout with its pictures and texts. Choose the scene first, then activate the screen.
class UIScreen_Story final : public UIFrontEndScreen {
public:
    static void Describe(Fields<UIScreen_Story>& f);
    static void SetUp(StoryScene scene);

    void Enter() override;

private:
    static std::optional<StoryScene>& m_currentScene();  // none before the first SetUp

    Ref<ZRUICustomLayoutGroup> m_customLayoutContainer;
};
