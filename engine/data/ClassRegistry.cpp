/*
 * Keeps the tables of described classes, found by name or by C++ type. Both maps hold plain
 * pointers, so a table must outlive its registration. Adding without a name relies on the one that
 * NameClass composed.
 */
#include "engine/data/ClassRegistry.h"

#include <typeindex>
#include <unordered_map>

namespace {

struct RegisteredClasses {
    std::unordered_map<std::string_view, const ClassInfo*> byName;
    std::unordered_map<std::type_index, const ClassInfo*> byType;
};

RegisteredClasses& Registered() {
    static RegisteredClasses classes;
    return classes;
}

}  // namespace

void ClassRegistry::Add(ClassInfo& info, const std::type_info& type, std::string_view name) {
    if (!Registered().byType.emplace(type, &info).second) return;
    if (!name.empty()) info.name = name;
    // The key is a view of info.name, so the name must be final before this line and must not
    // change afterwards.
    [[maybe_unused]] const bool isNew = Registered().byName.emplace(info.name, &info).second;
    assert(isNew && "two classes have the same name");
}

const ClassInfo* ClassRegistry::Find(std::string_view name) {
    const auto found = Registered().byName.find(name);
    return found == Registered().byName.end() ? nullptr : found->second;
}

const ClassInfo* ClassRegistry::FindMakeable(ClassId base) {
    if (base->info && base->info->create) return base->info;
    const ClassInfo* first = nullptr;
    // The map has no fixed order, so the smallest name decides and the choice stays the same from
    // run to run.
    for (const auto& [name, info] : Registered().byName)
        if (info->create && info->IsA(base) && (!first || name < first->name)) first = info;
    return first;
}

const ClassInfo* detail::RegisteredClass(const std::type_info& type) {
    const auto found = Registered().byType.find(type);
    return found == Registered().byType.end() ? nullptr : found->second;
}

void detail::NameClass(ClassInfo& info, ClassTag& tag) {
    // "ui::Button" becomes "ui.Button".
    for (std::string_view scope : Strings::Words(tag.name, ":")) {
        if (scope.front() == '{' || scope.front() == '(') continue;  // an unnamed namespace
        if (!info.name.empty()) info.name += '.';
        info.name += scope;
    }
    info.id = &tag;
    tag.info = &info;
}
