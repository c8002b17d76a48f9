#pragma once

#include <bit>
#include <typeinfo>

#include "engine/data/ClassInfo.h"
#include "engine/data/FieldTypes.h"
#include "engine/data/Operations.h"
#include "engine/scene/Component.h"

// A class says once what files may set and call, and loading, copying, animating and checking follow from it:
//
//     static void Describe(Fields<Gun>& f);       // in the header
//
//     void Gun::Describe(Fields<Gun>& f) {        // in the source, which includes this file
//         f.Base<Weapon>();
//         f.Base<IPointerClickHandler>();         // interfaces too, or it is not found by them
//         FIELD(m_fRate);
//         FIELD(m_muzzle).Required();             // a Ref that the code follows without asking
//         f.Field("Ammo", &Gun::m_ammo);          // where the file's name is not the member's
//         OPERATION(Reload);
//     }
//
// A field may be any value of Values.h, a Ref to an object or a component, a shared_ptr to an asset, an Event, a
// described record, a unique_ptr, shared_ptr or optional of one, or a vector or array of any of these.
#define FIELD(member) f.Field(#member, &std::remove_reference_t<decltype(f)>::Class::member)
#define OPERATION(member) f.Operation(#member, &std::remove_reference_t<decltype(f)>::Class::member)

// How a field differs from the usual. Valid until the next field is described.
class FieldOptions {
public:
    explicit FieldOptions(FieldInfo& field) : m_field(field) {}

    // For a Ref, or a list of Refs, of a component or its records: a file that leaves one none is reported when it is
    // loaded, and a stand-in takes the place (StandIns.h).
    FieldOptions& Required() { return m_field.required = true, *this; }

    // The XML form of a data resource.
    FieldOptions& AsElement() { return m_field.asElement = true, *this; }
    FieldOptions& ItemsNamed(std::string_view name) { return m_field.itemName = name, *this; }
    FieldOptions& Unwrapped() { return m_field.unwrapped = true, *this; }

private:
    FieldInfo& m_field;
};

template <class T>
class Fields {
public:
    using Class = T;

    explicit Fields(ClassInfo& info) : m_info(info) {}

    template <class B>
    void Base() {
        static_assert(std::is_base_of_v<B, T> && !std::is_same_v<B, T>);
        m_info.Inherit(ClassOf<B>(), detail::BaseOffset<T, B>());
    }

    template <class M, class Owner>
    FieldOptions Field(std::string_view name, M Owner::*member) {
        M T::*own = member;
        // A pointer to a data member is its offset, in the C++ ABI of every platform that we build for.
        return FieldOptions(m_info.fields.emplace_back(FieldInfo{name, &kFieldType<M>, std::bit_cast<ptrdiff_t>(own)}));
    }

    // `apply` says whether it could read the text.
    void Shorthand(std::string_view name, bool (T::*apply)(std::string_view text)) {
        m_info.shorthands.push_back(
            {name, 0, [apply](void* self, std::string_view text) { return (static_cast<T*>(self)->*apply)(text); }});
    }

    // To pick among overloads, name the parameters: f.Operation<int>("Select", &Tabs::Select).
    template <class... P, class R, class Owner>
    void Operation(std::string_view name, R (Owner::*member)(P...)) {
        m_info.operations.push_back(detail::MakeOperation<T, P...>(name, member));
    }
    template <class... P, class R, class Owner>
    void Operation(std::string_view name, R (Owner::*member)(P...) const) {
        m_info.operations.push_back(detail::MakeOperation<T, P...>(name, member));
    }
    template <class... P, class R>
    void Operation(std::string_view name, R (*function)(P...)) {
        m_info.operations.push_back(detail::MakeOperation<T, P...>(name, [function](T&, P... p) { function(p...); }));
    }

private:
    ClassInfo& m_info;
};

namespace detail {

// A step that T hides from us has been overridden as well.
#define KNIGHT_STEP(step, function)                                                                \
    (requires { requires std::is_same_v<decltype(&T::function), decltype(&Component::function)>; } \
         ? 0u                                                                                      \
         : static_cast<uint32_t>(Step::step))

template <class T>
constexpr uint32_t StepsOf() {
    return KNIGHT_STEP(Loaded, OnLoaded) | KNIGHT_STEP(FirstFrame, OnFirstFrame) | KNIGHT_STEP(Frame, OnFrame) |
           KNIGHT_STEP(LateFrame, OnLateFrame) | KNIGHT_STEP(RenderImage, OnRenderImage) |
           KNIGHT_STEP(Contact, OnContact);
}

#undef KNIGHT_STEP

void NameClass(ClassInfo& info, ClassTag& tag);

template <class T>
ClassInfo BuildClass() {
    ClassInfo info;
    info.bases.push_back({kClassId<T>, 0});
    if constexpr (std::is_default_constructible_v<T>) info.create = []() -> void* { return new T(); };
    if constexpr (std::is_base_of_v<Component, T>) {
        static_assert(Described<T>, "every component class has a Describe of its own, which names its base");
        info.steps = StepsOf<T>();
        info.stepOrder = T::kStepOrder;
        info.componentOffset = BaseOffset<T, Component>();
    }
    if constexpr (Described<T>) {
        Fields<T> fields(info);
        T::Describe(fields);
    }
    return info;
}

template <class T>
ClassInfo& MutableClassOf() {
    static ClassInfo info = BuildClass<T>();
    if (!info.id) NameClass(info, g_classTag<T>);
    return info;
}

}  // namespace detail

template <class T>
const ClassInfo& ClassOf() {
    return detail::MutableClassOf<T>();
}
