#pragma once

#include <utility>

#include "engine/data/Argument.h"
#include "engine/data/ClassInfo.h"
#include "engine/scene/SceneObject.h"

// Fits Arguments to the parameters of a member function. Only Fields.h needs this.
namespace detail {

template <class P>
struct Parameter {
    using Bare = std::remove_cvref_t<P>;
    using Target = std::remove_cv_t<std::remove_pointer_t<Bare>>;

    static constexpr bool kPlain =
        std::is_same_v<Bare, bool> || std::is_same_v<Bare, int> || std::is_same_v<Bare, float>;
    static constexpr bool kText = std::is_same_v<Bare, std::string> || std::is_same_v<Bare, std::string_view>;
    static constexpr bool kSceneThing = std::is_same_v<Target, SceneObject> || std::is_base_of_v<Component, Target>;

    static bool Accepts(const Argument& argument) {
        if constexpr (kPlain) {
            return std::holds_alternative<Bare>(argument.value);
        } else if constexpr (kText) {
            return std::holds_alternative<std::string>(argument.value);
        } else if constexpr (NamedEnum<Bare>) {
            const auto* member = std::get_if<Argument::EnumMember>(&argument.value);
            return member && EnumFromName<Bare>(member->name);
        } else {
            if (kSceneThing && std::is_pointer_v<Bare> && std::holds_alternative<Ref<SceneObject>>(argument.value))
                return true;
            const auto* record = std::get_if<Argument::Record>(&argument.value);
            return record ? record->type == kClassId<Target> : Address(argument) != nullptr;
        }
    }

    static decltype(auto) Get(const Argument& argument) {
        if constexpr (kPlain) {
            return std::get<Bare>(argument.value);
        } else if constexpr (kText) {
            return std::get<std::string>(argument.value);
        } else if constexpr (NamedEnum<Bare>) {
            return Bare(*EnumFromName<Bare>(std::get<Argument::EnumMember>(argument.value).name));
        } else if constexpr (std::is_pointer_v<Bare>) {
            return Address(argument);
        } else {
            return *Address(argument);
        }
    }

private:
    static Target* Address(const Argument& argument) {
        if (const auto* record = std::get_if<Argument::Record>(&argument.value))
            return static_cast<Target*>(record->address);
        if constexpr (kSceneThing) {
            const auto* object = std::get_if<Ref<SceneObject>>(&argument.value);
            if (!object || !*object) return nullptr;
            if constexpr (std::is_same_v<Target, SceneObject>) {
                return *object;
            } else {
                return (*object)->template Get<Target>();
            }
        }
        return nullptr;
    }
};

template <class... P, size_t... I>
bool AcceptsAll(std::span<const Argument> arguments, std::index_sequence<I...>) {
    return arguments.size() == sizeof...(P) && (Parameter<P>::Accepts(arguments[I]) && ...);
}

template <class T, class... P, class Function>
OperationInfo MakeOperation(std::string_view name, Function function) {
    using Indices = std::index_sequence_for<P...>;
    return {name, 0, [](std::span<const Argument> arguments) { return AcceptsAll<P...>(arguments, Indices()); },
            [function](void* self, [[maybe_unused]] std::span<const Argument> arguments) {
                [&]<size_t... I>(std::index_sequence<I...>) {
                    std::invoke(function, *static_cast<T*>(self), Parameter<P>::Get(arguments[I])...);
                }
                (Indices());
            }};
}

}  // namespace detail
