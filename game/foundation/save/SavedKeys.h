#pragma once

#include <algorithm>
#include <cmath>
#include <limits>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "game/foundation/save/ZRKeyValueStore.h"

// A record lists its keys once, in a function that is given a reader to load it and a writer to save it:
//
//     void Forge::VisitKeys(const auto& visit) {
//         visit("Forge.Lit", m_lit);
//         visit("Forge.Level", m_level, {.fallback = 1, .least = 1, .most = kTopLevel});
//     }
//     void Forge::Load(const ZRKeyValueStore& store) { VisitKeys(SavedKeyReader{store}); }
//     void Forge::Save(ZRKeyValueStore& store) { VisitKeys(SavedKeyWriter{store}); }

// What a value is when its key is missing or unreadable, and, for numbers, where a tampered save is brought back to.
template <class T>
struct SavedAs {
    T fallback{};
    std::optional<T> least, most;
};

inline constexpr SavedAs<int> kSavedCount{.least = 0};

// Keeps several keys of its own below the one that it is given, as a timer does.
template <class T>
concept SavesItself = requires(T record, const ZRKeyValueStore& store) {
    record.Load(store, std::string_view());
};

struct SavedKeyReader {
    template <class T>
    requires(!SavesItself<T>) void operator()(std::string_view key, T& value,
                                              const SavedAs<std::type_identity_t<T>>& as = {}) const {
        value = Get(Prefixed(key), keepsMissing ? value : as.fallback);
        if constexpr (std::is_arithmetic_v<T>)
            value = std::clamp(value, as.least.value_or(std::numeric_limits<T>::lowest()),
                               as.most.value_or(std::numeric_limits<T>::max()));
    }
    void operator()(std::string_view key, SavesItself auto& record) const { record.Load(store, Prefixed(key)); }

    const ZRKeyValueStore& store;
    std::string prefix;
    bool keepsMissing = false;  // the value as it is stands in for the fallback

private:
    using Names = std::vector<std::string>;

    std::string Prefixed(std::string_view key) const { return std::string(prefix).append(key); }
    bool Get(std::string_view key, bool fallback) const { return store.GetBool(key, fallback); }
    int Get(std::string_view key, int fallback) const { return store.GetInt(key, fallback); }
    float Get(std::string_view key, float fallback) const {
        const float saved = store.GetFloat(key, fallback);
        return std::isfinite(saved) ? saved : fallback;
    }
    std::string Get(std::string_view key, const std::string& fallback) const { return store.GetString(key, fallback); }
    DateTime Get(std::string_view key, DateTime fallback) const { return store.GetDateTime(key, fallback); }
    template <NamedEnum E>
    E Get(std::string_view key, E fallback) const {
        return store.GetEnum(key, fallback);
    }
    Names Get(std::string_view key, const Names& fallback) const {
        Names names = store.ContainsKey(key) ? store.GetStringList(key) : fallback;
        std::erase(names, "");  // the store gives an empty list back as one empty item
        return names;
    }
};

struct SavedKeyWriter {
    template <class T>
    void operator()(std::string_view key, const T& value, const SavedAs<std::type_identity_t<T>>& = {}) const {
        Set(std::string(prefix).append(key), value);
    }

    ZRKeyValueStore& store;
    std::string prefix;

private:
    void Set(std::string_view key, bool value) const { store.SetBool(key, value); }
    void Set(std::string_view key, int value) const { store.SetInt(key, value); }
    void Set(std::string_view key, float value) const { store.SetFloat(key, value); }
    void Set(std::string_view key, const std::string& value) const { store.SetString(key, value); }
    void Set(std::string_view key, DateTime value) const { store.SetDateTime(key, value); }
    void Set(std::string_view key, NamedEnum auto value) const { store.SetEnum(key, value); }
    void Set(std::string_view key, const std::vector<std::string>& names) const { store.SetStringList(key, names); }
    void Set(std::string_view key, const SavesItself auto& record) const { record.Save(store, key); }
};
