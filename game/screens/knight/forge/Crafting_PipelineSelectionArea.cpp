#include "game/screens/knight/forge/Crafting_PipelineSelectionArea.h"

#include <algorithm>

#include "engine/data/Fields.h"
#include "game/screens/knight/forge/Crafting_PipelineButton.h"
#include "game/screens/knight/forge/ForgeAccess.h"
#include "game/screens/knight/forge/UIScreen_Crafting.h"

void Crafting_PipelineSelectionArea::Describe(Fields<Crafting_PipelineSelectionArea>& f) {
    f.Base<Component>();
    FIELD(m_pipelineButtons).Required();
    FIELD(m_parentScreen).Required();
}

void Crafting_PipelineSelectionArea::Refresh() {
    const int selected = forge::Pipelines().GetCurrentlySelectedPipelineIndex();
    for (int i = 0; i < std::ssize(m_pipelineButtons); ++i) m_pipelineButtons[i]->Refresh(i == selected);
}

void Crafting_PipelineSelectionArea::SelectPipeline(int pipeline) {
    forge::Pipelines().SetCurrentlySelectedPipeline(pipeline);
    UIScreen_Crafting::SetMode(CraftingScreenMode::Crafting);
    Refresh();
    m_parentScreen->RefreshAll();
}

void Crafting_PipelineSelectionArea::SelectAppropriatePipeline() {
    const int completed = forge::Pipelines().GetFirstCompletedPipeline();
    SelectPipeline(completed >= 0 ? completed : std::max(0, forge::Pipelines().GetFirstFreePipeline()));
}

void Crafting_PipelineSelectionArea::SelectNoPipeline() { forge::Pipelines().SetCurrentlySelectedPipeline(-1); }

void Crafting_PipelineSelectionArea::SkipCrafting(int pipelineIndex) { m_parentScreen->SkipCrafting(pipelineIndex); }
