/*
 * Copies streams and matches or trims text. The two stream copies differ in how they end: the one
 * to another stream restores the source's read place, while the one to a buffer leaves the source
 * after the last character read. The trimming functions return views into the caller's text, which
 * must outlive them.
 */
#include "game/foundation/runtime/ZRExtensionMethods.h"

#include <unicode/unistr.h>

#include <istream>
#include <ostream>
#include <stdexcept>

void ZRExtensionMethods::CopyTo(std::istream& source, std::ostream& destination, CopyFlags flags) {
    const std::streampos position = source.tellg();
    if (flags == CopyFlags::All) source.seekg(0);
    char chunk[512];
    while (source.read(chunk, sizeof chunk).gcount() > 0) destination.write(chunk, source.gcount());
    // Reading to the end sets the fail bit, and seekg does nothing on a failed stream, so the
    // state is cleared first.
    source.clear();
    source.seekg(position);
}

void ZRExtensionMethods::CopyTo(std::istream& source, std::span<char> destination) {
    const std::streamoff length = source.seekg(0, std::ios::end).tellg();
    source.seekg(0);
    if (length > std::ssize(destination)) throw std::length_error("destination buffer too small");
    source.read(destination.data(), length);
}

bool StringExtensionMethods::Contains(std::string_view text, std::string_view part, StringComparison comparison) {
    if (comparison == StringComparison::Ordinal || part.empty()) return text.find(part) != text.npos;
    // Case folding can change lengths: "STRASSE" is found in "straße", because ß folds to ss.
    return icu::UnicodeString::fromUTF8(text).foldCase().indexOf(icu::UnicodeString::fromUTF8(part).foldCase()) >= 0;
}

std::string_view StringExtensionMethods::RemoveStart(std::string_view text, std::string_view prefix) {
    return text.starts_with(prefix) ? text.substr(prefix.size()) : text;
}

std::string_view StringExtensionMethods::RemoveEnd(std::string_view text, std::string_view suffix) {
    return text.ends_with(suffix) ? text.substr(0, text.size() - suffix.size()) : text;
}
