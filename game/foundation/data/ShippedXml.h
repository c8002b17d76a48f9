#pragma once

#include <memory>
#include <pugixml.hpp>
#include <string_view>
#include <unordered_set>

class XmlFile;

// A document that ships with the game and is read by hand. XmlUtil stays as lenient as ever, but while this lives it
// reports each value in here that does not parse, and when this goes, so is every attribute that nobody has read.
class ShippedXml {
public:
    explicit ShippedXml(std::string_view assetPath);  // one that is missing or not well-formed is empty
    ~ShippedXml();
    ShippedXml(const ShippedXml&) = delete;
    ShippedXml& operator=(const ShippedXml&) = delete;

    const XmlFile* File() const { return m_file.get(); }
    pugi::xml_node Root(std::string_view expectedName) const;  // none when it is called otherwise

    // For XmlUtil. Both do nothing for an element of a saved or received document.
    static void NoteRead(pugi::xml_node element, pugi::xml_attribute attribute);
    static void NoteUnreadable(pugi::xml_node element, pugi::xml_attribute attribute);

private:
    static ShippedXml* Holding(pugi::xml_node element);
    void ReportUnread(pugi::xml_node element) const;

    static inline ShippedXml* s_innermost = nullptr;  // reading one document may open another
    ShippedXml* m_outer;
    std::unique_ptr<XmlFile> m_file;
    std::unordered_set<const pugi::xml_attribute_struct*> m_read;
};
