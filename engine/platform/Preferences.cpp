#include "engine/platform/Preferences.h"

#include <fmt/format.h>

#include <array>
#include <charconv>
#include <optional>

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/Strings.h"

// The file has a line for each value: its kind, its key and the value, parted by tabs. So damage costs only the lines
// that it touches.
namespace {

constexpr std::array<std::string_view, 3> kKindNames = {"int", "float", "text"};

std::string Escaped(std::string_view text) {
    std::string escaped;
    for (char c : text) {
        switch (c) {
        case '\\': escaped += "\\\\"; break;
        case '\t': escaped += "\\t"; break;
        case '\n': escaped += "\\n"; break;
        default: escaped += c;
        }
    }
    return escaped;
}

std::string Unescaped(std::string_view text) {
    std::string plain;
    for (size_t i = 0; i < text.size(); ++i) {
        char c = text[i];
        if (c == '\\' && i + 1 < text.size()) {
            c = text[++i];
            c = c == 't' ? '\t' : c == 'n' ? '\n' : c;
        }
        plain += c;
    }
    return plain;
}

template <class T>
std::optional<T> WholeTextAs(std::string_view text) {
    T number{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return number;
}

}  // namespace

Preferences::Preferences(const std::string& dataFolder) : m_path(dataFolder + "/preferences.txt") {
    const std::string text = Files::Read(m_path).value_or("");
    int damaged = 0;
    for (std::string_view line : Strings::Words(text, "\n")) damaged += !ReadLine(line);
    if (damaged > 0) Log::Warning(fmt::format("{}: left out {} damaged line(s)", m_path, damaged));
}

Preferences::~Preferences() { Save(); }

bool Preferences::ReadLine(std::string_view line) {
    const std::vector<std::string_view> columns = Strings::Split(line, '\t');
    if (columns.size() != 3) return false;

    std::optional<Value> value;
    if (columns[0] == kKindNames[0]) value = WholeTextAs<int>(columns[2]);
    if (columns[0] == kKindNames[1]) value = WholeTextAs<float>(columns[2]);
    if (columns[0] == kKindNames[2]) value = Unescaped(columns[2]);
    if (value) m_values[Unescaped(columns[1])] = *value;
    return value.has_value();
}

template <class T>
T Preferences::Get(std::string_view key, T fallback) const {
    const auto found = m_values.find(key);
    const T* value = found == m_values.end() ? nullptr : std::get_if<T>(&found->second);
    return value ? *value : fallback;
}

void Preferences::Set(std::string_view key, Value value) {
    const auto [entry, added] = m_values.try_emplace(std::string(key));
    m_changed |= added || entry->second != value;
    entry->second = std::move(value);
}

int Preferences::GetInt(std::string_view key, int fallback) { return Instance().Get(key, fallback); }
float Preferences::GetFloat(std::string_view key, float fallback) { return Instance().Get(key, fallback); }
std::string Preferences::GetString(std::string_view key, std::string_view fallback) {
    return Instance().Get(key, std::string(fallback));
}

void Preferences::SetInt(std::string_view key, int value) { Instance().Set(key, value); }
void Preferences::SetFloat(std::string_view key, float value) { Instance().Set(key, value); }
void Preferences::SetString(std::string_view key, std::string_view value) { Instance().Set(key, std::string(value)); }

bool Preferences::Has(std::string_view key) { return Instance().m_values.contains(key); }

void Preferences::Delete(std::string_view key) {
    Instance().m_changed |= Instance().m_values.erase(std::string(key)) > 0;
}

void Preferences::DeleteAll() {
    Instance().m_values.clear();
    Instance().m_changed = true;
}

bool Preferences::Save() {
    Preferences& self = Instance();
    if (!self.m_changed) return true;

    std::string text;
    for (const auto& [key, value] : self.m_values) {
        const std::string plain = std::visit([](const auto& held) { return fmt::to_string(held); }, value);
        text += fmt::format("{}\t{}\t{}\n", kKindNames[value.index()], Escaped(key), Escaped(plain));
    }
    self.m_changed = !Files::Replace(self.m_path, text);
    return !self.m_changed;
}
