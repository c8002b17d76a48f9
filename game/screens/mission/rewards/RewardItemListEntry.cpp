#include "game/screens/mission/rewards/RewardItemListEntry.h"

#include <fmt/format.h>

#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataConsumables.h"
#include "game/gamedata/rewards/RewardDefCustomisation.h"
#include "game/gamedata/rewards/RewardDefItem.h"
#include "game/gamedata/rewards/RewardInstance.h"
#include "game/gamedata/rewards/RewardKinds.h"
#include "game/items/InventoryItem.h"

namespace reward_item_list_entry {

std::string Describe(const RewardInstance& reward) {
    if (!reward.GetInstanceData()) return "RewardInstance\n(not fully implemented)";
    if (const auto* item = reward.GetInstanceData<RewardInstanceDataItem>())
        return fmt::format("{}\n{}, GS:{}", GameText::Get(item->m_nameStringID), EnumName(item->m_quality),
                           item->m_gearScore);
    if (const auto* currency = reward.GetInstanceData<RewardInstanceDataCurrency>())
        return GameText::GetCurrencyString(currency->m_curType, currency->m_count);
    if (const auto* consumable = reward.GetInstanceData<RewardInstanceDataConsumable>()) {
        const auto* record = GameData::GetInstance().GetConsumables().Get(consumable->m_consumable);
        return fmt::format("{}\nx{}", record ? GameText::Get(record->GetNameStringId()) : "", consumable->m_count);
    }
    // The rest are told by their view. Their row says for developers what it has been given.
    if (reward.GetInstanceData<RewardInstanceDataCustomisation>()) return "RewardInstanceDataCustomisation";
    if (reward.GetInstanceData<RewardInstanceDataVIPToken>()) return "RewardInstanceDataVIPToken";
    return "RewardInstanceDataCollectableToken";
}

}  // namespace reward_item_list_entry

void RewardItemListEntry::Describe(Fields<RewardItemListEntry>& f) {
    f.Base<Component>();
    FIELD(m_descriptionLabel).Required();
}

void RewardItemListEntry::ShowReward(const RewardInstance& reward) {
    const auto* item = reward.GetInstanceData<RewardInstanceDataItem>();
    m_descriptionLabel->SetColor(item ? InventoryItem::GetQualityColor(item->m_quality) : Color::White());
    m_descriptionLabel->SetText(reward_item_list_entry::Describe(reward));
}
