/*
 * Copies the size of the object's grid into its cell size each frame, in the directions chosen by
 * two flags.
 */
#include "game/ui/widgets/SizeGridCellToFit.h"

#include "engine/canvas/LayoutGroups.h"
#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"

void SizeGridCellToFit::Describe(Fields<SizeGridCellToFit>& f) {
    f.Base<Component>();
    FIELD(cellWidth);
    FIELD(cellHeight);
}

void SizeGridCellToFit::OnFrame(float) {
    auto* grid = Object().Get<GridLayout>();
    if (!grid) return;
    const Vec2 whole = grid->GetRect().Size();
    // A side that is not fitted keeps its present size.
    grid->SetCellSize({cellWidth ? whole.x : grid->CellSize().x, cellHeight ? whole.y : grid->CellSize().y});
}
