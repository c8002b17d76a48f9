/*
 * Fills an object from an XML element by looking up its attributes and child elements in the table
 * of the object's class. Read handles the whole element and passes single values on to ReadText or
 * ReadElement, which branch on the kind of the field's type. Records and owned objects, also as
 * list items, lead back to Read, so nesting is plain recursion. Fields are reached through untyped
 * pointers, so an object and the ClassInfo passed with it must belong together. A problem is
 * reported as a slip, and reading goes on with the next attribute, element or item.
 */
#include "engine/data/FieldReader.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/data/ClassRegistry.h"
#include "engine/data/ScenePath.h"

namespace {

using FieldKind = FieldType::Kind;

constexpr const char* kClassAttribute = "Type";

std::vector<pugi::xml_node> ChildElementsOf(pugi::xml_node parent, std::string_view named = {}) {
    std::vector<pugi::xml_node> elements;
    for (pugi::xml_node child : parent)
        if (child.type() == pugi::node_element && (named.empty() || named == child.name())) elements.push_back(child);
    return elements;
}

// Gives what is wrong with the path, or nothing.
std::string PointReference(RefBase& reference, ClassId wanted, const ScenePath& path) {
    // The reference is written only on success, so a path that leads nowhere leaves the old target
    // in place.
    if (!path.object) return path.problem;
    if (wanted == kClassId<SceneObject>) {
        reference = RefBase(path.object, *path.object);
        return {};
    }
    // The first match in the object's component order wins. A class named in the path narrows the
    // search further: the component must then be of that class as well as of the wanted one.
    for (Component* component : path.object->Components()) {
        void* match = component->As(wanted);
        if (!match || (path.namedClass && !component->Class().IsA(path.namedClass->id))) continue;
        reference = RefBase(match, *component);
        return {};
    }
    return fmt::format("{} has no {}", path.object->Name(), path.namedClass ? path.namedClass->name : wanted->name);
}

// Identifies a list by address and type, so that two elements can be compared for whether they go
// into the same one. A null list means that none was found.
struct MixedListPlace {
    void* list = nullptr;
    const FieldType* type = nullptr;
    bool operator==(const MixedListPlace&) const = default;
};

// The unwrapped list, in the record or in its unwrapped records, that takes an element named after a class.
MixedListPlace FindMixedList(pugi::xml_node element, void* object, const ClassInfo& info) {
    const ClassInfo* itemClass = ClassRegistry::Find(element.name());
    for (const FieldInfo& field : info.fields) {
        if (!field.unwrapped || !itemClass) continue;
        const FieldType& type = *field.type;
        // An unwrapped record has no element of its own, so its lists are searched as if they
        // stood in the outer record. An unwrapped field that is no record must be a list, since
        // type.item is dereferenced below.
        if (type.kind == FieldKind::Record) {
            if (const MixedListPlace inner = FindMixedList(element, field.In(object), type.record()); inner.list)
                return inner;
        } else if (type.item->kind == FieldKind::Owned && itemClass->IsA(type.item->id)) {
            return {field.In(object), &type};
        }
    }
    return {};
}

}  // namespace

template <class Place>
void FieldReader::Slip(Place place, std::string_view message) {
    ++m_slips;
    m_file.Slip(place, message);
}

template <class Place>
void FieldReader::ReadText(Place place, std::string_view name, std::string_view text, void* value,
                           const FieldType& type) {
    switch (type.kind) {
    case FieldKind::Value:
        if (!type.parse(text, value)) Slip(place, fmt::format("cannot read {} = \"{}\"", name, text));
        return;
    case FieldKind::Asset:
        if (!type.loadAsset(Strings::Trim(text), value))
            Slip(place, fmt::format("{}: no such {}: {}", name, type.id->name, text));
        return;
    case FieldKind::Reference: {
        auto& reference = *static_cast<RefBase*>(value);
        text = Strings::Trim(text);
        // Empty text clears the reference and is no slip, unlike a path that fails.
        if (text.empty()) {
            reference = {};
            return;
        }
        const std::string problem = PointReference(reference, type.id, ScenePath::Follow(text, m_self, m_top));
        if (!problem.empty()) Slip(place, fmt::format("{} = \"{}\": {}", name, text, problem));
        return;
    }
    // "5 10 20" has no comma and splits at the blanks into three items; "Left Arm, Head" splits at
    // the comma into two, and each is trimmed before it is read.
    case FieldKind::List: {
        // Commas part the items where there are any, so that an item may hold blanks.
        const auto items = Strings::Words(Strings::Trim(text), text.find(',') != text.npos ? "," : " \t\r\n");
        // An array may have less room than the text has items: four numbers for an array of three
        // give room 3, one slip, and the first three are read. Two numbers give room 2, and the
        // third item keeps its value.
        const size_t room = type.refill(value, items.size());
        if (room < items.size()) Slip(place, fmt::format("{} holds only {} items", name, room));
        for (size_t i = 0; i < room; ++i)
            type.withItem(value, i,
                          [&](void* item) { ReadText(place, name, Strings::Trim(items[i]), item, *type.item); });
        return;
    }
    case FieldKind::Event:
    case FieldKind::Record:
    case FieldKind::Owned: return Slip(place, fmt::format("{} must be written as an element", name));
    }
}

void FieldReader::Read(pugi::xml_node element, void* object, const ClassInfo& info,
                       std::initializer_list<std::string_view> ignoredAttributes) {
    for (pugi::xml_attribute attribute : element.attributes()) {
        const std::string_view name = attribute.name();
        if (std::ranges::find(ignoredAttributes, name) == ignoredAttributes.end())
            ReadAttribute(attribute, name, object, info);
    }
    // The mixed lists that this call has read, by address. The first element of such a list reads
    // all of that list's items at once, because a second refill would throw away the first ones.
    std::vector<void*> mixedListsRead;
    for (pugi::xml_node child : element) {
        if (child.type() != pugi::node_element) {
            Slip(child, fmt::format("stray text in {}", element.name()));
            continue;
        }
        const FieldInfo* field = info.FindField(child.name());
        // Field names take precedence: only an element that names no field is tried as an item of
        // a mixed list.
        if (const MixedListPlace mixed = field ? MixedListPlace() : FindMixedList(child, object, info); mixed.list) {
            if (std::ranges::count(mixedListsRead, mixed.list) > 0) continue;
            mixedListsRead.push_back(mixed.list);
            std::vector<pugi::xml_node> items = ChildElementsOf(element);
            // With children Box, Lamp, Box, where boxes and lamps go into different lists, the
            // first Box reads children 1 and 3 in that order, and Lamp reads child 2.
            std::erase_if(items, [&](pugi::xml_node item) { return FindMixedList(item, object, info) != mixed; });
            ReadItems(items, mixed.list, *mixed.type);
        } else if (!field) {
            Slip(child, fmt::format("no such field: {}", child.name()));
        } else if (!field->unwrapped || field->type->kind != FieldKind::List) {
            ReadElement(child, field->In(object), *field->type);
        } else if (!child.previous_sibling(child.name())) {
            // Only the first of several children with this name gets here, and it reads them all;
            // the sibling test turns the later ones away so that they don't refill the list.
            ReadItems(ChildElementsOf(element, field->name), field->In(object), *field->type);
        }
    }
}

void FieldReader::ReadAttribute(pugi::xml_attribute attribute, std::string_view name, void* object,
                                const ClassInfo& info) {
    // Fields are tried before shorthands, so a shorthand that shares a field's name is not
    // reached.
    if (const FieldInfo* field = info.FindField(name))
        return ReadText(attribute, name, attribute.value(), field->In(object), *field->type);

    const auto shorthand = std::ranges::find(info.shorthands, name, &ShorthandInfo::name);
    if (shorthand == info.shorthands.end()) return Slip(attribute, fmt::format("no such field: {}", name));
    // The function gets the part of the object at the shorthand's own offset, not the address of
    // the whole object.
    if (!shorthand->apply(static_cast<char*>(object) + shorthand->offset, attribute.value()))
        Slip(attribute, fmt::format("cannot read {} = \"{}\"", attribute.name(), attribute.value()));
}

void FieldReader::ReadElement(pugi::xml_node element, void* value, const FieldType& type) {
    switch (type.kind) {
    case FieldKind::Value:
    case FieldKind::Reference:
    case FieldKind::Asset:
        // Attributes and child elements would otherwise be dropped unnoticed, so they make the
        // element slip and the value stays as it was.
        if (element.first_attribute() || !ChildElementsOf(element).empty())
            return Slip(element, fmt::format("<{}> takes its value as plain text", element.name()));
        return ReadText(element, element.name(), element.child_value(), value, type);
    case FieldKind::Event: return ReadEvent(element, value, type);
    case FieldKind::Record: return Read(element, value, type.record());
    case FieldKind::Owned: return ReadOwned(element, value, type, false);
    case FieldKind::List:
        // Text makes this a list in text form; otherwise the child elements are the items. An
        // element with neither gives zero items and so empties a vector.
        if (element.text()) return ReadText(element, element.name(), element.child_value(), value, type);
        return ReadItems(ChildElementsOf(element), value, type);
    }
}

void FieldReader::ReadOwned(pugi::xml_node element, void* owner, const FieldType& type, bool isItem) {
    const ClassInfo* info = &type.record();
    // A class may have a "Type" field of its own; then the attribute names no class.
    const pugi::xml_attribute named =
        info->FindField(kClassAttribute) ? pugi::xml_attribute() : element.attribute(kClassAttribute);
    // The class comes from the attribute, else from the name of a list item, else from the field's
    // declared type. An item whose name is no registered class therefore becomes an object of the
    // declared one.
    if (named) {
        info = ClassRegistry::Find(named.value());
        if (!info) return Slip(named, fmt::format("no such class: {}", named.value()));
    } else if (const ClassInfo* ofItem = isItem ? ClassRegistry::Find(element.name()) : nullptr) {
        info = ofItem;
    }
    // This must come before renew, which takes for granted that the new object can be cast to the
    // declared class.
    if (!info->IsA(type.id)) return Slip(element, fmt::format("{} is no {}", info->name, type.id->name));

    // A class without create leaves the owner untouched. The new object is already in its owner
    // when its fields are read, so a slip in one of them does not remove it.
    void* object = info->create ? type.renew(owner, info) : nullptr;
    if (!object)
        return Slip(element, fmt::format("<{}> names no class of {} that can be made", element.name(), type.id->name));
    // The class attribute has done its work and must not be reported as an unknown field. If there
    // was none, the name is empty and no attribute is skipped.
    Read(element, object, *info, {named.name()});
}

void FieldReader::ReadItems(const std::vector<pugi::xml_node>& items, void* list, const FieldType& type) {
    const size_t room = type.refill(list, items.size());
    // The slip is placed at the first item that does not fit.
    if (room < items.size()) Slip(items[room], fmt::format("this list holds only {} items", room));

    // An item that could not be made gives its place to the next, so that no user of the list meets an empty one.
    const FieldType& itemType = *type.item;
    // Both the number of places taken and the index of the next one. If the second of three items
    // names an unknown class, the first goes to place 0, the third to place 1, and a vector is cut
    // to 2.
    size_t filled = 0;
    for (size_t i = 0; i < room; ++i) {
        type.withItem(list, filled, [&](void* item) {
            const bool owned = itemType.kind == FieldKind::Owned;
            if (owned)
                ReadOwned(items[i], item, itemType, true);
            else
                ReadElement(items[i], item, itemType);
            // An owned item counts only if an object is there afterwards. Other items count even
            // after a slip.
            if (!owned || itemType.held(item).object) ++filled;
        });
    }
    if (filled < room) type.truncate(list, filled);
}

void FieldReader::ReadEvent(pugi::xml_node element, void* event, const FieldType& type) {
    std::vector<BoundCall> calls;
    // A call that slips is left out, and the rest keep their order. The event's list is replaced
    // even when no call remains.
    for (pugi::xml_node child : ChildElementsOf(element))
        if (auto call = ReadCall(child, type.sample())) calls.push_back(std::move(*call));
    type.calls(event).SetCalls(std::move(calls));
}

std::optional<BoundCall> FieldReader::ReadCall(pugi::xml_node call, const std::optional<Argument>& ownValue) {
    m_file.SlipUnknownAttributes(call, {"on", "do", "bool", "int", "float", "text", "enum", "object"});
    const char* on = call.attribute("on").as_string(".");
    const ScenePath path = ScenePath::Follow(on, m_self, m_top);
    if (!path.object) {
        Slip(call, fmt::format("on = \"{}\": {}", on, path.problem));
        return std::nullopt;
    }

    BoundCall bound{.operation = call.attribute("do").value(), .constant = ReadConstant(call)};
    // A constant wins over the event's value. The span below views the chosen argument in place,
    // so bound must not be moved while the span is in use.
    const std::optional<Argument>& given = bound.constant ? bound.constant : ownValue;
    const auto arguments = given ? std::span(&*given, 1) : std::span<const Argument>();
    const bool setsActive =
        bound.operation == BoundCall::kSetActive && given && std::holds_alternative<bool>(given->value);
    // The object itself is switched unless the path names a component class. In that case, or
    // without a bool, the name is looked up among the components' operations like any other.
    if (setsActive && !path.namedClass) {
        bound.object = path.object;
        return bound;
    }
    for (Component* component : path.object->Components()) {
        const ClassInfo& info = component->Class();
        if (path.namedClass && !info.IsA(path.namedClass->id)) continue;
        // A constant must be accepted as it is. The event's own value may be dropped instead: if
        // an event carries an int and the operation takes no arguments, the first lookup fails and
        // the second one finds it.
        if (!info.FindOperation(bound.operation, arguments) &&
            (bound.constant || !info.FindOperation(bound.operation, {})))
            continue;
        bound.target = component;
        return bound;
    }
    Slip(call, fmt::format("{} has no operation {} for this argument", path.object->Name(), bound.operation));
    return std::nullopt;
}

std::optional<Argument> FieldReader::ReadConstant(pugi::xml_node element) {
    // The first attribute present in this order decides, and others beside it are ignored. The
    // type of the default (false, 0 or 0.f) selects the kind of argument.
    if (element.attribute("bool")) return m_file.Attribute(element, "bool", false);
    if (element.attribute("int")) return m_file.Attribute(element, "int", 0);
    if (element.attribute("float")) return m_file.Attribute(element, "float", 0.f);
    if (const pugi::xml_attribute text = element.attribute("text")) return text.value();
    if (const pugi::xml_attribute member = element.attribute("enum")) return Argument::EnumMember{member.value()};
    if (const pugi::xml_attribute path = element.attribute("object")) {
        Ref<SceneObject> object;
        ReadText(path, "object", path.value(), &object, kFieldType<Ref<SceneObject>>);
        // A path that failed has slipped by now but still yields a constant, so the event's own
        // value does not take its place.
        return object.Get();
    }
    return std::nullopt;
}
