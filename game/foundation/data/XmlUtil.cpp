/*
 * Reads and writes typed attributes of pugixml elements. The getters all fetch through
 * GetAttribute, which tells ShippedXml that the attribute was read, and those for numbers, flags
 * and enums then go through Parse, which also reports a text it cannot convert. The setters all
 * end in SetString and report nothing.
 */
#include "game/foundation/data/XmlUtil.h"

#include <sstream>

#include "engine/core/LetterCase.h"
#include "game/foundation/data/Invariant.h"

pugi::xml_attribute XmlUtil::GetAttribute(pugi::xml_node element, const char* name) {
    const pugi::xml_attribute attribute = element.attribute(name);
    // Noted before anybody looks at the value, so an empty or unreadable attribute counts as read
    // too.
    if (attribute) ShippedXml::NoteRead(element, attribute);
    return attribute;
}

std::string XmlUtil::GetString(pugi::xml_node element, const char* name, std::string_view fallback) {
    // pugixml gives "" as the value of an attribute that does not exist, so a missing one and an
    // empty one both take the fallback.
    const std::string_view text = GetAttribute(element, name).value();
    return std::string(text.empty() ? fallback : text);
}

int XmlUtil::GetInt(pugi::xml_node element, const char* name, int fallback) {
    return Parse(element, name, fallback, Invariant::ParseInt);
}

float XmlUtil::GetFloat(pugi::xml_node element, const char* name, float fallback) {
    return Parse(element, name, fallback, Invariant::ParseFloat);
}

bool XmlUtil::GetBool(pugi::xml_node element, const char* name, bool fallback) {
    return Parse(element, name, fallback, [](std::string_view text) -> std::optional<bool> {
        const std::string word = LowerCase(text);
        if (word == "1" || word == "true") return true;
        if (word == "0" || word == "false") return false;
        // No value, rather than false, lets Parse use the fallback and report the word.
        return std::nullopt;
    });
}

void XmlUtil::SetString(pugi::xml_node element, const char* name, const std::string& value) {
    // Looked up directly and not through GetAttribute, so that writing does not count as reading.
    // Setting a name again overwrites its attribute instead of adding a second.
    pugi::xml_attribute attribute = element.attribute(name);
    if (!attribute) attribute = element.append_attribute(name);
    attribute.set_value(value.c_str());
}

void XmlUtil::SetInt(pugi::xml_node element, const char* name, int value) {
    SetString(element, name, std::to_string(value));
}

void XmlUtil::SetFloat(pugi::xml_node element, const char* name, float value) {
    SetString(element, name, Invariant::Format(value));
}

void XmlUtil::SetBool(pugi::xml_node element, const char* name, bool value) {
    SetString(element, name, value ? "1" : "0");
}

std::string XmlUtil::ToCompactText(const pugi::xml_document& document) {
    std::ostringstream text;
    // The raw format puts no indentation or line breaks between the elements.
    document.save(text, "", pugi::format_raw | pugi::format_no_declaration, pugi::encoding_utf8);
    return std::move(text).str();
}
