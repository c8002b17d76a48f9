#include "engine/scene/StepList.h"

#include "engine/data/ClassInfo.h"

// A component's place is its index plus one, and 0 while it is not listed.
void StepList::Add(Component& component) {
    if (!component.Overrides(m_step)) return;
    auto& members = m_groups[component.Class().stepOrder].members;
    members.push_back(&component);
    component.m_listPlaces[m_place] = static_cast<uint32_t>(members.size());
}

void StepList::Remove(Component& component) {
    uint32_t& place = component.m_listPlaces[m_place];
    if (place == 0) return;
    Group& group = m_groups[component.Class().stepOrder];
    group.members[place - 1] = nullptr;
    group.hasGaps = true;
    place = 0;
}

void StepList::CloseGaps(Group& group) {
    std::erase(group.members, nullptr);
    uint32_t place = 0;
    for (Component* component : group.members) component->m_listPlaces[m_place] = ++place;
    group.hasGaps = false;
}
