#pragma once

class SceneObject;

// The template of the entries may itself be a child of the list; it is then used as an entry, and never destroyed.
namespace ZRUIObjectListHelper {

// Afterwards the list's first `count` children are shown, and the others gone.
void RepopulateObjectList(int count, const SceneObject& entryTemplate, SceneObject& list);
void DepopulateItemList(const SceneObject& entryTemplate, SceneObject& list, int startIndex);

}  // namespace ZRUIObjectListHelper
