#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "game/foundation/data/ZRXmlResource.h"

// Every loaded resource, by name: `ZRXmlResources::Instance().Find<CoreValues>("CoreValues")`.
class ZRXmlResources {
public:
    using ResourceIterator = std::function<void(const std::string& name, ZRXmlResource& resource)>;

    static ZRXmlResources& Instance();

    // The first under a name stays; to replace it, remove it first.
    void Add(std::string_view name, std::shared_ptr<ZRXmlResource> resource);
    void Remove(std::string_view name);
    void Clear() { m_resourceHashTable.clear(); }

    std::shared_ptr<ZRXmlResource> Get(std::string_view name) const;
    // None also when it is of another class.
    template <class T = ZRXmlResource>
    std::shared_ptr<T> Find(std::string_view name) const {
        return std::dynamic_pointer_cast<T>(Get(name));
    }

    int GetNumResources() const { return static_cast<int>(m_resourceHashTable.size()); }
    void IterateOver(const ResourceIterator& iterator) const;
    void PrintResources(std::string_view label) const;

private:
    std::map<std::string, std::shared_ptr<ZRXmlResource>, std::less<>> m_resourceHashTable;
};
