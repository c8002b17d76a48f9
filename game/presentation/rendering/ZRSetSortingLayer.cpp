/*
 * Once, on the first frame, hands the authored layer and order to the renderer beside it. A name
 * the renderer refuses is logged with the object's path, yet the order is still set.
 */
#include "game/presentation/rendering/ZRSetSortingLayer.h"

#include <fmt/format.h>
#include "engine/data/Fields.h"
#include "engine/render/Renderer.h"
#include "engine/scene/SceneObject.h"

void ZRSetSortingLayer::Describe(Fields<ZRSetSortingLayer>& f) {
    f.Base<Component>();
    FIELD(m_sortingLayerName);
    FIELD(m_sortingOrder);
}

void ZRSetSortingLayer::ApplyLayer() {
    Renderer* renderer = Object().Get<Renderer>();
    if (!renderer) return;
    if (!m_sortingLayerName.empty() && !renderer->SetSortingLayer(m_sortingLayerName))
        Log::Warning(fmt::format("{}: no sorting layer '{}'", Object().Path(), m_sortingLayerName));
    renderer->sortingOrder = m_sortingOrder;
}
