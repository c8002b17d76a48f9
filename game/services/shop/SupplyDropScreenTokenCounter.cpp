/*
 * Decides on being enabled whether the counter for one kind of token is shown. It stays hidden
 * until the supply drop FTUE is completed, and also when the collections hold nothing of that
 * kind.
 */
#include "game/services/shop/SupplyDropScreenTokenCounter.h"

#include <fmt/format.h>

#include "engine/data/Fields.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/rewards/SupplyDrop.h"
#include "game/liveops/guidance/ZRCollectableCounter.h"

void SupplyDropScreenTokenCounter::Describe(Fields<SupplyDropScreenTokenCounter>& f) {
    f.Base<Component>();
    FIELD(m_counter).Required();
    FIELD(m_tokenType);
}

void SupplyDropScreenTokenCounter::OnEnabled() {
    if (!SupplyDrop::IsFTUECompleted()) return m_counter->HideUI();
    GameDataSimpleCollectionsManager& collections = GameData::GetInstance().GetSimpleCollectionsData();
    // Comes before the check below, which asks the same collections object.
    collections.RefreshCollectableTokens();
    if (!collections.HasCollectables(m_tokenType)) return m_counter->HideUI();
    m_counter->Setup(fmt::format("SC_{}", EnumName(m_tokenType)), {}, /*hideWhenComplete*/ false);
    m_counter->ShowUI();
}
