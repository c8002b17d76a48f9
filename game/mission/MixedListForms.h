#pragma once

#include <fmt/format.h>

#include <typeinfo>

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "game/mission/MixedList.h"

template <class Item, class... Kinds>
void MixedList<Item, Kinds...>::MoveToStoredForm() {
    TakeFromStoredForm();
    for (const std::shared_ptr<Item>& item : std::exchange(m_items, {})) {
        const auto store = [&]<class Kind>(TypedList<Kind>& list) {
            if (typeid(*item) != typeid(Kind)) return;
            list.items.push_back(std::static_pointer_cast<Kind>(item));
            m_Types.push_back(ClassOf<Kind>().name);
        };
        (store(static_cast<TypedList<Kinds>&>(*this)), ...);
    }
}

template <class Item, class... Kinds>
void MixedList<Item, Kinds...>::TakeFromStoredForm() {
    if (m_Types.empty()) return;
    m_items.clear();
    for (const std::string& type : std::exchange(m_Types, {})) {
        const auto take = [&]<class Kind>(TypedList<Kind>& list) {
            if (ClassOf<Kind>().name != type) return;
            if (list.items.empty()) return Log::Error(fmt::format("out of range: m_Types names {} too often", type));
            m_items.push_back(std::move(list.items.front()));
            list.items.erase(list.items.begin());
        };
        (take(static_cast<TypedList<Kinds>&>(*this)), ...);
    }
    (TypedList<Kinds>::items.clear(), ...);
}
