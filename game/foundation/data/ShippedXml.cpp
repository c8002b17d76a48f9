/*
 * Links the open documents into a stack through s_innermost and m_outer, so that a static call
 * about an element can find the document that holds it. Attributes are noted by identity while a
 * document lives, and its destructor walks the tree and reports those never noted. Documents must
 * go in the reverse order of their making, because the destructor simply puts m_outer back on top.
 */
#include "game/foundation/data/ShippedXml.h"

#include <fmt/format.h>

#include <utility>

#include "engine/assets/Assets.h"
#include "engine/data/XmlFile.h"

ShippedXml::ShippedXml(std::string_view assetPath) : m_outer(std::exchange(s_innermost, this)) {
    // A missing asset leaves m_file null; Root() then gives an empty node and the destructor
    // reports nothing.
    if (const auto asset = Assets::Load<TextAsset>(assetPath)) m_file = XmlFile::Parse(asset->fileName, asset->text);
}

ShippedXml::~ShippedXml() {
    s_innermost = m_outer;
    if (m_file) ReportUnread(m_file->Root());
}

pugi::xml_node ShippedXml::Root(std::string_view expectedName) const {
    return m_file && m_file->Root().name() == expectedName ? m_file->Root() : pugi::xml_node();
}

void ShippedXml::NoteRead(pugi::xml_node element, pugi::xml_attribute attribute) {
    // The pointer stands for this one attribute, so the same name on another element still counts
    // as unread.
    if (ShippedXml* document = Holding(element)) document->m_read.insert(attribute.internal_object());
}

void ShippedXml::NoteUnreadable(pugi::xml_node element, pugi::xml_attribute attribute) {
    if (const ShippedXml* document = Holding(element)) document->m_file->SlipUnreadable(attribute);
}

ShippedXml* ShippedXml::Holding(pugi::xml_node element) {
    // Nodes of one pugixml tree share the document node that root() gives, so comparing those
    // tells whose element it is, however deep it lies.
    for (ShippedXml* document = s_innermost; document; document = document->m_outer)
        if (document->m_file && document->m_file->Root().root() == element.root()) return document;
    return nullptr;
}

void ShippedXml::ReportUnread(pugi::xml_node element) const {
    for (const pugi::xml_attribute attribute : element.attributes()) {
        if (m_read.contains(attribute.internal_object())) continue;
        m_file->Slip(attribute, fmt::format("nothing reads {} of this <{}>", attribute.name(), element.name()));
    }
    for (const pugi::xml_node child : element.children()) ReportUnread(child);
}
