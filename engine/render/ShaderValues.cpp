#include "engine/render/ShaderValues.h"

#include <algorithm>
#include <mutex>
#include <unordered_map>

#include "engine/assets/Assets.h"
#include "engine/core/Strings.h"
#include "engine/data/Values.h"
#include "engine/render/Texture.h"

namespace {

// For the life of the program, so that a ShaderName may be a constant.
struct ShaderNameTable {
    static ShaderNameTable& Get() {
        static ShaderNameTable table;
        return table;
    }

    std::mutex mutex;
    std::unordered_map<std::string, uint32_t, Strings::Hash, std::equal_to<>> numbers;
    std::vector<std::string_view> texts;
};

}  // namespace

ShaderName::ShaderName(std::string_view text) {
    ShaderNameTable& table = ShaderNameTable::Get();
    const std::lock_guard lock(table.mutex);
    auto found = table.numbers.find(text);
    if (found == table.numbers.end()) {
        found = table.numbers.emplace(text, table.texts.size()).first;
        table.texts.push_back(found->first);
    }
    m_number = found->second;
}

std::string_view ShaderName::Text() const {
    ShaderNameTable& table = ShaderNameTable::Get();
    const std::lock_guard lock(table.mutex);
    return table.texts[m_number];
}

ShaderValues::Table& ShaderValues::Edit() {
    if (m_table.use_count() != 1) m_table = m_table ? MakeRecycled<Table>(*m_table) : MakeRecycled<Table>();
    return *m_table;
}

ShaderValues::Entry& ShaderValues::EditEntry(ShaderName name) {
    RecycledVector<Entry>& entries = Edit().entries;
    const auto found = std::ranges::find(entries, name, &Entry::name);
    return found != entries.end() ? *found : entries.emplace_back(Entry{name});
}

void ShaderValues::SetVector(ShaderName name, Vec4 value) {
    const Entry* entry = FindEntry(name);
    if (!entry || entry->vector != value) EditEntry(name).vector = value;
}

void ShaderValues::SetTexture(ShaderName name, std::shared_ptr<Texture> texture) {
    const Entry* entry = FindEntry(name);
    if (!entry || entry->texture != texture) EditEntry(name).texture = std::move(texture);
}

void ShaderValues::SetKeyword(ShaderName keyword, bool on) {
    if (HasKeyword(keyword) == on) return;
    if (on) {
        Edit().keywords.push_back(keyword);
    } else {
        std::erase(Edit().keywords, keyword);
    }
}

bool ShaderValues::Parse(ShaderName name, std::string_view text) {
    text = Strings::Trim(text);
    float numbers[4] = {0, 0, 0, 0};
    if (Color color; text.starts_with('#') && ParseValue(text, color)) {
        SetColor(name, color);
    } else if (const int count = ParseFloats(text, numbers); count > 0) {
        SetVector(name, {numbers[0], numbers[1], numbers[2], count == 3 ? 1 : numbers[3]});
    } else if (std::shared_ptr<Texture> texture = Assets::Load<Texture>(text)) {
        SetTexture(name, std::move(texture));
    } else {
        return false;
    }
    return true;
}

const ShaderValues::Entry* ShaderValues::FindEntry(ShaderName name) const {
    for (const Entry& entry : Entries())
        if (entry.name == name) return &entry;
    return nullptr;
}

Vec4 ShaderValues::GetVector(ShaderName name) const {
    const Entry* entry = FindEntry(name);
    return entry ? entry->vector : Vec4();
}

Color ShaderValues::GetColor(ShaderName name) const {
    const Vec4 vector = GetVector(name);
    return {vector.x, vector.y, vector.z, vector.w};
}

std::shared_ptr<Texture> ShaderValues::GetTexture(ShaderName name) const {
    const Entry* entry = FindEntry(name);
    return entry ? entry->texture : nullptr;
}

bool ShaderValues::HasKeyword(ShaderName keyword) const {
    return m_table && std::ranges::find(m_table->keywords, keyword) != m_table->keywords.end();
}
