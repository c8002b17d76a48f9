#pragma once

#include <cstdint>
#include <initializer_list>
#include <optional>
#include <span>
#include <string_view>
#include <type_traits>
#include <vector>

// Gives an enumeration the one table of member names that files, saves, logs and text ids share:
//
//     enum class Side { Left, Right };
//     ENUM_NAMES(Side, Left, Right)
//
// Inside a class, write `friend ENUM_NAMES(...)`.
#define ENUM_NAMES(Enum, ...)                                            \
    inline const EnumTable<Enum>& NamesOf(Enum) {                        \
        using enum Enum;                                                 \
        static const EnumTable<Enum> table(#__VA_ARGS__, {__VA_ARGS__}); \
        return table;                                                    \
    }

namespace detail {
std::vector<std::string_view> SplitMemberNames(std::string_view list);
}

template <class E>
struct EnumTable {
    EnumTable(std::string_view list, std::initializer_list<E> members)
        : names(detail::SplitMemberNames(list)), values(members) {}

    std::vector<std::string_view> names;
    std::vector<E> values;
};

template <class E>
concept NamedEnum = std::is_enum_v<E> && requires(E value) {
    NamesOf(value);
};

// The members in the order of their table.
template <NamedEnum E>
std::span<const E> EnumValues() {
    return NamesOf(E{}).values;
}

// Empty for a value that is no member.
template <NamedEnum E>
std::string_view EnumName(E value) {
    const auto& table = NamesOf(value);
    for (size_t i = 0; i < table.values.size(); ++i)
        if (table.values[i] == value) return table.names[i];
    return {};
}

template <NamedEnum E>
std::optional<E> EnumFromName(std::string_view name) {
    const auto& table = NamesOf(E{});
    for (size_t i = 0; i < table.names.size(); ++i)
        if (table.names[i] == name) return table.values[i];
    return std::nullopt;
}

// A set of the members of an enumeration whose values are bits. In files: "FrontEnd|InGame".
template <class E>
struct Flags {
    constexpr Flags() = default;
    constexpr Flags(E member) : bits(static_cast<uint32_t>(member)) {}
    constexpr Flags(std::initializer_list<E> members) {
        for (E member : members) Set(member);
    }

    constexpr bool Has(Flags all) const { return (bits & all.bits) == all.bits; }
    constexpr bool HasAny(Flags any) const { return (bits & any.bits) != 0; }
    constexpr void Set(Flags members, bool on = true) { bits = on ? bits | members.bits : bits & ~members.bits; }
    constexpr bool operator==(const Flags&) const = default;

    uint32_t bits = 0;
};
