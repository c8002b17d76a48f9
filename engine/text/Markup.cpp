/*
 * Turns tagged UTF-8 text into a flat list of characters, each with the whole style in force at
 * its place. Parse walks the text and offers what stands between "<" and ">" to a TagReader, which
 * changes its current style, adds a character or refuses. Strip runs Parse and drops the styles
 * and sprites, while Escape leans on the "lt" tag that Parse turns back into "<".
 */
#include "engine/text/Markup.h"

#include <algorithm>
#include <utility>

#include "engine/data/Values.h"
#include "engine/text/Utf8.h"

namespace {

constexpr size_t kLongestTag = 32;      // bytes between the brackets
constexpr float kLargestLength = 2000;  // canvas units

// "12", "12px", "0.5em", "50%", "+2". A number that was formatted for the player's language may have a comma.
std::optional<float> ParseTagLength(std::string_view text, float em) {
    // With an em of 40, "80%" has the unit 0.4 and gives 32, "+4" gives 4 + 40 = 44 and "-10%"
    // gives -4 + 40 = 36.
    float unit = 1;
    for (const auto& [suffix, size] : {std::pair<std::string_view, float>{"px", 1}, {"em", em}, {"%", em / 100}}) {
        if (!text.ends_with(suffix)) continue;
        text.remove_suffix(suffix.size());
        unit = size;
    }
    const bool relative = text.starts_with('+') || text.starts_with('-');
    // The plus is cut off and only marks the length as relative; the minus stays, so that the
    // number itself comes out negative.
    std::string digits(text.substr(text.starts_with('+') ? 1 : 0));
    std::ranges::replace(digits, ',', '.');
    float number = 0;
    if (!ParseValue(digits, number)) return std::nullopt;
    return std::clamp(number * unit + (relative ? em : 0), 0.f, kLargestLength);
}

// Colours and sizes nest through stacks of earlier values. The other styles have no stack: one
// closing tag returns them to the base, however many were opened. The base and the list are held
// by reference and must outlive the reader.
class TagReader {
public:
    TagReader(const Markup::Style& base, RecycledVector<Markup::Character>& characters)
        : m_base(base), m_style(base), m_characters(characters) {}

    // The style is copied into the character, so later tags do not touch what was added before.
    void Add(char32_t code, int sprite = -1) { m_characters.push_back({code, sprite, m_style}); }

    // False when it is no tag.
    bool Apply(std::string_view tag) {
        if (tag.starts_with('#')) return PushColor(tag);
        if (tag.starts_with('/')) return Close(tag.substr(1));
        const size_t equals = tag.find('=');
        return equals == tag.npos ? Open(tag) : Open(tag.substr(0, equals), tag.substr(equals + 1));
    }

private:
    bool Open(std::string_view name) {
        if (name == "br")
            Add('\n');
        else if (name == "lt")
            Add('<');
        else if (name == "b")
            m_style.bold = true;
        else if (name == "i")
            m_style.italic = true;
        else if (name == "u")
            m_style.underlined = true;
        else
            return false;
        return true;
    }

    bool Open(std::string_view name, std::string_view value) {
        if (name == "color") return value.starts_with('#') && PushColor(value);
        // A negative index is refused, as -1 marks a character that is no sprite.
        if (int index = 0; name == "sprite" && ParseValue(value, index) && index >= 0) {
            Add(Markup::Character::kSprite, index);
            return true;
        }
        if (name == "size") {
            // Percentages count from the base and not from the size in force, so they do not
            // multiply: with a base of 40, <size=50%> within <size=50%> is still 20.
            const std::optional<float> size = ParseTagLength(value, m_base.size);
            if (size) m_sizes.push_back(std::exchange(m_style.size, *size));
            return size.has_value();
        }
        // Here an em is the size in force at the tag, and the result is kept in canvas units:
        // 0.6em at size 30 is 18, also after a later size tag.
        const std::optional<float> width = name == "mspace" ? ParseTagLength(value, m_style.size) : std::nullopt;
        if (width) m_style.cellWidth = *width;
        return width.has_value();
    }

    bool Close(std::string_view name) {
        if (name == "color")
            Pop(m_colors, m_style.color);
        else if (name == "size")
            Pop(m_sizes, m_style.size);
        else if (name == "mspace")
            m_style.cellWidth = m_base.cellWidth;
        else if (name == "b")
            m_style.bold = m_base.bold;
        else if (name == "i")
            m_style.italic = m_base.italic;
        else if (name == "u")
            m_style.underlined = m_base.underlined;
        else
            return false;
        return true;
    }

    bool PushColor(std::string_view text) {
        Color color;
        if (!ParseValue(text, color)) return false;
        m_colors.push_back(std::exchange(m_style.color, Color32::From(color)));
        return true;
    }

    template <class T>
    static void Pop(RecycledVector<T>& earlier, T& value) {
        // A closing tag with nothing to close changes nothing, yet still counts as a tag and is
        // not shown.
        if (earlier.empty()) return;
        value = earlier.back();
        earlier.pop_back();
    }

    const Markup::Style& m_base;
    Markup::Style m_style;
    RecycledVector<std::optional<Color32>> m_colors;
    RecycledVector<float> m_sizes;
    RecycledVector<Markup::Character>& m_characters;
};

}  // namespace

RecycledVector<Markup::Character> Markup::Parse(std::string_view text, const Style& base) {
    RecycledVector<Character> characters;
    characters.reserve(text.size());
    TagReader reader(base, characters);
    for (size_t offset = 0; offset < text.size();) {
        const char32_t code = Utf8::Next(text, offset);
        // The offset already stands behind the "<", so the place of ">" is the length of the tag.
        // In "<b>" it is 1, and reading goes on at 1 + 1 + 1 = 3.
        const size_t length = code == '<' ? text.substr(offset, kLongestTag).find('>') : text.npos;
        if (length != text.npos && reader.Apply(text.substr(offset, length))) {
            offset += length + 1;
        } else {
            // Of a refused tag only the "<" is added here. Reading resumes right behind it, so in
            // "< <b>x" the inner tag still works.
            reader.Add(code);
        }
    }
    return characters;
}

RecycledVector<Markup::Character> Markup::Literal(std::string_view text, const Style& base) {
    RecycledVector<Character> characters;
    characters.reserve(text.size());
    for (size_t offset = 0; offset < text.size();) characters.push_back({Utf8::Next(text, offset), -1, base});
    return characters;
}

std::string Markup::Escape(std::string_view text) {
    std::string harmless;
    // Going byte by byte is enough, since in UTF-8 no byte of a longer character equals "<".
    // Escaping twice would show the inserted tag itself.
    for (const char byte : text) harmless += byte == '<' ? std::string_view("<lt>") : std::string_view(&byte, 1);
    return harmless;
}

std::string Markup::Strip(std::string_view text) {
    std::string plain;
    for (const Character& character : Parse(text, {}))
        if (character.sprite < 0) Utf8::Append(plain, character.code);
    return plain;
}
