#include "engine/data/FieldReader.h"

namespace {

std::string TextOfField(const void* value, const FieldType& type) {
    if (type.kind == FieldType::Kind::Value) return type.format(value);
    const Asset* asset = type.asset(value);
    return asset ? asset->AssetPath() : std::string();
}

void WriteFieldElement(pugi::xml_node parent, const std::string& name, const void* value, const FieldType& type,
                       const FieldInfo& field) {
    switch (type.kind) {
    case FieldType::Kind::Reference:
    case FieldType::Kind::Event: return;
    case FieldType::Kind::Value:
    case FieldType::Kind::Asset: parent.append_child(name.c_str()).text() = TextOfField(value, type).c_str(); return;
    case FieldType::Kind::Record: return WriteFields(parent.append_child(name.c_str()), value, type.record());
    case FieldType::Kind::Owned: {
        const FieldType::Held held = type.held(value);
        if (!held.object) return;
        // Where "Type" is a field, only the item's own name can tell its class.
        const bool isSubclass = held.info != &type.record();
        const bool byName = isSubclass && type.record().FindField("Type") && name == field.itemName;
        pugi::xml_node element = parent.append_child((byName ? held.info->name : name).c_str());
        if (isSubclass && !held.info->FindField("Type")) element.append_attribute("Type") = held.info->name.c_str();
        return WriteFields(element, held.object, *held.info);
    }
    case FieldType::Kind::List: {
        const pugi::xml_node element = field.unwrapped ? parent : parent.append_child(name.c_str());
        const std::string itemName(field.unwrapped ? field.name : field.itemName);
        for (size_t i = 0; i < type.size(value); ++i)
            type.withItem(const_cast<void*>(value), i,
                          [&](void* item) { WriteFieldElement(element, itemName, item, *type.item, field); });
        return;
    }
    }
}

}  // namespace

void WriteFields(pugi::xml_node element, const void* object, const ClassInfo& info) {
    for (const FieldInfo& field : info.fields) {
        const std::string name(field.name);
        const bool isText = field.type->kind == FieldType::Kind::Value || field.type->kind == FieldType::Kind::Asset;
        if (isText && !field.asElement) {
            element.append_attribute(name.c_str()) = TextOfField(field.In(object), *field.type).c_str();
        } else {
            WriteFieldElement(element, name, field.In(object), *field.type, field);
        }
    }
}
