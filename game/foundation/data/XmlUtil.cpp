#include "game/foundation/data/XmlUtil.h"

#include <sstream>

#include "engine/core/LetterCase.h"
#include "game/foundation/data/Invariant.h"

std::string XmlUtil::GetString(pugi::xml_node element, const char* name, std::string_view fallback) {
    const std::string_view text = element.attribute(name).value();
    return std::string(text.empty() ? fallback : text);
}

int XmlUtil::GetInt(pugi::xml_node element, const char* name, int fallback) {
    return Invariant::ParseInt(element.attribute(name).value()).value_or(fallback);
}

float XmlUtil::GetFloat(pugi::xml_node element, const char* name, float fallback) {
    return Invariant::ParseFloat(element.attribute(name).value()).value_or(fallback);
}

bool XmlUtil::GetBool(pugi::xml_node element, const char* name, bool fallback) {
    const std::string word = LowerCase(element.attribute(name).value());
    if (word == "1" || word == "true") return true;
    if (word == "0" || word == "false") return false;
    return fallback;
}

void XmlUtil::SetString(pugi::xml_node element, const char* name, const std::string& value) {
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
    document.save(text, "", pugi::format_raw | pugi::format_no_declaration, pugi::encoding_utf8);
    return std::move(text).str();
}
