#include "game/ui/widgets/ZRUIObjectListHelper.h"

#include "engine/scene/SceneObject.h"

void ZRUIObjectListHelper::RepopulateObjectList(int count, const SceneObject& entryTemplate, SceneObject& list) {
    for (int i = 0; i < count; ++i)
        (i < list.ChildCount() ? list.Child(i) : entryTemplate.Copy({.parent = &list})).SetActive(true);
    DepopulateItemList(entryTemplate, list, count);
}

// At once, so that a list that is filled twice in one frame does not take a doomed entry back into use.
void ZRUIObjectListHelper::DepopulateItemList(const SceneObject& entryTemplate, SceneObject& list, int startIndex) {
    for (int i = list.ChildCount() - 1; i >= std::max(startIndex, 0); --i) {
        SceneObject& entry = list.Child(i);
        entry.SetActive(false);
        if (&entry != &entryTemplate) entry.DestroyNow();
    }
}
