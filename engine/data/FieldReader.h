#pragma once

#include <initializer_list>
#include <string_view>

#include "engine/data/Fields.h"
#include "engine/data/XmlFile.h"

struct PathTop;

// Fills described objects from XML. A slip is reported with its place and leaves the field as it was.
//
// A single value or reference is an attribute, or a child element with that text. A record is a child element named
// after its field. A list is one whose children are the items, of any name: <m_names><item>Ash</item></m_names>; lists
// of numbers or names may be an attribute, too: "5 10 20", "Left Arm, Head". What a pointer owns names its class by a
// "Type" attribute, or, in a list, by the item's own name. Reading a list or an event replaces it.
class FieldReader {
public:
    // Paths in references start at `self`, and "/" is `top`. Without them only templates can be referred to.
    explicit FieldReader(const XmlFile& file, SceneObject* self = nullptr, const PathTop* top = nullptr)
        : m_file(file), m_self(self), m_top(top) {}

    template <class T>
    void Read(pugi::xml_node element, T& record, std::initializer_list<std::string_view> ignoredAttributes = {}) {
        Read(element, &record, ClassOf<T>(), ignoredAttributes);
    }
    void Read(pugi::xml_node element, void* object, const ClassInfo& info,
              std::initializer_list<std::string_view> ignoredAttributes = {});
    void ReadAttribute(pugi::xml_attribute attribute, std::string_view name, void* object, const ClassInfo& info);

    // One <call>; `ownValue` is of the kind that its event carries.
    std::optional<BoundCall> ReadCall(pugi::xml_node call, const std::optional<Argument>& ownValue);
    // The bool, int, float, text, enum or object attribute of an element, if it has one.
    std::optional<Argument> ReadConstant(pugi::xml_node element);

    int SlipCount() const { return m_slips; }

private:
    template <class Place>
    void Slip(Place place, std::string_view message);
    template <class Place>
    void ReadText(Place place, std::string_view name, std::string_view text, void* value, const FieldType& type);
    void ReadElement(pugi::xml_node element, void* value, const FieldType& type);
    void ReadOwned(pugi::xml_node element, void* owner, const FieldType& type, bool isItem);
    void ReadItems(const std::vector<pugi::xml_node>& items, void* list, const FieldType& type);
    void ReadEvent(pugi::xml_node element, void* event, const FieldType& type);

    const XmlFile& m_file;
    SceneObject* m_self;
    const PathTop* m_top;
    int m_slips = 0;
};

// The other way: the fields as attributes and children of `element`, in the form that FieldReader takes. References
// to scene objects and events have no meaning outside their scene and are left out.
void WriteFields(pugi::xml_node element, const void* object, const ClassInfo& info);
