#pragma once

#include <optional>
#include <pugixml.hpp>
#include <string>
#include <string_view>

#include "engine/core/EnumNames.h"
#include "game/foundation/data/ShippedXml.h"

// Attributes of records that are read by hand. The fallback stands for an element or attribute that is missing, empty
// or unreadable: silently, unless the document is a ShippedXml. Numbers are in the invariant form (see Invariant.h),
// whatever the player's language.
class XmlUtil {
public:
    static pugi::xml_attribute GetAttribute(pugi::xml_node element, const char* name);  // for a form of its own
    static std::string GetString(pugi::xml_node element, const char* name, std::string_view fallback = {});
    static int GetInt(pugi::xml_node element, const char* name, int fallback = 0);
    static float GetFloat(pugi::xml_node element, const char* name, float fallback = 0);
    static bool GetBool(pugi::xml_node element, const char* name, bool fallback = false);  // "1", "TRUE", "false"
    template <NamedEnum E>
    static E GetEnum(pugi::xml_node element, const char* name, E fallback) {
        return Parse(element, name, fallback, EnumFromName<E>);
    }

    static void SetString(pugi::xml_node element, const char* name, const std::string& value);
    static void SetInt(pugi::xml_node element, const char* name, int value);
    static void SetFloat(pugi::xml_node element, const char* name, float value);  // seven significant digits
    static void SetBool(pugi::xml_node element, const char* name, bool value);    // "1" or "0"
    template <NamedEnum E>
    static void SetEnum(pugi::xml_node element, const char* name, E value) {
        SetString(element, name, std::string(EnumName(value)));
    }

    static std::string ToCompactText(const pugi::xml_document& document);  // one line, without a declaration

private:
    template <class T, class Parser>
    static T Parse(pugi::xml_node element, const char* name, T fallback, Parser parse) {
        const pugi::xml_attribute attribute = GetAttribute(element, name);
        const std::optional<T> value = parse(attribute.value());
        if (!value && *attribute.value()) ShippedXml::NoteUnreadable(element, attribute);
        return value.value_or(fallback);
    }
};
