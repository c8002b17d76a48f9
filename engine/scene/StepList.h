#pragma once

#include <map>
#include <vector>

#include "engine/scene/Component.h"

// The running components that have one of the frame's steps, by their class's order number and then by activation.
// They may come and go while the list is walked; one that comes waits for the next walk.
class StepList {
public:
    // `place` says which of a component's m_listPlaces is this list's.
    StepList(Step step, int place) : m_step(step), m_place(place) {}

    void Add(Component& component);  // both pass over a component without the step
    void Remove(Component& component);

    template <class Visit>
    void Walk(Visit visit) {
        for (auto& [order, group] : m_groups) {
            if (group.hasGaps) CloseGaps(group);
            group.walkedCount = group.members.size();
        }
        for (auto& [order, group] : m_groups)
            for (size_t i = 0; i < group.walkedCount; ++i)
                if (Component* component = group.members[i]) visit(*component);
    }

private:
    struct Group {
        std::vector<Component*> members;
        size_t walkedCount = 0;
        bool hasGaps = false;
    };

    void CloseGaps(Group& group);

    Step m_step;
    int m_place;
    std::map<int, Group> m_groups;
};
