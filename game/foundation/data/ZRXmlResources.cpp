/*
 * Keeps the loaded resources of a run in one map, sorted by name. It shares ownership with its
 * callers, so a resource that someone still holds outlives its removal.
 */
#include "game/foundation/data/ZRXmlResources.h"

#include "engine/core/Log.h"
#include "engine/core/PerRun.h"

ZRXmlResources& ZRXmlResources::Instance() { return PerRun<ZRXmlResources>(); }

void ZRXmlResources::Add(std::string_view name, std::shared_ptr<ZRXmlResource> resource) {
    // Nulls are dropped here, so IterateOver can dereference each entry without a test.
    if (resource) m_resourceHashTable.emplace(name, std::move(resource));
}

// Unlike find, which takes a string_view through less<>, erase needs a real key before C++23.
void ZRXmlResources::Remove(std::string_view name) { m_resourceHashTable.erase(std::string(name)); }

std::shared_ptr<ZRXmlResource> ZRXmlResources::Get(std::string_view name) const {
    const auto found = m_resourceHashTable.find(name);
    return found == m_resourceHashTable.end() ? nullptr : found->second;
}

void ZRXmlResources::IterateOver(const ResourceIterator& iterator) const {
    const auto resources = m_resourceHashTable;  // the iterator may remove some
    // A resource that an earlier call removed is still visited, since the copy keeps it alive.
    for (const auto& [name, resource] : resources) iterator(name, *resource);
}

void ZRXmlResources::PrintResources(std::string_view label) const {
    constexpr std::string_view kRule = "-----------------------";
    Log::Info(kRule);
    Log::Info(std::string("At: ").append(label));
    Log::Info("Current Resource List: ");
    for (const auto& [name, resource] : m_resourceHashTable) Log::Info(name);
    Log::Info(kRule);
}
