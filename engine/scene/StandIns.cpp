#include "engine/scene/StandIns.h"

#include "engine/data/ClassRegistry.h"
#include "engine/data/FieldWalk.h"
#include "engine/scene/Scenes.h"

namespace stand_ins {
namespace {

using Visit = std::function<void(const FieldInfo& field, RefBase& reference, ClassId wanted)>;

// The required Refs of a record, and of the records in it, that are none.
void VisitMissing(void* record, const ClassInfo& info, const Visit& visit) {
    ForEachLeaf(record, info, [&visit](const FieldLeaf& leaf) {
        if (!leaf.field.required || leaf.type.kind != FieldType::Kind::Reference) return;
        if (auto& reference = *static_cast<RefBase*>(leaf.value); !reference.Pointer())
            visit(leaf.field, reference, leaf.type.id);
    });
}

// It stands outside its user's tree, whose children may be counted or cleared. Its parent is the one that is hidden,
// so that it stays unseen when its user shows it.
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
