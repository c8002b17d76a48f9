#include "game/screens/mission/UIScreen_Story.h"

#include "engine/core/PerRun.h"
#include "engine/data/Fields.h"
#include "game/ui/actions/UIActions.h"

void UIScreen_Story::Describe(Fields<UIScreen_Story>& f) {
    f.Base<UIFrontEndScreen>();
    FIELD(m_customLayoutContainer).Required();
}

std::optional<StoryScene>& UIScreen_Story::m_currentScene() { return PerRun<std::optional<StoryScene>>(); }

void UIScreen_Story::SetUp(StoryScene scene) { m_currentScene() = std::move(scene); }

void UIScreen_Story::Enter() {
    const std::optional<StoryScene>& scene = m_currentScene();
    if (scene) m_customLayoutContainer->Open(scene->CustomScene);
    UIFrontEndScreen::Enter();
    if (!scene) UIActions::GoToPreviousScreen();
}
