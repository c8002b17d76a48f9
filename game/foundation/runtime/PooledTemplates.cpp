#include "game/foundation/runtime/PooledTemplates.h"

#include <unordered_set>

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
        for (const FieldInfo& field : info.fields) VisitValue(field.In(record), *field.type);
    }

    void VisitValue(const void* value, const FieldType& type) {
        switch (type.kind) {
        case FieldType::Kind::Value:
        case FieldType::Kind::Event: return;
        case FieldType::Kind::Reference: return VisitTarget(static_cast<const RefBase*>(value)->Owner());
        case FieldType::Kind::Asset: return VisitData(dynamic_cast<const DataAsset*>(type.asset(value)));
        case FieldType::Kind::Record: return VisitFields(value, type.record());
        case FieldType::Kind::Owned:
            if (const FieldType::Held held = type.held(value); held.object) VisitFields(held.object, *held.info);
            return;
        case FieldType::Kind::List:
            if (type.assign) return;  // of plain values
            for (size_t i = 0; i < type.size(value); ++i)
                type.withItem(const_cast<void*>(value), i, [this, &type](void* item) { VisitValue(item, *type.item); });
            return;
        }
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
