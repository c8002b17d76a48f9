#include "game/enemies/infantry/SmallHumanoidCoverPoint.h"

#include <algorithm>
#include <cmath>

#include "engine/data/Fields.h"
#include "game/enemies/infantry/AttackableSmallHumanoid.h"
#include "game/enemies/infantry/SmallHumanoidManager.h"

void SmallHumanoidCoverPoint::Describe(Fields<SmallHumanoidCoverPoint>& f) {
    f.Base<Component>();
    FIELD(Shape);
    FIELD(Capacity);
    FIELD(Group);
    FIELD(ID);
}

// Not only once: a patrol's scenery is moved into its place after it has loaded.
void SmallHumanoidCoverPoint::OnEnabled() {
    const int count = std::max(Capacity, 1);
    m_slots.resize(count);
    for (int i = 0; i < count; ++i) m_slots[i].position = Object().PointToWorld(LocalSlotPosition(i, count));
    SmallHumanoidManager::AddDestination(*this);
}

// Once more, in case the mission before this one has been cleared away in between.
void SmallHumanoidCoverPoint::OnFirstFrame() { SmallHumanoidManager::AddDestination(*this); }

void SmallHumanoidCoverPoint::OnDisabled() { SmallHumanoidManager::RemoveDestination(*this); }

Vec3 SmallHumanoidCoverPoint::LocalSlotPosition(int index, int count) const {
    switch (Shape) {
    case EShape::Line: return {count == 1 ? 0 : 2.f * index / (count - 1) - 1, 0, 0};
    case EShape::Box: break;
    }
    const int side = static_cast<int>(std::sqrt(count) + 0.5);
    if (index >= side * side) return {};  // those that the square has no room for share its centre
    return Vec3(index % side, 0, index / side) - Vec3(side, 0, side) / 2.f;
}

bool SmallHumanoidCoverPoint::IsFull() const {
    return std::ranges::all_of(m_slots, [](const Slot& slot) { return slot.occupier != nullptr; });
}

std::optional<Vec3> SmallHumanoidCoverPoint::SelectClosestAvailablePoint(Vec3 position) {
    const auto distanceTo = [&](int slot) { return Math::LengthSquared(m_slots[slot].position - position); };
    m_iSelectedClosest = -1;
    for (int i = 0; i < std::ssize(m_slots); ++i) {
        if (m_slots[i].occupier) continue;
        if (m_iSelectedClosest < 0 || distanceTo(i) < distanceTo(m_iSelectedClosest)) m_iSelectedClosest = i;
    }
    return m_iSelectedClosest < 0 ? std::nullopt : std::optional(m_slots[m_iSelectedClosest].position);
}

void SmallHumanoidCoverPoint::AddHumanoid(const AttackableSmallHumanoid& unit) {
    if (m_iSelectedClosest >= 0) m_slots[m_iSelectedClosest].occupier = &unit;
}

void SmallHumanoidCoverPoint::Release(const AttackableSmallHumanoid& unit) {
    for (Slot& slot : m_slots)
        if (slot.occupier == &unit) slot.occupier = nullptr;
}

std::optional<Vec3> SmallHumanoidCoverPoint::GetTargetPoint(const AttackableSmallHumanoid& unit) const {
    for (const Slot& slot : m_slots)
        if (slot.occupier == &unit) return slot.position;
    return std::nullopt;
}
