#pragma once

#include <optional>
#include <vector>

#include "engine/core/Ref.h"
#include "engine/math/Math.h"

class SceneObject;

// The free copies of one template, waiting hidden under one holder. The first that came back goes out first.
class ZRPool {
public:
    ZRPool(const SceneObject& source, SceneObject* managerRoot);

    void AddInstance(std::optional<Vec3> vPos = {});
    // Active, and at the top level of its scene. `position` is where a new one is made.
    SceneObject& GetInstance(std::optional<Vec3> position = {});
    void ReturnInstance(SceneObject* instance);  // destroys it when the holder is gone
    void Clear();

    int GetFreeCount() const { return static_cast<int>(m_Instances.size()); }
    int GetTotalCount() const { return m_iTotalInstantiated; }  // free or in use
    const SceneObject* GetTemplate() const { return m_SourceTemplate; }

private:
    Ref<const SceneObject> m_SourceTemplate;
    Ref<SceneObject> m_PoolRoot;
    std::vector<Ref<SceneObject>> m_Instances;
    int m_iTotalInstantiated = 0;
};
