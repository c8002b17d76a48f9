#include "game/enemies/infantry/SmallHumanoidManager.h"

#include <algorithm>
#include <vector>

#include "engine/core/PerRun.h"
#include "engine/navigation/Navigation.h"
#include "engine/scene/SceneObject.h"
#include "game/enemies/infantry/AttackableSmallHumanoid.h"
#include "game/enemies/infantry/SmallHumanoidCoverPoint.h"

namespace {

constexpr float kCoverScoreAtHand = 1000;  // less one for each metre of the way
constexpr float kPreferredCoverFactor = 100;

struct CoverRegistry {
    struct Holding {
        Ref<const AttackableSmallHumanoid> unit;
        Ref<SmallHumanoidCoverPoint> destination;
    };

    std::vector<Ref<SmallHumanoidCoverPoint>> s_Destinations;  // in the order in which they came
    std::vector<Holding> s_CurrentDestinations;                // a few dozen at most
};

CoverRegistry& Cover() { return PerRun<CoverRegistry>(); }

bool IsIsland(ECoverPointGroup group) { return group >= ECoverPointGroup::Island_A; }

bool MayUseCover(ECoverPointGroup preferred, ECoverPointGroup offered) {
    return IsIsland(preferred) ? offered == preferred : !IsIsland(offered);
}

// Keeps the best of the destinations that it is shown.
class CoverSearch {
public:
    explicit CoverSearch(AttackableSmallHumanoid& unit)
        : m_unit(unit), m_held(SmallHumanoidManager::GetDestination(unit)) {}

    bool HasRoomIn(const SmallHumanoidDestination& destination) const {
        return &destination == m_held || !destination.IsFull();
    }

    void Consider(SmallHumanoidCoverPoint& destination, float factor) {
        const Vec3 position = m_unit.Object().Position();
        const std::optional<Vec3> slot = &destination == m_held ? destination.GetTargetPoint(m_unit)
                                                                : destination.SelectClosestAvailablePoint(position);
        if (!slot) return;
        const float score = factor * std::max(1.f, kCoverScoreAtHand - glm::distance(position, *slot));
        if (score <= m_bestScore) return;
        m_best = &destination;
        m_bestScore = score;
    }

    SmallHumanoidDestination* TakeBest() {
        if (m_best == m_held) return m_best;
        SmallHumanoidManager::RemoveHumanoid(m_unit);
        if (!m_best) return nullptr;
        Cover().s_CurrentDestinations.push_back({&m_unit, m_best});
        m_best->AddHumanoid(m_unit);
        return m_best;
    }

private:
    AttackableSmallHumanoid& m_unit;
    const SmallHumanoidDestination* m_held;
    SmallHumanoidCoverPoint* m_best = nullptr;
    float m_bestScore = 0;
};

}  // namespace

void SmallHumanoidManager::AddDestination(SmallHumanoidCoverPoint& destination) {
    auto& destinations = Cover().s_Destinations;
    if (std::ranges::count(destinations, &destination, &Ref<SmallHumanoidCoverPoint>::Get) == 0)
        destinations.emplace_back(&destination);
}

void SmallHumanoidManager::RemoveDestination(const SmallHumanoidCoverPoint& destination) {
    std::erase_if(Cover().s_Destinations, [&](const SmallHumanoidCoverPoint* each) { return each == &destination; });
}

SmallHumanoidDestination* SmallHumanoidManager::FindDestination(AttackableSmallHumanoid& unit, EDestination,
                                                                ECoverPointGroup preferredGroup) {
    CoverSearch search(unit);
    for (SmallHumanoidCoverPoint* destination : Cover().s_Destinations) {
        if (!destination || !search.HasRoomIn(*destination)) continue;
        const ECoverPointGroup group = destination->GetCoverPointGroup();
        if (!MayUseCover(preferredGroup, group)) continue;
        if (Navigation::AreApart(unit.GetPosition(), destination->Object().Position())) continue;
        const bool preferred = preferredGroup != ECoverPointGroup::None && group == preferredGroup;
        search.Consider(*destination, preferred ? kPreferredCoverFactor : 1);
    }
    return search.TakeBest();
}

SmallHumanoidDestination* SmallHumanoidManager::FindDestinationById(AttackableSmallHumanoid& unit,
                                                                    std::string_view id) {
    CoverSearch search(unit);
    for (SmallHumanoidCoverPoint* destination : Cover().s_Destinations) {
        if (!destination || destination->GetID() != id) continue;
        if (!search.HasRoomIn(*destination)) {
            unit.DespawnNow();
            return nullptr;
        }
        search.Consider(*destination, 1);
    }
    return search.TakeBest();
}

SmallHumanoidDestination* SmallHumanoidManager::GetDestination(const AttackableSmallHumanoid& unit) {
    for (const CoverRegistry::Holding& holding : Cover().s_CurrentDestinations)
        if (holding.unit == &unit) return holding.destination;
    return nullptr;
}

void SmallHumanoidManager::RemoveHumanoid(const AttackableSmallHumanoid& unit) {
    if (SmallHumanoidDestination* held = GetDestination(unit)) held->Release(unit);
    std::erase_if(Cover().s_CurrentDestinations,
                  [&](const CoverRegistry::Holding& holding) { return !holding.unit || holding.unit == &unit; });
}

void SmallHumanoidManager::Reset() { Cover() = {}; }
