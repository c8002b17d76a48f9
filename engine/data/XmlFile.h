#pragma once

#include <memory>
#include <pugixml.hpp>
#include <string>
#include <vector>

#include "engine/core/Log.h"
#include "engine/data/Values.h"

// An authored XML text that knows on which line each thing stands, so that a slip is reported with its place.
class XmlFile {
public:
    // None, and a slip in the log, for a text that is not well-formed or absurdly deep. Any thread may call it.
    static std::unique_ptr<XmlFile> Parse(std::string_view fileName, std::string text);

    pugi::xml_node Root() const { return m_document.document_element(); }

    SourcePlace PlaceOf(pugi::xml_node node) const;
    SourcePlace PlaceOf(pugi::xml_attribute attribute) const;
    void Slip(pugi::xml_node node, std::string_view message) const { Log::Slip(PlaceOf(node), message); }
    void Slip(pugi::xml_attribute attribute, std::string_view message) const { Log::Slip(PlaceOf(attribute), message); }

    // For formats that are read by hand: `fallback` when the attribute is missing, and, with a slip, when unreadable.
    template <class T>
    T Attribute(pugi::xml_node node, const char* name, T fallback) const {
        const pugi::xml_attribute attribute = node.attribute(name);
        if (attribute && !ParseValue(attribute.value(), fallback)) SlipUnreadable(attribute);
        return fallback;
    }
    void SlipUnreadable(pugi::xml_attribute attribute) const;
    void SlipUnknownAttributes(pugi::xml_node node, std::initializer_list<std::string_view> known) const;

private:
    SourcePlace PlaceOfOffset(ptrdiff_t offset) const;

    std::string_view m_name;
    std::string m_text;  // the document's names and values point into it
    std::vector<uint32_t> m_lineStarts;
    pugi::xml_document m_document;
};
