#include "engine/scene/ObjectCopier.h"

#include <algorithm>

#include "engine/data/ClassInfo.h"
#include "engine/data/Event.h"
#include "engine/data/FieldWalk.h"
#include "engine/scene/SceneObject.h"

SceneObject& ObjectCopier::CopyTree(const SceneObject& original) {
    assert(original.IsAlive());
    SceneObject& copy = CopyStructure(original);
    CopyComponents(original);
    ForgetTwins(original);
    return copy;
}

Component& ObjectCopier::Specialise(Component& general, const ClassInfo& subclass) {
    SceneObject& object = general.Object();
    Component& special = object.Attach(subclass);
    special.m_enabled = general.m_enabled;
    object.m_components.pop_back();
    *std::ranges::find(object.m_components, &general) = &special;

    const SceneObject* root = &object;
    while (root->Parent()) root = root->Parent();
    TwinOf(general) = &special;
    CopyFields(special.As(general.Class().id), general.WholeObject(), general.Class());
    RepointTree(*root);
    TwinOf(general) = nullptr;
    delete static_cast<Referable*>(&general);
    return special;
}

Referable*& ObjectCopier::TwinOf(const Referable& original) { return Referable::s_slots[original.m_slot].twin; }

SceneObject& ObjectCopier::CopyStructure(const SceneObject& original) {
    auto* copy = new SceneObject(original.m_name);
    TwinOf(original) = copy;
    if (!original.m_tag.empty()) copy->m_tag = original.m_tag;
    copy->m_authoredAt = original.m_authoredAt;
    copy->m_layer = original.m_layer;
    copy->m_active = original.m_active;
    copy->m_static = original.m_static;
    copy->SetLocalPosition(original.LocalPosition());
    copy->SetLocalRotation(original.LocalRotation());
    copy->SetLocalScale(original.LocalScale());

    copy->m_components.reserve(original.m_components.size());
    for (const Component* component : original.m_components) {
        Component& twin = copy->Attach(component->Class());
        twin.m_enabled = component->m_enabled;
        TwinOf(*component) = &twin;
    }
    for (const SceneObject* child : original.Children()) CopyStructure(*child).Link(copy, nullptr);
    return *copy;
}

void ObjectCopier::CopyComponents(const SceneObject& original) {
    for (const Component* component : original.m_components)
        CopyFields(static_cast<Component*>(TwinOf(*component))->WholeObject(), component->WholeObject(),
                   component->Class());
    for (const SceneObject* child : original.Children()) CopyComponents(*child);
}

void ObjectCopier::ForgetTwins(const SceneObject& original) {
    TwinOf(original) = nullptr;
    for (const Component* component : original.m_components) TwinOf(*component) = nullptr;
    for (const SceneObject* child : original.Children()) ForgetTwins(*child);
}

void ObjectCopier::CopyFields(void* to, const void* from, const ClassInfo& info) {
    for (const FieldInfo& field : info.fields) CopyValue(field.In(to), field.In(from), *field.type);
}

void ObjectCopier::CopyValue(void* to, const void* from, const FieldType& type) {
    switch (type.kind) {
    case FieldType::Kind::Value:
    case FieldType::Kind::Asset: return type.assign(to, from);
    case FieldType::Kind::Reference: return Repoint(*static_cast<RefBase*>(to) = *static_cast<const RefBase*>(from));
    case FieldType::Kind::Record: return CopyFields(to, from, type.record());
    case FieldType::Kind::Event: return type.calls(to).SetCalls(Repointed(type.calls(const_cast<void*>(from)).Calls()));
    case FieldType::Kind::Owned: {
        const FieldType::Held held = type.held(from);
        if (void* made = type.renew(to, held.object ? held.info : nullptr)) CopyFields(made, held.object, *held.info);
        return;
    }
    case FieldType::Kind::List:
        if (type.assign) return type.assign(to, from);
        for (size_t i = 0, count = type.refill(to, type.size(from)); i < count; ++i) {
            const void* original = nullptr;
            type.withItem(const_cast<void*>(from), i, [&](void* item) { original = item; });
            type.withItem(to, i, [&original, &type](void* item) { CopyValue(item, original, *type.item); });
        }
        return;
    }
}

void ObjectCopier::RepointTree(const SceneObject& object) {
    for (const Component* component : object.m_components)
        ForEachLeaf(component->WholeObject(), component->Class(), [](const FieldLeaf& leaf) {
            if (leaf.type.kind == FieldType::Kind::Reference) Repoint(*static_cast<RefBase*>(leaf.value));
            if (leaf.type.kind != FieldType::Kind::Event) return;
            BoundCalls& calls = leaf.type.calls(leaf.value);
            calls.SetCalls(Repointed(calls.Calls()));
        });
    for (const SceneObject* child : object.Children()) RepointTree(*child);
}

std::vector<BoundCall> ObjectCopier::Repointed(std::vector<BoundCall> calls) {
    for (BoundCall& call : calls) {
        Repoint(call.target);
        Repoint(call.object);
        if (auto* object = call.constant ? std::get_if<Ref<SceneObject>>(&call.constant->value) : nullptr)
            Repoint(*object);
    }
    return calls;
}

void ObjectCopier::Repoint(RefBase& reference) {
    const Referable* owner = reference.Owner();
    Referable* twin = owner ? TwinOf(*owner) : nullptr;
    if (!twin) return;
    // The twin is of the same class or a subclass, so the base or interface referred to lies at the same offset in it.
    const ptrdiff_t offset = static_cast<const char*>(reference.Pointer()) - reinterpret_cast<const char*>(owner);
    reference = RefBase(reinterpret_cast<char*>(twin) + offset, *twin);
}
