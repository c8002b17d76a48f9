#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

class ClassInfo;
template <class T>
class Fields;

// The base of the game's static data: tuning values, quests, texts. A subclass describes its XML form as any class
// does (`f.Base<ZRXmlResource>(); FIELD(...)`) and is added to the ClassRegistry, the closed table that "Type" picks
// from.
class ZRXmlResource {
public:
    static void Describe(Fields<ZRXmlResource>& f);
    virtual ~ZRXmlResource() = default;

    virtual void PostLoad() {}  // once, when the values are in and before it is registered
    const ClassInfo& Class() const;
    std::string_view Type() const;

    std::string ResourceName;
};

// A field whose items are of registered subclasses of T, each named by its "Type" attribute.
template <class T>
using ZRSerializableList = std::vector<std::unique_ptr<T>>;
