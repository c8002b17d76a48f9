#include "game/items/knight/WargearSet.h"

#include <fmt/format.h>

#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "game/items/knight/WargearDatabase.h"
#include "game/items/look/WargearItem.h"

namespace {

void CollectItemObjects(const SceneObject& parent, std::vector<SceneObject*>& items) {
    for (SceneObject* child : parent.Children()) {
        if (!child->Get<WargearItem>())
            CollectItemObjects(*child, items);
        else if (WargearDatabase::FindItemDef(child->Name()))
            items.push_back(child);
        else
            Log::Warning(
                fmt::format("Warning! - '{}' is not a valid wargear item name! Item will be ignored!", child->Name()));
    }
}

}  // namespace

void WargearSet::Describe(Fields<WargearSet>& f) {
    f.Base<Component>();
    FIELD(m_minLevel);
    FIELD(m_maxLevel);
    FIELD(m_namedItemsOnly);
    OPERATION(HideAll);
    OPERATION(ShowAll);
}

std::vector<SceneObject*> WargearSet::FindItems() const {
    std::vector<SceneObject*> items;
    CollectItemObjects(Object(), items);
    return items;
}

WargearSetData WargearSet::RescanData() const {
    WargearSetData data{Object().Name(), {}, m_minLevel, m_maxLevel, m_namedItemsOnly};
    for (const SceneObject* item : FindItems()) data.m_items.push_back(item->Name());
    return data;
}

void WargearSet::HideAll() {
    for (SceneObject* item : FindItems()) item->SetActive(false);
}

void WargearSet::ShowAll() {
    for (SceneObject* item : FindItems()) {
        item->SetActive(true);
        item->Get<WargearItem>()->DoPreviewAttachment();
    }
}

void WargearLivery::Describe(Fields<WargearLivery>& f) {
    f.Base<Component>();
    FIELD(m_data);
}
