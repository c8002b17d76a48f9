#include "engine/data/FieldWalk.h"

namespace field_walk {
namespace {

struct Walk {
    void Into(void* value, const FieldType& type) const {
        switch (type.kind) {
        case FieldType::Kind::Value:
        case FieldType::Kind::Reference:
        case FieldType::Kind::Asset:
        case FieldType::Kind::Event: return visit({field, type, value});
        case FieldType::Kind::Record: return ForEachLeaf(value, type.record(), visit);
        case FieldType::Kind::Owned:
            if (const FieldType::Held held = type.held(value); held.object) ForEachLeaf(held.object, *held.info, visit);
            return;
        case FieldType::Kind::List:
            for (size_t i = 0; i < type.size(value); ++i)
                type.withItem(value, i, [this, &type](void* item) { Into(item, *type.item); });
            return;
        }
    }

    const FieldInfo& field;
    const std::function<void(const FieldLeaf&)>& visit;
};

}  // namespace
}  // namespace field_walk

void ForEachLeaf(void* record, const ClassInfo& info, const std::function<void(const FieldLeaf&)>& visit) {
    for (const FieldInfo& field : info.fields) field_walk::Walk{field, visit}.Into(field.In(record), *field.type);
}
