#pragma once

#include "engine/scene/Component.h"

// Keeps the cells of its object's grid as wide, or as high, as the grid.
class SizeGridCellToFit : public Component {
public:
    static void Describe(Fields<SizeGridCellToFit>& f);
    void OnFrame(float dt) override;

    bool cellWidth = true;
    bool cellHeight = false;
};
