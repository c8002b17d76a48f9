/*
 * Hosts a small mission in which a walker follows a path while two routines bring the loot. The
 * first frame sets up the host, the path and the pool before starting them, since the crates are
 * taken from that pool. Each frame keeps the path tracker at the walker's position and passes left
 * clicks on as taps on crates.
 */
#include "game/sample/LootRange.h"

#include <fmt/format.h>

#include "engine/animation/Animator.h"
#include "engine/data/Fields.h"
#include "engine/input/Input.h"
#include "engine/scene/Routine.h"
#include "engine/scene/Template.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/gamedata/rewards/LootCrate.h"
#include "game/gamedata/rewards/LootCrateManager.h"
#include "game/gamedata/rewards/SupplyDropsCrate.h"
#include "game/items/InventoryItem.h"
#include "game/mission/host/GameSpline.h"
#include "game/player/Player.h"

void LootRange::Describe(Fields<LootRange>& f) {
    f.Base<Component>();
    FIELD(m_walker);
    FIELD(m_path);
    FIELD(m_wreck).Required();
    FIELD(m_supplies);
    FIELD(m_interval);
}

void LootRange::OnFirstFrame() {
    // Without a walker neither routine starts, so no loot appears.
    if (!m_walker) return;
    Game::s_Instance = &m_host;
    m_host.m_Player = m_walker;
    m_walker->m_CurrentSpline = m_path;
    m_walker->m_SplineTracker.Init(m_path);
    if (Animator* legs = m_walker->Object().Get<Animator>()) legs->SetFloat("WalkSpeed", 1);
    ZRPoolManager::Init();
    StartRoutine(ShedCrates());
    if (m_supplies) StartRoutine(DropSupplies());
}

void LootRange::OnFrame(float) {
    if (m_walker) m_walker->m_SplineTracker.Update(m_walker->GetPosition());
    if (Input::WentDown(MouseButton::Left)) LootCrateManager::CheckForTaps(Input::MousePosition());
}

void LootRange::OnDestroyed() { LootCrateManager::Reset(); }

Routine LootRange::ShedCrates() {
    // Goes through the qualities by number and wraps at Count, until the wreck is gone. With a
    // Count of 5 it would run 0 to 4 and then 0 again.
    for (int quality = 0; m_wreck; quality = (quality + 1) % static_cast<int>(ItemQuality::Count)) {
        const SceneObject* source = Template::Find(fmt::format("LootCrateQ{}", quality));
        if (LootCrate* crate = source ? ZRPoolManager::AllocFromPool(*source).Get<LootCrate>() : nullptr)
            crate->Spawn(std::make_shared<InventoryItem>(ItemSlot::Helm, static_cast<ItemQuality>(quality), 1),
                         *m_wreck);
        // Waits even when no crate could be made, or a missing template would let the loop spin
        // without giving up the frame.
        co_await Wait::Seconds(m_interval);
    }
}

Routine LootRange::DropSupplies() {
    m_supplies->DropIt();
    co_await Wait::Until([this] { return !m_supplies || m_supplies->IsDropped(); });
    // Asked again, because the wait also ends when the supplies have been destroyed.
    if (m_supplies) m_supplies->PlayClothAnimation();
}
