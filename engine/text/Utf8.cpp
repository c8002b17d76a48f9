#include "engine/text/Utf8.h"

char32_t Utf8::Next(std::string_view text, size_t& offset) {
    const auto lead = static_cast<unsigned char>(text[offset++]);
    if (lead < 0x80) return lead;
    if (lead < 0xC2 || lead > 0xF4) return kReplacement;

    const size_t following = lead < 0xE0 ? 1 : lead < 0xF0 ? 2 : 3;
    if (text.size() - offset < following) return kReplacement;
    char32_t character = lead & (0x3F >> following);
    for (const char byte : text.substr(offset, following)) {
        if ((byte & 0xC0) != 0x80) return kReplacement;
        character = character << 6 | (byte & 0x3F);
    }
    constexpr char32_t kLowest[] = {0, 0x80, 0x800, 0x10000};
    const bool surrogate = character >= 0xD800 && character <= 0xDFFF;
    if (character < kLowest[following] || character > 0x10FFFF || surrogate) return kReplacement;
    offset += following;
    return character;
}

void Utf8::Append(std::string& text, char32_t character) {
    const int following = character < 0x80 ? 0 : character < 0x800 ? 1 : character < 0x10000 ? 2 : 3;
    constexpr char32_t kLeads[] = {0, 0xC0, 0xE0, 0xF0};
    text += static_cast<char>(kLeads[following] | character >> 6 * following);
    for (int i = following - 1; i >= 0; --i) text += static_cast<char>(0x80 | (character >> 6 * i & 0x3F));
}

std::u32string Utf8::Decode(std::string_view text) {
    std::u32string characters;
    for (size_t offset = 0; offset < text.size();) characters += Next(text, offset);
    return characters;
}

std::string Utf8::Encode(std::u32string_view characters) {
    std::string text;
    for (const char32_t character : characters) Append(text, character);
    return text;
}

int Utf8::Length(std::string_view text) {
    int length = 0;
    for (size_t offset = 0; offset < text.size(); ++length) Next(text, offset);
    return length;
}

std::string_view Utf8::Prefix(std::string_view text, int characters) {
    size_t offset = 0;
    for (; offset < text.size() && characters > 0; --characters) Next(text, offset);
    return text.substr(0, offset);
}
