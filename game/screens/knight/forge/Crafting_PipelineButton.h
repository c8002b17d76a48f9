#pragma once

#include "engine/scene/Component.h"

class Crafting_PipelineSelectionArea;
class Image;
class TextLabel;

// A button for one of the forge's pipelines, which says how it stands.
class Crafting_PipelineButton final : public Component {
public:
    enum class State { Locked, Available, InProgress, Completed };

    static void Describe(Fields<Crafting_PipelineButton>& f);

    void Refresh(bool selected);
    void Select();
    void Hurry(int pipelineIndex);

    void OnFrame(float dt) override;

private:
    void ShowState(State state);
    void ShowLock();
    void UpdateInProgressState();

    Ref<Crafting_PipelineSelectionArea> m_parentArea;  // the template has none
    Ref<TextLabel> m_availableText, m_lockedText, m_inProgressText, m_timeRemainingText, m_completedText;
    Ref<Image> m_itemIconBG, m_itemIcon;
    Ref<SceneObject> m_selected;  // the marker
    int m_pipelineIndex = 0;

    State m_state = State::Locked;
    int m_shownSeconds = -1;
};
