#pragma once

#include <vector>

#include "engine/canvas/Margins.h"
#include "engine/canvas/UIRect.h"
#include "engine/scene/Transform.h"

// What is below its object is seen, and hit, only inside its outline. A canvas that sorts apart escapes it.
class Mask final : public Component, public IRectListener, private PlacementWatcher {
public:
    static void Describe(Fields<Mask>& f);

    bool ShowsGraphic() const { return m_showGraphic; }

    std::vector<Vec2> Outline() const;  // convex, clockwise, in the object's space; empty when nothing shows

    void OnEnabled() override;
    void OnDisabled() override;
    void OnFieldsWritten() override { MarkChanged(); }
    void OnRectChanged() override { MarkChanged(); }

private:
    void OnMoved() override { MarkChanged(); }
    void MarkChanged();

    Margins m_padding;          // inside the rectangle
    Vec4 m_chamfer;             // cut off at each corner, clockwise from the top left
    bool m_showGraphic = true;  // the one on its own object
};
