/*
 * Derives from a C++ type the constant FieldType through which untyped code can parse, format,
 * copy, hold or resize a field. kFieldType asks FieldTypeOf for it: specialisations cover
 * references, events, pointers, optionals, vectors and arrays, and the primary template takes the
 * rest as text values or described records. Containers refer to the FieldType of their items, so
 * nested types are built up recursively. The functions cast a void pointer straight to the field's
 * type, so they must only be given the address of a field of exactly that type.
 */
#pragma once

#include <array>
#include <typeinfo>

#include "engine/assets/Assets.h"
#include "engine/data/ClassInfo.h"
#include "engine/data/Event.h"
#include "engine/data/Values.h"

// Turns a field's C++ type into its FieldType. Only Fields.h needs this.

template <class T>
class Fields;

template <class T>
const ClassInfo& ClassOf();

template <class T>
concept Described = requires(Fields<T>& f) {
    T::Describe(f);
};

template <class T>
concept TextValue = requires(std::string_view text, T& value) {
    ParseValue(text, value);
    FormatValue(value);
};

namespace detail {

const ClassInfo* RegisteredClass(const std::type_info& type);

// Measures how far Base lies inside T by converting a made-up address, without an object. The
// address must not be null, since a null pointer converts to null and the distance would be lost.
// If Base starts 16 bytes in, 0x10000 becomes 0x10010 and the result is 16. Base must not be
// virtual, because that conversion would read the object.
template <class T, class Base>
ptrdiff_t BaseOffset() {
    constexpr uintptr_t kAnywhere = 0x10000;
    return reinterpret_cast<uintptr_t>(static_cast<Base*>(reinterpret_cast<T*>(kAnywhere))) - kAnywhere;
}

template <class T>
void Assign(void* to, const void* from) {
    *static_cast<T*>(to) = *static_cast<const T*>(from);
}

template <class T>
struct FieldTypeOf {
    static_assert(TextValue<T> || Described<T>, "this type cannot be a field: it needs ParseValue or Describe");

    static constexpr FieldType Make() {
        // A type that has both a text form and a Describe function is treated as a text value.
        if constexpr (TextValue<T>) {
            return {.kind = FieldType::Kind::Value,
                    .id = kClassId<T>,
                    .assign = Assign<T>,
                    .parse = [](std::string_view text, void* v) { return ParseValue(text, *static_cast<T*>(v)); },
                    .format = [](const void* v) { return FormatValue(*static_cast<const T*>(v)); }};
        } else {
            // ClassOf is stored, not called: the FieldType stays a compile-time constant, and the
            // class table is only asked for when it is used.
            return {.kind = FieldType::Kind::Record, .id = kClassId<T>, .record = ClassOf<T>};
        }
    }
};

}  // namespace detail

// There is one object for each type, so its address can be kept in a FieldInfo or as a list's item
// type, and compared. A specialisation of FieldTypeOf must be declared before the first use of
// this for its type.
template <class T>
inline constexpr FieldType kFieldType = detail::FieldTypeOf<T>::Make();

namespace detail {

template <class T>
struct FieldTypeOf<Ref<T>> {
    // Needs no functions, because FieldReader treats the field as a RefBase and learns the wanted
    // class from id.
    static constexpr FieldType Make() { return {.kind = FieldType::Kind::Reference, .id = kClassId<T>}; }
};

template <class... Value>
struct FieldTypeOf<Event<Value...>> {
    static constexpr FieldType Make() {
        return {.kind = FieldType::Kind::Event,
                .id = kClassId<BoundCalls>,
                .calls = [](void* event) -> BoundCalls& { return *static_cast<Event<Value...>*>(event); },
                .sample = Event<Value...>::Sample};
    }
};

// For pointers that own a described class. It leaves assign null, since assigning a shared_ptr
// would make two owners share one object and a unique_ptr cannot be copied.
template <class Pointer, class T>
constexpr FieldType OwnedPointerType() {
    return {.kind = FieldType::Kind::Owned,
            .id = kClassId<T>,
            .record = ClassOf<T>,
            .held = [](const void* owner) -> FieldType::Held {
                T* object = static_cast<const Pointer*>(owner)->get();
                if constexpr (std::is_polymorphic_v<T>) {
                    // The dynamic type decides which table applies. The cast to void gives the
                    // start of the whole object, from which that table's offsets count. A subclass
                    // that is not registered is treated as a plain T.
                    const ClassInfo* actual = object ? RegisteredClass(typeid(*object)) : nullptr;
                    if (actual) return {dynamic_cast<void*>(object), actual};
                }
                return {object, &ClassOf<T>()};
            },
            .renew =
                [](void* owner, const ClassInfo* info) {
                    // The owner gets the T part, while the caller gets the whole object to go with
                    // info's offsets. If T lies 16 bytes in, the pointer holds object + 16. The
                    // caller must make sure that info is a T; null only empties the owner.
                    void* object = info ? info->create() : nullptr;
                    static_cast<Pointer*>(owner)->reset(object ? static_cast<T*>(info->Cast(object, kClassId<T>))
                                                               : nullptr);
                    return object;
                }};
}

template <class T>
struct FieldTypeOf<std::unique_ptr<T>> {
    static constexpr FieldType Make() { return OwnedPointerType<std::unique_ptr<T>, T>(); }
};

template <class T>
struct FieldTypeOf<std::shared_ptr<T>> {
    using Pointer = std::shared_ptr<T>;

    static constexpr FieldType Make() {
        // Assets are shared, so here plain assignment is the right copy.
        if constexpr (std::is_base_of_v<Asset, T>) {
            return {
                .kind = FieldType::Kind::Asset,
                .id = kClassId<T>,
                .assign = Assign<Pointer>,
                .loadAsset =
                    [](std::string_view path, void* value) {
                        Pointer loaded = Assets::Load<std::remove_const_t<T>>(path);
                        // An empty path clears the field and counts as success; a path that fails
                        // to load leaves the old asset.
                        if (loaded || path.empty()) *static_cast<Pointer*>(value) = loaded;
                        return loaded || path.empty();
                    },
                .asset = [](const void* value) -> const Asset* { return static_cast<const Pointer*>(value)->get(); }};
        } else {
            return OwnedPointerType<Pointer, T>();
        }
    }
};

template <class T>
struct FieldTypeOf<std::optional<T>> {
    using Optional = std::optional<T>;

    static constexpr FieldType Make() {
        if constexpr (TextValue<T>) {
            return {.kind = FieldType::Kind::Value,
                    .id = kClassId<Optional>,
                    .assign = Assign<Optional>,
                    .parse =
                        [](std::string_view text, void* value) {
                            // Parsing into a temporary keeps the old value when the text cannot be
                            // read. Empty text means no value.
                            T parsed{};
                            if (!text.empty() && !ParseValue(text, parsed)) return false;
                            *static_cast<Optional*>(value) = text.empty() ? Optional() : parsed;
                            return true;
                        },
                    .format =
                        [](const void* value) {
                            const auto& optional = *static_cast<const Optional*>(value);
                            return optional ? FormatValue(*optional) : std::string();
                        }};
        } else {
            return {.kind = FieldType::Kind::Owned,
                    .id = kClassId<T>,
                    .record = ClassOf<T>,
                    .held = [](const void* owner) -> FieldType::Held {
                        const auto& optional = *static_cast<const Optional*>(owner);
                        return {optional ? const_cast<T*>(&*optional) : nullptr, &ClassOf<T>()};
                    },
                    .renew = [](void* owner, const ClassInfo* info) -> void* {
                        auto& optional = *static_cast<Optional*>(owner);
                        optional.reset();
                        // An optional stores the T itself and has no room for a subclass, so any
                        // other class, or null, leaves it empty.
                        return info == &ClassOf<T>() ? &optional.emplace() : nullptr;
                    }};
        }
    }
};

// Builds what vectors and arrays have in common; they differ in refill, which each passes in.
template <class List>
constexpr FieldType ListType(size_t (*refill)(void*, size_t)) {
    using Item = typename List::value_type;
    FieldType type{.kind = FieldType::Kind::List,
                   .id = kClassId<List>,
                   .item = &kFieldType<Item>,
                   .size = [](const void* list) { return static_cast<const List*>(list)->size(); },
                   .refill = refill,
                   .truncate =
                       []([[maybe_unused]] void* list, [[maybe_unused]] size_t count) {
                           // Only a container with pop_back can shrink. An array keeps its length,
                           // and the call does nothing.
                           if constexpr (requires(List & items) { items.pop_back(); })
                               static_cast<List*>(list)->resize(count);
                       },
                   .withItem =
                       [](void* value, size_t index, const std::function<void(void*)>& use) {
                           List& list = *static_cast<List*>(value);
                           if constexpr (std::is_same_v<Item, bool>) {  // a vector's flags have no address
                               bool flag = list[index];
                               use(&flag);
                               list[index] = flag;
                           } else {
                               // The address is valid only during the call, so use must not keep
                               // it.
                               use(&list[index]);
                           }
                       }};
    // Lists whose items have no text form leave assign null.
    if constexpr (TextValue<Item>) type.assign = Assign<List>;
    return type;
}

template <class T>
struct FieldTypeOf<std::vector<T>> {
    static constexpr FieldType Make() {
        return ListType<std::vector<T>>([](void* list, size_t count) {
            *static_cast<std::vector<T>*>(list) = std::vector<T>(count);
            return count;
        });
    }
};

template <class T, size_t N>
struct FieldTypeOf<std::array<T, N>> {
    static constexpr FieldType Make() {
        // Nothing is reset here: with N = 3, a count of 5 gives 3, and a count of 2 gives 2 and
        // leaves the third item alone.
        return ListType<std::array<T, N>>([](void*, size_t count) { return count < N ? count : N; });
    }
};

}  // namespace detail
