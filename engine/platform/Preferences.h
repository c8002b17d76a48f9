#pragma once

#include <map>
#include <string>
#include <string_view>
#include <variant>

#include "engine/core/Service.h"

// Small values that outlast a run, kept in one file of the data folder. A key holds one value of one kind; asked for
// as another kind, it gives the fallback.
class Preferences : public Service<Preferences> {
public:
    explicit Preferences(const std::string& dataFolder);
    ~Preferences();  // saves

    static int GetInt(std::string_view key, int fallback = 0);
    static float GetFloat(std::string_view key, float fallback = 0);
    static std::string GetString(std::string_view key, std::string_view fallback = {});
    static void SetInt(std::string_view key, int value);
    static void SetFloat(std::string_view key, float value);
    static void SetString(std::string_view key, std::string_view value);

    static bool Has(std::string_view key);
    static void Delete(std::string_view key);
    static void DeleteAll();

    // Writes the file now, if anything has changed. False, with the reason in the log, when it could not.
    static bool Save();

private:
    using Value = std::variant<int, float, std::string>;

    template <class T>
    T Get(std::string_view key, T fallback) const;
    void Set(std::string_view key, Value value);
    bool ReadLine(std::string_view line);

    std::string m_path;
    std::map<std::string, Value, std::less<>> m_values;
    bool m_changed = false;
};
