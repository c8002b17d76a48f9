#include "engine/input/Selection.h"

#include "engine/core/PerRun.h"
#include "engine/input/PointerEvents.h"

namespace {

struct SelectionState {
    Ref<SceneObject> object;
    Selection::Look look = Selection::Look::Unmarked;
};

}  // namespace

SceneObject* Selection::Current() { return PerRun<SelectionState>().object; }

bool Selection::IsMarked() { return Current() && PerRun<SelectionState>().look == Look::Marked; }

void Selection::Set(SceneObject* object, Look look) {
    SelectionState& state = PerRun<SelectionState>();
    SceneObject* before = state.object;
    state = {object, look};
    if (before != object) PointerEvents::Deliver(before, &ISelectionHandler::OnDeselected);
}
