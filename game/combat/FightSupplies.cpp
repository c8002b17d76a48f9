/*
 * Lists in the constructor every copy to be pooled, one order each, and works the list off from
 * its end in shares, so that the making can be spread over several calls.
 */
#include "game/combat/FightSupplies.h"

#include <algorithm>

#include "engine/scene/Scenes.h"
#include "game/combat/AttackableObject.h"
#include "game/foundation/runtime/PooledTemplates.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/presentation/audio/ZRAudio.h"

namespace fight_supplies {
constexpr int kSoundSources = 96;
}

FightSupplies::FightSupplies() {
    const std::vector<SceneObject*> roots = Scenes::Roots(Hidden::Include);
    for (const SceneObject* source : FindPooledTemplates({roots.data(), roots.size()})) {
        const ZRPoolable& pooled = *source->Get<ZRPoolable>();
        if (pooled.As<AttackableObject>()) continue;
        // A `MadeAhead` of 4 gives orders with a fullness of 0.25, 0.5, 0.75 and 1; one of 0 gives
        // none, so nothing is divided by it.
        for (int count = 1; count <= pooled.MadeAhead; ++count)
            m_orders.push_back({source, count, static_cast<float>(count) / pooled.MadeAhead});
    }
    // Sparks are many and cheap, wrecks few and dear: each share gets its part of every kind.
    std::ranges::stable_sort(m_orders, std::greater(), &Order::fullness);
}

void FightSupplies::MakeShare(int sharesLeft) {
    ZRAudio::MakeSourcesAhead(fight_supplies::kSoundSources);
    // Ten orders with 3, 2 and then 1 shares left are made as 3, 3 and 4; the last share takes
    // whatever rounding left over.
    const size_t left = m_orders.size() - m_orders.size() / std::max(sharesLeft, 1);
    for (; m_orders.size() > left; m_orders.pop_back())
        if (const Order& next = m_orders.back(); next.source) ZRPoolManager::InitPool(*next.source, next.freeCount);
}
