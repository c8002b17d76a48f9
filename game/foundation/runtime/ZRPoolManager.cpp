/*
 * Maps each template's address to its pool and runs the hooks of pooled objects as they leave and
 * come back. An allocation finds or makes the pool, takes an instance, places it, and then tells
 * its poolables which pool they belong to and that they are in play. A return runs the poolables'
 * hooks first and then hides or destroys the object. All state belongs to the current run. Init
 * must come before allocations that use the active roots, since it creates them.
 */
#include "game/foundation/runtime/ZRPoolManager.h"

#include <fmt/format.h>

#include <array>
#include <bit>
#include <unordered_map>

#include "engine/core/PerRun.h"
#include "engine/core/StackMemory.h"
#include "engine/scene/SceneObject.h"
#include "game/combat/effects/ExplosionDebris.h"
#include "game/foundation/runtime/ZRPool.h"

namespace {

// Indexed by EObjectType, so the order must follow that enum, and a new kind needs a name here.
constexpr std::array kActiveRootNames{"[Active Attackables]", "[Active Projectiles]", "[Active FX]"};

struct Pools {
    std::shared_ptr<ZRPool> FindByName(const std::string& name) const {
        // A pool that was cleared, or whose template is gone, has no template and counts as not
        // found.
        const auto found = firstOfName.find(name);
        return found != firstOfName.end() && found->second->GetTemplate() ? found->second : nullptr;
    }

    bool s_bObjectPoolingEnabled = true;
    Ref<SceneObject> s_PoolManagerRoot;
    std::array<Ref<SceneObject>, kActiveRootNames.size()> s_ActiveRoots;
    // The key is only ever compared: another template may come to lie at the address of one that is gone.
    std::unordered_map<const SceneObject*, std::shared_ptr<ZRPool>> s_Pools;
    std::unordered_map<std::string, std::shared_ptr<ZRPool>> firstOfName;
    Signal<const SceneObject&> ranDry;
};

void PlaceUnderActiveRoot(SceneObject& instance, ZRPoolManager::EObjectType kind) {
    instance.SetParent(PerRun<Pools>().s_ActiveRoots.at(static_cast<size_t>(kind)), Keep::LocalPlace);
}

void MakeRoomUnderActiveRoots() {
    const Pools& pools = PerRun<Pools>();
    unsigned copies = 0;
    // Each root gets room for the copies of all pools together, since a pool does not record which
    // kind its copies are used as.
    for (const auto& [source, pool] : pools.s_Pools) copies += pool->GetTotalCount();
    // Rounded up to a power of two: 37 copies reserve room for 64, and none still reserve 1.
    for (SceneObject* root : pools.s_ActiveRoots)
        if (root) root->ReserveChildren(static_cast<int>(std::bit_ceil(copies)));
}

std::pmr::vector<ZRPoolable*> PoolablesOn(const SceneObject& instance, StackMemory& memory) {
    std::pmr::vector<ZRPoolable*> poolables(&memory);
    for (const Component* component : instance.Components())
        if (auto* poolable = component->As<ZRPoolable>()) poolables.push_back(poolable);
    return poolables;
}

template <class Place>
SceneObject& TakeFromPool(const SceneObject& source, Place place, std::optional<Vec3> position = {}) {
    const std::shared_ptr<ZRPool> pool = ZRPoolManager::GetPool(source);
    // Emitted before GetInstance, which makes the missing copy. Listeners therefore run before
    // that copy exists.
    if (pool->GetFreeCount() == 0) ZRPoolManager::OnRanDry().Emit(source);
    SceneObject& instance = pool->GetInstance(position);
    // Placed before the hooks run, because OnAllocFromPool may rely on the final parent and
    // position.
    place(instance);
    StackMemory memory;
    for (ZRPoolable* poolable : PoolablesOn(instance, memory)) {
        // The shared pointer keeps the pool object alive for as long as an instance refers to it,
        // even after the manager has let go of it.
        poolable->SetPool(pool);
        poolable->OnAllocFromPool();
    }
    return instance;
}

}  // namespace

bool& ZRPoolManager::s_bObjectPoolingEnabled() { return PerRun<Pools>().s_bObjectPoolingEnabled; }

Signal<const SceneObject&>& ZRPoolManager::OnRanDry() { return PerRun<Pools>().ranDry; }

void ZRPoolManager::Init() {
    // Starting again drops the previous roots and pools, so a second Init does not leave two sets
    // behind.
    Flush();
    auto& pools = PerRun<Pools>();
    pools.s_PoolManagerRoot = &SceneObject::Create("[PoolManager]");
    for (size_t kind = 0; kind < kActiveRootNames.size(); ++kind)
        pools.s_ActiveRoots[kind] = &SceneObject::Create(kActiveRootNames[kind], pools.s_PoolManagerRoot);
}

void ZRPoolManager::Flush() {
    auto& pools = PerRun<Pools>();
    // The active roots and the pool holders are children of this root and go with it. An instance
    // that was moved under some other parent is not reached this way.
    if (pools.s_PoolManagerRoot) pools.s_PoolManagerRoot->Destroy();
    pools.s_PoolManagerRoot = nullptr;
    pools.s_Pools.clear();
    pools.firstOfName.clear();
}

std::shared_ptr<ZRPool> ZRPoolManager::GetPool(const SceneObject& source) {
    auto& pools = PerRun<Pools>();
    std::shared_ptr<ZRPool>& pool = pools.s_Pools[&source];
    // An entry may be found by address although its template was destroyed or its pool cleared.
    // Its template then no longer equals the source, and the entry is replaced below.
    if (pool && pool->GetTemplate() == &source) return pool;

    pool = std::make_shared<ZRPool>(source, pools.s_PoolManagerRoot);
    if (pools.FindByName(source.Name())) {
        Log::Warning(
            fmt::format("{}: another pooled template is also named {}", source.AuthoredAt().Text(), source.Name()));
    } else {
        // Only the first live pool of a name is entered here. A later template with the same name
        // still gets its own pool by address, but name lookups lead to the first.
        pools.firstOfName[source.Name()] = pool;
    }
    return pool;
}

void ZRPoolManager::InitPool(const SceneObject& source, int iCount) {
    // Tops up the free copies and ignores those in use: with 3 free and a count of 5, two are
    // made. With pooling off the pool exists but stays empty.
    const std::shared_ptr<ZRPool> pool = GetPool(source);
    while (s_bObjectPoolingEnabled() && pool->GetFreeCount() < iCount) pool->AddInstance(Vec3());
    MakeRoomUnderActiveRoots();
}

void ZRPoolManager::RemovePool(const SceneObject& source) {
    // Instances in use keep their pointer to the cleared pool. It has no holder any more, so it
    // destroys them when they come back.
    if (const auto entry = PerRun<Pools>().s_Pools.extract(&source)) entry.mapped()->Clear();
}

SceneObject& ZRPoolManager::AllocFromPool(const SceneObject& source) {
    return TakeFromPool(source, [](SceneObject&) {});
}

SceneObject& ZRPoolManager::AllocFromPool(const SceneObject& source, EObjectType kind) {
    return TakeFromPool(source, [kind](SceneObject& instance) { PlaceUnderActiveRoot(instance, kind); });
}

SceneObject& ZRPoolManager::AllocFromPool(const SceneObject& source, SceneObject* parent, Vec3 localPosition,
                                          Quat localRotation) {
    return TakeFromPool(source, [&](SceneObject& instance) {
        instance.SetParent(parent, Keep::LocalPlace);
        instance.SetLocalPosition(localPosition);
        instance.SetLocalRotation(localRotation);
    });
}

SceneObject& ZRPoolManager::AllocFromPool(const SceneObject& source, EObjectType kind, Vec3 position,
                                          Quat orientation) {
    const auto place = [&](SceneObject& instance) {
        // The instance is at the top level here. Keep::LocalPlace then carries these values over
        // as its local place under the root.
        instance.SetLocalPosition(position);
        instance.SetLocalRotation(orientation);
        PlaceUnderActiveRoot(instance, kind);
    };
    return TakeFromPool(source, place, position);
}

SceneObject& ZRPoolManager::AllocExplosionDebisWithCustomAdditionalVelocityFromPool(const SceneObject& source,
                                                                                    EObjectType kind, Vec3 velocity,
                                                                                    Vec3 position, Quat orientation) {
    return TakeFromPool(source, [&](SceneObject& instance) {
        PlaceUnderActiveRoot(instance, kind);
        instance.SetPlace(position, orientation);  // before its pieces are thrown
        // Set while placing, and so before OnAllocFromPool runs on the debris.
        if (auto* debris = instance.Get<ExplosionDebris>()) debris->SetCustomAdditionalVelocity(velocity);
    });
}

void ZRPoolManager::ReturnToPool(SceneObject& instance) {
    StackMemory memory;
    const std::pmr::vector<ZRPoolable*> poolables = PoolablesOn(instance, memory);
    for (ZRPoolable* poolable : poolables) poolable->OnReturnToPool();
    // A hook may have destroyed the instance, so it is checked again before its poolables are
    // touched.
    if (poolables.empty() || !instance.IsAlive()) return instance.Destroy();

    // One poolable can answer for all, because an allocation gives each of them the same pool.
    ZRPoolable& first = *poolables.front();
    if (!first.GetPool()) {  // it was placed in a scene, not taken from a pool
        const std::shared_ptr<ZRPool> namesake = PerRun<Pools>().FindByName(instance.Name());
        // The object joins the pool of a live template with its name. If there is none, it becomes
        // the template of a new pool itself.
        first.SetPool(namesake ? namesake : GetPool(instance));
    }
    if (!s_bObjectPoolingEnabled()) return instance.Destroy();
    first.GetPool()->ReturnInstance(&instance);
}
