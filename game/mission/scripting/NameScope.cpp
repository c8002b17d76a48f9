#include "game/mission/scripting/NameScope.h"

#include "engine/data/Fields.h"

namespace NameScopeSource {

void ReplaceIn(void* value, const FieldType& type, const std::string& name);

void ReplaceIn(void* record, const ClassInfo& info, const std::string& name) {
    for (const FieldInfo& field : info.fields) ReplaceIn(field.In(record), *field.type, name);
}

void ReplaceIn(void* value, const FieldType& type, const std::string& name) {
    if (type.id == kClassId<std::string>) {
        std::string& text = *static_cast<std::string*>(value);
        if (const size_t mark = text.find('$'); mark != text.npos) text.replace(mark, 1, name);
    } else if (type.kind == FieldType::Kind::Record) {
        ReplaceIn(value, type.record(), name);
    } else if (type.kind == FieldType::Kind::Owned) {
        if (const FieldType::Held held = type.held(value); held.object) ReplaceIn(held.object, *held.info, name);
    } else if (type.kind == FieldType::Kind::List) {
        for (size_t i = 0; i < type.size(value); ++i)
            type.withItem(value, i, [&](void* item) { ReplaceIn(item, *type.item, name); });
    }
}

}  // namespace NameScopeSource

void NameScope::Describe(Fields<NameScope>& f) { f.Base<Component>(); }

void NameScope::OnLoaded() {
    for (const Component* component : Object().GetAllBelow<Component>(Hidden::Include))
        NameScopeSource::ReplaceIn(component->WholeObject(), component->Class(), Object().Name());
}
