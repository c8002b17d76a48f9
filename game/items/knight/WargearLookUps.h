#pragma once

#include <algorithm>
#include <string_view>
#include <vector>

#include "engine/core/SharedRandom.h"

// What the catalogue's lists of colours, liveries, patterns and emblems have in common: an `m_id` and an `m_unlockId`.
namespace WargearLookUps {

enum class UnlockRank { Unlocked, ForSoftCurrency, ForHardCurrency, ByProgress };
UnlockRank RankOf(std::string_view unlockId);

template <class Entry>
const Entry* Find(const std::vector<Entry>& list, std::string_view id, std::string Entry::*key = &Entry::m_id) {
    const auto found = std::ranges::find(list, id, key);
    return found == list.end() ? nullptr : &*found;
}

template <class Entry>
const Entry* FindOrFirst(const std::vector<Entry>& list, std::string_view id, std::string Entry::*key = &Entry::m_id) {
    const Entry* found = Find(list, id, key);
    return found || list.empty() ? found : &list.front();
}

template <class Entry>
std::vector<const Entry*> All(const std::vector<Entry>& list) {
    std::vector<const Entry*> entries;
    for (const Entry& entry : list) entries.push_back(&entry);
    return entries;
}

template <class Entry>
std::vector<const Entry*> Unlocked(const std::vector<Entry>& list) {
    std::vector<const Entry*> entries = All(list);
    std::erase_if(entries, [](const Entry* entry) { return RankOf(entry->m_unlockId) != UnlockRank::Unlocked; });
    return entries;
}

template <class Entry>
const Entry* RandomUnlocked(const std::vector<Entry>& list) {
    const std::vector<const Entry*> entries = Unlocked(list);
    return entries.empty() ? nullptr : entries[SharedRandom::Range(0, static_cast<int>(entries.size()))];
}

template <class Entry>
std::vector<const Entry*> SortedByUnlock(std::vector<const Entry*> entries) {
    std::ranges::stable_sort(entries, {}, [](const Entry* entry) { return RankOf(entry->m_unlockId); });
    return entries;
}

}  // namespace WargearLookUps
