#pragma once

#include <string_view>
#include <typeinfo>

#include "engine/data/Fields.h"

// The closed table of the classes that files may name: components, data assets, and the items of mixed lists.
// Each folder adds its own in one function that start-up calls. Adding a class again does nothing.
class ClassRegistry {
public:
    // Under its C++ name, with "." for "::", unless another is given.
    template <class T>
    static void Add(std::string_view name = {}) {
        Add(detail::MutableClassOf<T>(), typeid(T), name);
    }

    static const ClassInfo* Find(std::string_view name);
    // That class if it can be made, or else the first by name of its subclasses that can.
    static const ClassInfo* FindMakeable(ClassId base);

private:
    static void Add(ClassInfo& info, const std::type_info& type, std::string_view name);
};
