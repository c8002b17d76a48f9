/*
 * Measures an item against the entry conditions that the selected mission's challenge sets for its
 * slot, and lays out those conditions when the item meets none of them. Refresh returns false
 * before it touches a widget, so a caller must go by the result and not by what the places still
 * hold from an earlier call.
 */
#include "game/screens/knight/wargear/WargearRequirements.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/canvas/Image.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameDataChallenge.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/items/InventoryItem.h"
#include "game/shell/widgets/UIIcons.h"
#include "game/ui/actions/UIActions_Missions.h"

void WargearRequirements::Describe(Fields<WargearRequirements>& f) {
    f.Base<Component>();
    FIELD(m_requiresText);
    FIELD(m_iconBGs);
    FIELD(m_icons);
    FIELD(m_gearScoreTexts);
    FIELD(m_orSeparators);
}

bool WargearRequirements::Refresh(const ItemPtr& item) {
    const int mission = UIActions_Missions::GetSelectedMissionIndex();
    if (!item || mission < 0) return false;
    const GameDataChallenge* challenge =
        GameDataUnlocking::GetChallenge(mission, UIActions_Missions::GetSelectedChallengeIndex());
    if (!challenge) return false;

    const std::vector<ItemSlotCondition> conditions =
        challenge->GetEntryConditions().GetSlotConditions(item->GetSlot());
    // The conditions are alternatives, and one that is met is enough. If a slot asks for kind A at
    // 500 or kind B at 400, a B of 450 passes, while an A of 450 fails both and brings up the
    // list.
    const auto isMet = [&](const ItemSlotCondition& condition) {
        return condition.m_subType == item->GetSubType() && item->CalcGearScore() >= condition.m_gearScore;
    };
    if (conditions.empty() || std::ranges::any_of(conditions, isMet)) return false;

    const UIIcons& icons = UIIcons::GetInstance();
    // Runs over the places, not the conditions, so that places left over from a longer list are
    // hidden and their scores emptied.
    for (size_t k = 0; k < m_iconBGs.size(); ++k) {
        const ItemSlotCondition* condition = k < conditions.size() ? &conditions[k] : nullptr;
        // Separator k - 1 stands before place k and shows only if that place is filled: two
        // conditions light separator 0 alone.
        if (k > 0 && k <= m_orSeparators.size() && m_orSeparators[k - 1]) m_orSeparators[k - 1]->SetActive(condition);
        if (Image* background = m_iconBGs[k]) {
            background->Object().SetActive(condition);
            if (condition) background->SetSprite(icons.GetWargearIconSmall(condition->m_subType, true));
        }
        if (TextLabel* score = k < m_gearScoreTexts.size() ? m_gearScoreTexts[k].Get() : nullptr)
            score->SetText(condition ? fmt::format("{}{}", GEAR_ICON_CODE, condition->m_gearScore) : "");
        if (Image* icon = k < m_icons.size() ? m_icons[k].Get() : nullptr; icon && condition)
            icon->SetSprite(icons.GetWargearIconSmall(condition->m_subType, false));
    }
    if (m_requiresText) m_requiresText->SetText(GameText::Get("STR_REQUIRES_GS"));
    return true;
}
