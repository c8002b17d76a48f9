#pragma once

#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/core/Strings.h"
#include "game/foundation/data/ZRXmlResource.h"

struct ZRTextBlockEntry {
    static void Describe(Fields<ZRTextBlockEntry>& f);

    std::string m_stringID;
    std::string m_string;
};

struct TextList {
    static void Describe(Fields<TextList>& f);
    operator const std::vector<ZRTextBlockEntry>&() const { return StringList; }

    std::string Platform;  // empty or "all": the base list; a platform's name: what differs there
    std::vector<ZRTextBlockEntry> StringList;
};

// The texts of one block in one language. docs/texts.md has the file's form.
class ZRTextBlock : public ZRXmlResource {
public:
    static void Describe(Fields<ZRTextBlock>& f);

    // Turns the lists into the dictionary and drops them. A doubled id in the base list is reported and ends it there.
    void TransferToDictionary(std::string_view platform);
    bool Add(std::string_view stringId, std::string text);  // false, and an error, when the id is taken

    // The empty text for an empty id; none for an unknown one.
    const std::string* GetString(std::string_view stringId, bool useInputMethodVariants) const;

    std::vector<TextList> TextLists;

private:
    const std::string* Find(std::string_view stringId, std::string_view suffix = {}) const;

    std::unordered_map<std::string, std::string, Strings::Hash, std::equal_to<>> m_textDict;
};
