#pragma once

#include <string_view>
#include <type_traits>

class ClassInfo;

// What stands for a C++ type at run time. There is one for each type, so comparing their addresses compares the types;
// it can be had of a type that is only forward-declared.
struct ClassTag {
    std::string_view name;
    const ClassInfo* info = nullptr;  // once the type has been described
};
using ClassId = const ClassTag*;

namespace detail {

template <class T>
constexpr std::string_view TypeName() {
    const std::string_view signature = __PRETTY_FUNCTION__;
    const size_t begin = signature.find("T = ") + 4;
    return signature.substr(begin, signature.find_first_of(";]", begin) - begin);
}

template <class T>
inline constinit ClassTag g_classTag{TypeName<T>()};

}  // namespace detail

template <class T>
inline constexpr ClassId kClassId = &detail::g_classTag<std::remove_cv_t<T>>;
