#include "game/foundation/runtime/PooledTemplates.h"

#include <unordered_set>

#include "engine/data/FieldWalk.h"
#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/runtime/ZRPoolable.h"

namespace pooled_templates {
namespace {

class Search {
public:
    void VisitTree(const SceneObject& object) {
        for (const Component* component : object.Components())
            VisitFields(component->WholeObject(), component->Class());
        for (const SceneObject* child : object.Children()) VisitTree(*child);
    }

    std::vector<const SceneObject*> found;

private:
    void VisitFields(const void* record, const ClassInfo& info) {
        ForEachLeaf(const_cast<void*>(record), info, [this](const FieldLeaf& leaf) {
            if (leaf.type.kind == FieldType::Kind::Reference) VisitTarget(static_cast<RefBase*>(leaf.value)->Owner());
            if (leaf.type.kind == FieldType::Kind::Asset)
                VisitData(dynamic_cast<const DataAsset*>(leaf.type.asset(leaf.value)));
        });
    }

    void VisitData(const DataAsset* data) {
        const ClassInfo* info = data && m_seen.insert(data).second ? detail::RegisteredClass(typeid(*data)) : nullptr;
        if (info) VisitFields(dynamic_cast<const void*>(data), *info);
    }

    void VisitTarget(const Referable* target) {
        const auto* component = dynamic_cast<const Component*>(target);
        const SceneObject* object = component ? &component->Object() : dynamic_cast<const SceneObject*>(target);
        if (!object || object->Parent() || !object->IsTemplate() || !m_seen.insert(object).second) return;
        if (object->Get<ZRPoolable>()) found.push_back(object);
        VisitTree(*object);
    }

    std::unordered_set<const void*> m_seen;
};

}  // namespace
}  // namespace pooled_templates

std::vector<const SceneObject*> FindPooledTemplates(std::span<const SceneObject* const> roots) {
    pooled_templates::Search search;
    for (const SceneObject* root : roots) search.VisitTree(*root);
    return std::move(search.found);
}
