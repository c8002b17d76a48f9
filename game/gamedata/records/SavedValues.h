#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

#include "game/foundation/save/ZRKeyValueStore.h"

// For what is counted up from nothing: a save that was tampered with gives no less than that.
inline int LoadCount(const ZRKeyValueStore& store, std::string_view key, int fallback = 0) {
    return std::max(store.GetInt(key, fallback), 0);
}

// The store gives an empty list back as one empty item.
inline std::vector<std::string> LoadNames(const ZRKeyValueStore& store, std::string_view key) {
    std::vector<std::string> names = store.GetStringList(key);
    std::erase(names, "");
    return names;
}
