/*
 * Holds a saved game as typed entries whose values are all kept as text. The setters turn their
 * value into text and pass through SetValue, which tracks what has changed; the getters look the
 * text up and convert it back, with a fallback. m_Data owns the entries in key order, while
 * m_index points into it for quick lookup, so the two must change together. Load fills the store
 * through Parse, and ConvertKeyValueDataToMemoryStream writes the same line format back.
 */
#include "game/foundation/save/ZRKeyValueStore.h"

#include <fmt/format.h>
#include <openssl/evp.h>
#include <openssl/sha.h>
#include <unicode/coll.h>

#include <algorithm>
#include <bit>
#include <cassert>
#include <charconv>
#include <memory>

#include "engine/core/Log.h"
#include "engine/core/Strings.h"
#include "engine/platform/Device.h"
#include "game/foundation/data/Guid.h"
#include "game/foundation/data/Invariant.h"
#include "game/foundation/diagnostics/ZRModuleLog.h"
#include "game/foundation/save/ZRFile.h"
#include "game/foundation/text/Culture.h"

namespace {

const ZRModuleLog s_storeLog("ZRKeyValueStore");

constexpr std::string_view kTypeLetters = "SIFLBDTs";  // in the order of ZRDataType
constexpr std::string_view kStoredDate = "yyyyMMdd";
constexpr std::string_view kStoredDateTime = "yyyyMMdd HH:mm:ss";
constexpr std::string_view kByteOrderMark = "\xEF\xBB\xBF";
constexpr std::string_view kDigestClose = "KNGT";
constexpr int kFlagsPerEntry = 32;

bool IsLineBreak(char c) { return c == '\n' || c == '\r'; }

// Refuses keys that Parse would not give back: one with "[" in front is skipped as a heading, "="
// ends the key early, a line break ends the entry, and a byte order mark is stripped at the start
// of the text.
bool SurvivesTextForm(std::string_view key) {
    return !key.starts_with('[') && !key.starts_with(kByteOrderMark) &&
           std::ranges::none_of(key, [](char c) { return c == '=' || IsLineBreak(c); });
}

// Reals are stored as the decimal number of their bit pattern, which brings back the exact value:
// 1.0f is kept as "1065353216". Text with anything left over after the number gives the fallback.
template <class Real, class Bits>
Real RealFromBits(const std::string* text, Real fallback) {
    if (!text) return fallback;
    Bits bits = 0;
    const char* end = text->data() + text->size();
    const auto result = std::from_chars(text->data(), end, bits);
    return result.ec == std::errc() && result.ptr == end ? std::bit_cast<Real>(bits) : fallback;
}

// Spreads flags over numbered entries of 32 each: flag 37 of "seen" is bit 5 of "seen1", with the
// value 32.
std::string KeyOfFlag(std::string_view key, int bitIndex) {
    return fmt::format("{}{}", key, bitIndex / kFlagsPerEntry);
}
// Shifts as unsigned because the last bit of an entry, 31, is the sign bit of the int that stores
// it.
int BitOfFlag(int bitIndex) { return static_cast<int>(1u << static_cast<unsigned>(bitIndex) % kFlagsPerEntry); }

}  // namespace

bool ZRKeyValueStore::KeyOrder::operator()(const std::string& a, const std::string& b) const {
    UErrorCode status = U_ZERO_ERROR;
    static const std::unique_ptr<const icu::Collator> collator(
        icu::Collator::createInstance(icu::Locale::getRoot(), status));
    const UCollationResult order = collator ? collator->compareUTF8(a, b, status) : UCOL_EQUAL;
    // Keys that the collation finds equal are told apart by their bytes; an ordered map would
    // otherwise merge them into one entry. Without a collator the bytes decide alone.
    return order == UCOL_EQUAL ? a < b : order == UCOL_LESS;
}

ZRKeyValueStore::ZRKeyValueStore(std::string fileName) : m_strFileName(std::move(fileName)) {}

void ZRKeyValueStore::Remove(std::string_view key) {
    if (m_index.erase(key)) m_Data.erase(std::string(key));
}

void ZRKeyValueStore::ClearAll() {
    // Counted before the entries go, so that dropping 12 keys leaves a dirty count of 12 and not
    // 0.
    m_iDirtyCount = GetNumKeys();
    DropEntries();
}

void ZRKeyValueStore::SetValue(std::string_view key, std::string_view text, ZRDataType type) {
    assert(type != ZRDataType::Count);
    if (!SurvivesTextForm(key)) return s_storeLog.WriteError(fmt::format("'{}' cannot be a key", key));
    std::string line(text);
    // In the text form a line break ends an entry, so one inside a value would make Parse read the
    // remainder as a new line.
    std::ranges::replace_if(line, IsLineBreak, ' ');

    const int keysBefore = GetNumKeys();
    ZRValue& entry = Entry(key);
    // A new entry starts with empty text, so comparing values alone would miss a new key set to
    // "". The growing number of keys shows that it is new, and it is then marked as modified. An
    // existing key keeps its type here.
    if (GetNumKeys() > keysBefore) {
        entry.m_eType = type;
    } else if (entry.m_strValue == line) {
        return;
    }
    entry.m_strValue = std::move(line);
    // Counts changed entries, not writes: setting one key three times before the next conversion
    // to text adds 1.
    if (!entry.m_bModified) ++m_iDirtyCount;
    entry.m_bModified = true;
}

void ZRKeyValueStore::SetInt(std::string_view key, int value) { SetValue(key, std::to_string(value), ZRDataType::Int); }

void ZRKeyValueStore::SetFloat(std::string_view key, float value) {
    SetValue(key, std::to_string(std::bit_cast<uint32_t>(value)), ZRDataType::Float);
}

void ZRKeyValueStore::SetDouble(std::string_view key, double value) {
    SetValue(key, std::to_string(std::bit_cast<uint64_t>(value)), ZRDataType::Double);
}

void ZRKeyValueStore::SetDate(std::string_view key, DateTime value) {
    SetValue(key, value.ToString(kStoredDate), ZRDataType::Date);
}

void ZRKeyValueStore::SetDateTime(std::string_view key, DateTime value) {
    SetValue(key, value.ToString(kStoredDateTime), ZRDataType::DateTime);
}

// Reads the whole entry, changes one bit and writes it back, so the other 31 flags that share it
// are kept.
void ZRKeyValueStore::SetBitFlag(std::string_view key, int bitIndex, bool value) {
    const std::string flagsKey = KeyOfFlag(key, bitIndex);
    const int flags = GetInt(flagsKey);
    SetInt(flagsKey, value ? flags | BitOfFlag(bitIndex) : flags & ~BitOfFlag(bitIndex));
}

void ZRKeyValueStore::SetStringList(std::string_view key, const std::vector<std::string>& list) {
    std::string text;
    // An item that contains the delimiter or a newline is left out, since it would come back as
    // several items or break the line. Each item brings a delimiter, and the last one is taken off
    // below. A list of one empty string gives the same empty text as an empty list.
    for (const std::string& item : list)
        if (item.find('\n') == item.npos && item.find(c_stringListDelimiterChar) == item.npos)
            text += item + c_stringListDelimiterChar;
    if (!text.empty()) text.pop_back();
    SetValue(key, text, ZRDataType::StringList);
}

std::string ZRKeyValueStore::GetString(std::string_view key, std::string_view fallback) const {
    const std::string* text = FindText(key);
    return text ? *text : std::string(fallback);
}

int ZRKeyValueStore::GetInt(std::string_view key, int fallback) const {
    const std::string* text = FindText(key);
    return text ? Invariant::ParseInt(*text).value_or(fallback) : fallback;
}

float ZRKeyValueStore::GetFloat(std::string_view key, float fallback) const {
    return RealFromBits<float, uint32_t>(FindText(key), fallback);
}

double ZRKeyValueStore::GetDouble(std::string_view key, double fallback) const {
    return RealFromBits<double, uint64_t>(FindText(key), fallback);
}

bool ZRKeyValueStore::GetBool(std::string_view key, bool fallback) const {
    const std::string* text = FindText(key);
    // The fallback is for a missing key; a stored text other than "1" counts as false.
    return text ? *text == "1" : fallback;
}

DateTime ZRKeyValueStore::GetDate(std::string_view key, DateTime fallback) const {
    return DateTime::ParseExact(GetString(key), kStoredDate).value_or(fallback);
}

DateTime ZRKeyValueStore::GetDateTime(std::string_view key, DateTime fallback) const {
    return DateTime::ParseExact(GetString(key), kStoredDateTime).value_or(fallback);
}

bool ZRKeyValueStore::GetBitFlag(std::string_view key, int bitIndex) const {
    return (GetInt(KeyOfFlag(key, bitIndex)) & BitOfFlag(bitIndex)) != 0;
}

std::vector<std::string> ZRKeyValueStore::GetStringList(std::string_view key) const {
    const std::string* text = FindText(key);
    return text ? ParseStringListValue(*text) : std::vector<std::string>();
}

void ZRKeyValueStore::SetGUIDIfUnset() {
    if (!ContainsKey(SAVE_GUID_ID)) SetString(SAVE_GUID_ID, NewGuid());
}

void ZRKeyValueStore::SetSaveInfo(DateTime timeStamp, std::string_view deviceName) {
    SetDateTime(TIME_STAMP_ID, timeStamp);
    SetString(DEVICE_NAME_ID, deviceName);
}

// A save without these entries is shown with this device's model and the present time. The stored
// time is taken as UTC and turned into local time for display.
void ZRKeyValueStore::GetSaveInfo(std::string& timeStamp, std::string& deviceName) const {
    deviceName = GetString(DEVICE_NAME_ID, Device::Facts().model);
    timeStamp = Culture::ToString(GetDateTime(TIME_STAMP_ID, DateTime::UtcNow()).ToLocalTime(), "g");
}

bool ZRKeyValueStore::Load() {
    // Parsing is the reader that ZRFile lets judge the content: a file that deciphers but does not
    // parse is set aside as damaged, and the backup is tried.
    return ZRFile::Load(m_strFileName, [this](std::string_view text) { return Load(text); });
}

bool ZRKeyValueStore::Load(std::string_view text) {
    // Clears first because ZRFile may call this for the file and again for the backup; entries
    // from a parse that failed halfway must not mix with the next.
    DropEntries();
    return Parse(text);
}

// Reads lines such as "level=I:7" and stops at the first malformed one, leaving the entries read
// so far in the store. A key that appears twice keeps its later value.
bool ZRKeyValueStore::Parse(std::string_view text) {
    constexpr size_t kValueOffset = 3;  // from the "=", past the letter and the colon
    if (text.starts_with(kByteOrderMark)) text.remove_prefix(kByteOrderMark.size());
    while (!text.empty()) {
        const std::string_view line(text.begin(), std::ranges::find_if(text, IsLineBreak));
        // The last line may have no line break, hence the limit. With "\r\n" the second character
        // yields an empty line, which is skipped.
        text.remove_prefix(std::min(line.size() + 1, text.size()));
        if (line.empty() || line.starts_with('[')) continue;

        const size_t equals = line.find('=');
        // Splits at the first "=", so a value may contain more of them. From there "=I:" is 3
        // characters long and gives an empty value, while "=I" is too short and fails the parse.
        if (equals == line.npos || line.size() - equals < kValueOffset) return false;
        const ZRDataType type = TypeFromChar(line[equals + 1]);
        if (type == ZRDataType::Count) return false;
        Entry(line.substr(0, equals)) = {std::string(line.substr(equals + kValueOffset)), type};
    }
    Log::Info("*** returning");
    return true;
}

std::optional<std::string> ZRKeyValueStore::ConvertKeyValueDataToMemoryStream() {
    // A store with too few keys gives no text, so that a nearly empty game is not passed on as a
    // valid save.
    if (GetNumKeys() <= minimumKeyValuesForValidSave) return std::nullopt;
    std::string text;
    for (auto& [key, entry] : m_Data) {
        text.append(key).append("=").append(GetTypeID(entry.m_eType)).append(":").append(entry.m_strValue).append("\n");
        // Producing the text counts as saving: all marks and the dirty count are cleared, so call
        // this for text that is meant to be kept.
        entry.m_bModified = false;
    }
    m_iDirtyCount = 0;
    return text;
}

// Digests the values in key order, without the keys, so both the order and the list of excluded
// keys affect the result. The closing text is added and the SHA-1 returned as 40 hexadecimal
// digits.
std::string ZRKeyValueStore::CalculateHash() const {
    std::string ascii;
    for (const auto& [key, entry] : m_Data) {
        if (key.empty() || std::ranges::count(m_nonHashedIDs, key) > 0) continue;
        for (unsigned char byte : entry.m_strValue) {
            const bool continuesCharacter = (byte & 0xC0) == 0x80;
            // Puts one "?" for each character outside ASCII, however many bytes it has: the two
            // bytes C3 A9 of "é" give a single "?", because the second is a continuation byte.
            if (!continuesCharacter) ascii += byte < 0x80 ? static_cast<char>(byte) : '?';
        }
    }
    ascii += kDigestClose;
    std::string digest(SHA_DIGEST_LENGTH, '\0');
    EVP_Digest(ascii.data(), ascii.size(), reinterpret_cast<uint8_t*>(digest.data()), nullptr, EVP_sha1(), nullptr);
    return BytesToStr(digest);
}

std::string_view ZRKeyValueStore::GetTypeID(ZRDataType type) {
    return kTypeLetters.substr(static_cast<size_t>(type), 1);
}

ZRDataType ZRKeyValueStore::TypeFromChar(char letter) {
    // An unknown letter is found at npos, which min brings down to 8, one past the last letter.
    // Parse relies on that being ZRDataType::Count.
    return static_cast<ZRDataType>(std::min(kTypeLetters.find(letter), kTypeLetters.size()));
}

std::vector<std::string> ZRKeyValueStore::ParseStringListValue(std::string_view text) {
    const std::vector<std::string_view> items = Strings::Split(text, c_stringListDelimiterChar);
    // The pieces are views into `text`; copying them into strings lets the list outlive it.
    return {items.begin(), items.end()};
}

std::string ZRKeyValueStore::BytesToStr(std::string_view bytes) {
    std::string text;
    // The bytes are taken as unsigned, so that one above 7F is not formatted as a negative number.
    // Each gives two digits, 0A as "0A".
    for (unsigned char byte : bytes) text += fmt::format("{:02X}", byte);
    return text;
}

void ZRKeyValueStore::TakeEntriesOf(ZRKeyValueStore& other) {
    DropEntries();
    // Swapping hands over the map's nodes without moving the entries, so the pointers in the other
    // store's index stay valid here. The other store is left empty.
    m_Data.swap(other.m_Data);
    m_index.swap(other.m_index);
}

// Gives null for a missing key. The pointer leads into the entry itself and holds until that entry
// is removed.
const std::string* ZRKeyValueStore::FindText(std::string_view key) const {
    const auto found = m_index.find(key);
    return found == m_index.end() ? nullptr : &found->second->m_strValue;
}

// Finds or creates the entry. The reference and the pointer put in the index stay valid as others
// are added, because map nodes do not move.
ZRValue& ZRKeyValueStore::Entry(std::string_view key) {
    if (const auto found = m_index.find(key); found != m_index.end()) return *found->second;
    auto& [storedKey, entry] = *m_Data.emplace_hint(m_Data.end(), key, ZRValue());  // a file's keys come in order
    m_index.emplace(storedKey, &entry);
    return entry;
}

void ZRKeyValueStore::DropEntries() {
    // The index goes first, since it points into the entries that the next line destroys.
    m_index.clear();
    m_Data.clear();
}
