/*
 * Keeps short texts under an id, each XORed with one of a few fixed pads. SetData picks the pad
 * and the starting place at random and packs both into rk with the length; GetData undoes this
 * from rk and m_data alone. The instance of a run starts with the values of the packaged asset and
 * then takes in the lines of the local settings file, which replace values of the same id.
 */
#include "game/foundation/data/ZRData.h"

#include <fmt/format.h>

#include <algorithm>
#include <random>

#include "engine/core/Files.h"
#include "engine/core/PerRun.h"
#include "engine/core/SharedRandom.h"
#include "engine/data/Fields.h"
#include "game/foundation/save/ZRFile.h"

namespace {

constexpr int kPadCount = 10;
constexpr int kMaskByte = 0xFF;

}  // namespace

void ZRDataValue::Describe(Fields<ZRDataValue>& f) {
    FIELD(id);
    FIELD(m_data);
    FIELD(rk);
}

std::string ZRDataValue::GetData() const {
    // A value that was never set has no data and reads as the empty text. Past this check m_data
    // is as long as the pad, so one index fits both.
    if (m_data.size() != kLongestText) return {};
    const std::string pad = ZRData::GetKey(rk & kMaskByte);
    std::string text(rk >> 16 & kMaskByte, '\0');
    for (size_t i = 0; i < text.size(); ++i) {
        // The place wraps at the end of the pad: from a start of 62 the characters lie at 62, 63,
        // 0 and so on.
        const size_t at = ((rk >> 8 & kMaskByte) + i) % pad.size();
        text[i] = static_cast<char>(m_data[at] ^ pad[at]);
    }
    return text;
}

bool ZRDataValue::SetData(std::string_view text) {
    if (text.size() > kLongestText) return false;
    // The low 16 bits are random, for pad and start, and the length goes above them: 5 characters
    // add 0x50000.
    rk = SharedRandom::Range(0, 0xFFFF) | static_cast<int>(text.size()) << 16;
    const std::string pad = ZRData::GetKey(rk & kMaskByte);
    m_data.resize(pad.size());
    // Places that the text does not take keep these random numbers.
    for (int& byte : m_data) byte = SharedRandom::Range(0, kMaskByte);
    for (size_t i = 0; i < text.size(); ++i) {
        // The text is no longer than the pad, so no place is written twice. GetData must compute
        // the same places.
        const size_t at = ((rk >> 8 & kMaskByte) + i) % pad.size();
        // The mask keeps the number within 0 to 255 even where char is signed and the XOR is
        // negative.
        m_data[at] = (text[i] ^ pad[at]) & kMaskByte;
    }
    return true;
}

struct ZRData::OfRun {
    OfRun() {
        // The list is copied, so later calls of SetValue leave the packaged asset alone.
        if (const auto packaged = Assets::Load<ZRData>(k_strZRSettingsAssetName))
            data.m_dataValues = packaged->m_dataValues;
        const std::string local = Files::Read(ZRFile::GetSavePath(kLocalSettingsFile)).value_or("");
        for (std::string_view line : Strings::Words(local, "\r\n")) {
            // Only the first equals sign divides the line, so "data01=a=b" sets "a=b".
            const size_t equals = line.find('=');
            if (equals == std::string_view::npos || line.starts_with('#')) continue;
            data.SetValue(Strings::Trim(line.substr(0, equals)), Strings::Trim(line.substr(equals + 1)));
        }
    }

    ZRData data;
};

void ZRData::Describe(Fields<ZRData>& f) {
    f.Base<DataAsset>();
    FIELD(m_dataValues);
}

ZRData& ZRData::GetInstance() { return PerRun<OfRun>().data; }

std::string ZRData::GetKey(int index) {
    std::mt19937 generator(static_cast<unsigned>(index) % kPadCount);  // its numbers are fixed by the standard
    std::string pad(ZRDataValue::kLongestText, '\0');
    // A plain remainder, because the standard distributions may give other numbers in another
    // library. Changing the seed or this formula would garble values that are already stored.
    for (char& c : pad) c = static_cast<char>('!' + generator() % ('~' - '!'));
    return pad;
}

// None means that the id is unknown; a known id with an empty text gives that empty text.
std::optional<std::string> ZRData::GetValue(std::string_view id) const {
    const auto found = std::ranges::find(m_dataValues, id, &ZRDataValue::id);
    return found == m_dataValues.end() ? std::nullopt : std::optional(found->GetData());
}

void ZRData::SetValue(std::string_view id, std::string_view text) {
    ZRDataValue value{.id = std::string(id)};
    // A text that is too long leaves any earlier value of this id in place.
    if (!value.SetData(text))
        return Log::Error(fmt::format("the setting '{}' is longer than {} characters", id, ZRDataValue::kLongestText));
    const auto found = std::ranges::find(m_dataValues, id, &ZRDataValue::id);
    (found == m_dataValues.end() ? m_dataValues.emplace_back() : *found) = std::move(value);
}
