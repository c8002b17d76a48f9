#include "game/combat/AttackableObjectManager.h"

#include <algorithm>
#include <limits>

#include "engine/core/PerRun.h"
#include "engine/scene/SceneObject.h"
#include "game/combat/AttackableObject.h"

namespace {

struct UnitRegistry {
    std::vector<Ref<AttackableObject>> units;
};

bool IsHostile(const AttackableObject* unit) { return unit && !unit->Friendly && unit->IsLookedAt(); }

}  // namespace

void AttackableObjectManager::Register(AttackableObject& unit) { PerRun<UnitRegistry>().units.push_back(&unit); }

void AttackableObjectManager::Unregister(AttackableObject& unit) { std::erase(PerRun<UnitRegistry>().units, &unit); }

void AttackableObjectManager::GetEnemyObjects(std::vector<AttackableObject*>& enemies) {
    for (AttackableObject* unit : PerRun<UnitRegistry>().units)
        if (unit && !unit->Friendly) enemies.push_back(unit);
}

void AttackableObjectManager::GetHostileObjects(std::vector<AttackableObject*>& hostiles) {
    for (AttackableObject* unit : PerRun<UnitRegistry>().units)
        if (IsHostile(unit)) hostiles.push_back(unit);
}

void AttackableObjectManager::GetHostileObjectPositions(std::vector<Vec3>& points, float& minY, float& maxY) {
    minY = std::numeric_limits<float>::max();
    maxY = -minY;
    for (const AttackableObject* unit : PerRun<UnitRegistry>().units) {
        if (!IsHostile(unit)) continue;
        const Vec3 base = points.emplace_back(unit->Object().Position());
        minY = std::min(minY, base.y);
        maxY = std::max(maxY, base.y + unit->ApproxHeight);
    }
}
