#include "game/gamedata/rewards/LootCrateManager.h"

#include <algorithm>
#include <vector>

#include "engine/core/PerRun.h"
#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "engine/scene/SceneObject.h"
#include "game/gamedata/rewards/LootCrate.h"

namespace {

constexpr float kLootTapReach = 1 / 8.f;  // of the screen's height

std::vector<Ref<LootCrate>>& ActiveLootCrates() {
    struct Crates {
        std::vector<Ref<LootCrate>> s_ActiveCrates;
    };
    return PerRun<Crates>().s_ActiveCrates;
}

bool IsNear(Vec3 place, Vec2 touchPos) {
    const Camera* camera = Camera::Main();
    if (!camera) return false;
    const Vec3 onScreen = camera->WorldToScreen(place);
    const bool behindCamera = onScreen.z < 0;
    return !behindCamera && glm::distance(Vec2(onScreen), touchPos) < kLootTapReach * Screen::Size().y;
}

}  // namespace

void LootCrateManager::Add(LootCrate& crate) { ActiveLootCrates().emplace_back(&crate); }

void LootCrateManager::Remove(const LootCrate& crate) {
    std::erase_if(ActiveLootCrates(), [&](const Ref<LootCrate>& listed) { return !listed || listed.Get() == &crate; });
}

void LootCrateManager::Reset() { ActiveLootCrates().clear(); }

bool LootCrateManager::CheckForTaps(Vec2 touchPos) {
    for (const Ref<LootCrate>& crate : ActiveLootCrates()) {
        if (!crate || !crate->TakesPresses() || !IsNear(crate->Object().Position(), touchPos)) continue;
        crate->Collect();
        return true;
    }
    return false;
}

bool LootCrateManager::WasCrateJustCollectedAt(Vec2 touchPos) {
    return std::ranges::any_of(ActiveLootCrates(), [&](const Ref<LootCrate>& crate) {
        return crate && crate->WasJustCollected() && IsNear(crate->CollectedAt(), touchPos);
    });
}
