#include "engine/data/XmlFile.h"

#include <fmt/format.h>

#include <algorithm>

namespace {

// Readers recurse, and must not be led to the end of the stack.
pugi::xml_node FindTooDeep(pugi::xml_node parent, int levelsLeft) {
    for (pugi::xml_node child = parent.first_child(); child; child = child.next_sibling()) {
        if (levelsLeft == 0) return child;
        if (const pugi::xml_node found = FindTooDeep(child, levelsLeft - 1)) return found;
    }
    return {};
}

}  // namespace

std::unique_ptr<XmlFile> XmlFile::Parse(std::string_view fileName, std::string text) {
    auto file = std::make_unique<XmlFile>();
    file->m_name = InternFileName(fileName);
    file->m_text = std::move(text);
    std::string& bytes = file->m_text;
    for (size_t end = bytes.find('\n'); end != bytes.npos; end = bytes.find('\n', end + 1))
        file->m_lineStarts.push_back(static_cast<uint32_t>(end + 1));

    const pugi::xml_parse_result result =
        file->m_document.load_buffer_inplace(bytes.data(), bytes.size(), pugi::parse_default, pugi::encoding_utf8);
    if (!result) {
        Log::Slip(file->PlaceOfOffset(result.offset), fmt::format("not well-formed: {}", result.description()));
        return nullptr;
    }
    constexpr int kDeepestLevel = 100;
    if (const pugi::xml_node node = FindTooDeep(file->m_document, kDeepestLevel)) {
        file->Slip(node, "nested too deeply");
        return nullptr;
    }
    return file;
}

SourcePlace XmlFile::PlaceOf(pugi::xml_node node) const { return PlaceOfOffset(node.offset_debug()); }

SourcePlace XmlFile::PlaceOf(pugi::xml_attribute attribute) const {
    return PlaceOfOffset(attribute ? attribute.name() - m_text.data() : 0);
}

SourcePlace XmlFile::PlaceOfOffset(ptrdiff_t offset) const {
    return {m_name, 1 + static_cast<int>(std::ranges::upper_bound(m_lineStarts, offset) - m_lineStarts.begin())};
}

void XmlFile::SlipUnreadable(pugi::xml_attribute attribute) const {
    Slip(attribute, fmt::format("cannot read {} = \"{}\"", attribute.name(), attribute.value()));
}

void XmlFile::SlipUnknownAttributes(pugi::xml_node node, std::initializer_list<std::string_view> known) const {
    for (pugi::xml_attribute attribute : node.attributes())
        if (std::ranges::find(known, attribute.name()) == known.end())
            Slip(attribute, fmt::format("<{}> has no attribute {}", node.name(), attribute.name()));
}
