/*
 * Turns the text lists read from XML into one dictionary and looks texts up in it.
 * TransferToDictionary must run before GetString can find anything; it lays the platform's own
 * list over the general one. GetString then chooses between the plain text and variants for an
 * input method, whose ids carry a suffix.
 */
#include "game/foundation/text/ZRTextBlock.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

#include "engine/core/LetterCase.h"
#include "engine/data/Fields.h"
#include "game/ui/input/ControlsManager.h"

void ZRTextBlockEntry::Describe(Fields<ZRTextBlockEntry>& f) {
    f.Field("ID", &ZRTextBlockEntry::m_stringID);
    f.Field("Loc", &ZRTextBlockEntry::m_string);
}

void TextList::Describe(Fields<TextList>& f) {
    FIELD(Platform);
    f.Field("Str", &TextList::StringList).Unwrapped();
}

void ZRTextBlock::Describe(Fields<ZRTextBlock>& f) {
    f.Base<ZRXmlResource>();
    f.Field("TextList", &ZRTextBlock::TextLists).Unwrapped();
}

void ZRTextBlock::TransferToDictionary(std::string_view platform) {
    // A block that is registered a second time has given up its lists already.
    if (TextLists.empty()) return;
    // Taking the lists out lets their strings be moved into the dictionary and leaves TextLists
    // empty, which marks the block as transferred.
    std::vector<TextList> lists = std::exchange(TextLists, {});
    const auto base = std::ranges::find_if(
        lists, [](const TextList& list) { return list.Platform.empty() || LowerCase(list.Platform) == "all"; });
    const auto overrides = std::ranges::find_if(
        lists, [&](const TextList& list) { return LowerCase(list.Platform) == LowerCase(platform); });

    m_textDict.clear();
    // An id that stands twice here ends the whole transfer: the entries before it stay, while the
    // rest and the platform's list are left out.
    if (base != lists.end()) {
        m_textDict.reserve(base->StringList.size());
        for (ZRTextBlockEntry& entry : base->StringList)
            if (!Add(entry.m_stringID, std::move(entry.m_string))) return;
    }
    if (overrides == lists.end()) return;
    // Assigning replaces a general text or adds a new one. With "A" and "B" in the general list
    // and "A" in the platform's, "A" comes from the platform and "B" stays.
    for (ZRTextBlockEntry& entry : overrides->StringList) m_textDict[entry.m_stringID] = std::move(entry.m_string);
}

bool ZRTextBlock::Add(std::string_view stringId, std::string text) {
    if (m_textDict.emplace(stringId, std::move(text)).second) return true;
    Log::Error(fmt::format("{}: the text id {} stands twice", ResourceName, stringId));
    return false;
}

const std::string* ZRTextBlock::GetString(std::string_view stringId, bool useInputMethodVariants) const {
    static const std::string kEmpty;
    // An empty id is a valid request for no text, so it must not return null, which means missing.
    if (stringId.empty()) return &kEmpty;

    const InputMethod method =
        useInputMethodVariants ? ZR::ControlsManager::State().CurrentInputMethod() : InputMethod::Default;
    // With a mouse, "JUMP#INPUT:MOUSE" goes before "JUMP". In the other cases, also when no
    // variants are wanted, the plain text goes first and the touch variant only fills in for it.
    if (method == InputMethod::Mouse || method == InputMethod::Stylus) {
        const std::string* variant = Find(stringId, method == InputMethod::Mouse ? "#INPUT:MOUSE" : "#INPUT:STYLUS");
        return variant ? variant : Find(stringId);
    }
    const std::string* plain = Find(stringId);
    return plain ? plain : Find(stringId, "#INPUT:TOUCH");
}

const std::string* ZRTextBlock::Find(std::string_view stringId, std::string_view suffix) const {
    // Declared outside the `if`, because `stringId` views this buffer until the lookup is done.
    fmt::memory_buffer joined;  // on the stack
    if (!suffix.empty()) {
        joined.append(stringId);
        joined.append(suffix);
        stringId = {joined.data(), joined.size()};
    }
    const auto entry = m_textDict.find(stringId);
    return entry == m_textDict.end() ? nullptr : &entry->second;
}
