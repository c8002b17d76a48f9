#pragma once

#include <span>
#include <vector>

class SceneObject;

// The templates with a ZRPoolable at their root to which these trees lead: through the described fields of their
// components, hidden ones too, and on through the data assets and templates that those name. In the order of finding.
std::vector<const SceneObject*> FindPooledTemplates(std::span<const SceneObject* const> roots);
