#pragma once

#include <array>

#include "engine/scene/Component.h"
#include "game/items/crafting/GameDataCrafting.h"

class Crafting_PipelineButton;
class UIScreen_Crafting;

// The forge's pipelines, to choose from.
class Crafting_PipelineSelectionArea final : public Component {
public:
    static void Describe(Fields<Crafting_PipelineSelectionArea>& f);

    void Refresh();
    // These three lead the whole screen back from upgrading to forging, and redraw it.
    void SelectPipeline(int pipeline);
    void SelectAppropriatePipeline();  // one with an item to collect, or else a free one
    void SelectFirstPipeline() { SelectPipeline(0); }
    void SelectNoPipeline();
    void SkipCrafting(int pipelineIndex);

private:
    std::array<Ref<Crafting_PipelineButton>, GameDataCrafting::NumPipelines> m_pipelineButtons;
    Ref<UIScreen_Crafting> m_parentScreen;
};
