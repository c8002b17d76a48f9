#include "engine/scene/StandIns.h"

#include "engine/data/ClassRegistry.h"
#include "engine/scene/Scenes.h"

namespace stand_ins {
namespace {

using Visit = std::function<void(const FieldInfo& field, RefBase& reference, ClassId wanted)>;

void VisitMissing(void* record, const ClassInfo& info, const Visit& visit);

void VisitMissing(void* value, const FieldType& type, const FieldInfo& field, const Visit& visit) {
    switch (type.kind) {
    case FieldType::Kind::Value:
    case FieldType::Kind::Asset:
    case FieldType::Kind::Event: return;
    case FieldType::Kind::Reference:
        if (auto& reference = *static_cast<RefBase*>(value); field.required && !reference.Pointer())
            visit(field, reference, type.id);
        return;
    case FieldType::Kind::Record: return VisitMissing(value, type.record(), visit);
    case FieldType::Kind::Owned:
        if (const FieldType::Held held = type.held(value); held.object) VisitMissing(held.object, *held.info, visit);
        return;
    case FieldType::Kind::List:
        if (type.assign) return;  // of plain values
        for (size_t i = 0; i < type.size(value); ++i)
            type.withItem(value, i, [&](void* item) { VisitMissing(item, *type.item, field, visit); });
        return;
    }
}

// The required Refs of a record, and of the records in it, that are none.
void VisitMissing(void* record, const ClassInfo& info, const Visit& visit) {
    for (const FieldInfo& field : info.fields) VisitMissing(field.In(record), *field.type, field, visit);
}

// Outside its user's tree, whose children may be counted or cleared, and below a hidden object, as its user may show
// it.
SceneObject& CreateStandIn(std::string_view name) {
    SceneObject& cover = Scenes::Persistent().CreateRoot("StandIn");
    cover.SetActive(false);
    return SceneObject::Create(std::string(name), &cover);
}

}  // namespace
}  // namespace stand_ins

std::vector<std::string_view> StandIns::SupplyTo(Component& component) {
    std::vector<std::string_view> supplied;
    stand_ins::VisitMissing(component.WholeObject(), component.Class(),
                            [&supplied](const FieldInfo& field, RefBase& reference, ClassId wanted) {
                                reference = FindOrAdd(stand_ins::CreateStandIn(field.name), wanted);
                                supplied.push_back(field.name);
                            });
    return supplied;
}

// What a stand-in requires in its turn joins it on the same object, so that two classes may require each other.
RefBase StandIns::FindOrAdd(SceneObject& standIn, ClassId wanted) {
    if (wanted == kClassId<SceneObject>) return {&standIn, standIn};
    for (Component* present : standIn.Components())
        if (void* match = present->As(wanted)) return {match, *present};

    const ClassInfo* info = ClassRegistry::FindMakeable(wanted);
    assert(info && "no class of a required field is in the ClassRegistry");
    Component& added = standIn.Attach(*info);
    stand_ins::VisitMissing(added.WholeObject(), *info, [&standIn](const FieldInfo&, RefBase& reference, ClassId next) {
        reference = FindOrAdd(standIn, next);
    });
    return {added.As(wanted), added};
}
