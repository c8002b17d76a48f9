#include "game/screens/mission/UIMissionFitness.h"

#include <fmt/ranges.h>

#include "engine/canvas/Image.h"
#include "engine/canvas/Sprite.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataChallenge.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/items/InventoryItem.h"
#include "game/items/crafting/WargearAdvisor.h"

namespace mission_fitness {

std::string WeakSlots(const WargearAdvisor& advisor) {
    std::vector<std::string> names;
    for (int i = 0; i < advisor.GetNumRequirementsRemaining(); ++i)
        names.push_back(InventoryItem::GetSlotName(advisor.GetRequirementItem(i)->GetSlot()));
    return fmt::format("{}", fmt::join(names, ", "));
}

std::string Verdict(const GameDataChallenge& challenge, const WargearAdvisor& advisor) {
    const int needed = challenge.GetEntryConditions().GetRequiredGearScore();
    const int own = GameData::GetInstance().GetPlayerData().GetGearScore();
    if (own < needed) return GameText::Format("STR_MISSION_UNFIT_GEAR", own, needed);
    if (!advisor.CanPlayerEnterMission()) return GameText::Format("STR_MISSION_UNFIT_SLOTS", WeakSlots(advisor));
    return needed > 0 ? GameText::Format("STR_MISSION_FIT_GEAR", own, needed) : GameText::Get("STR_MISSION_FIT");
}

}  // namespace mission_fitness

void UIMissionFitness::Describe(Fields<UIMissionFitness>& f) {
    f.Base<Component>();
    FIELD(m_text).Required();
    FIELD(m_sign).Required();
    FIELD(m_fitSign);
    FIELD(m_unfitSign);
    FIELD(m_fitColour);
    FIELD(m_unfitColour);
}

void UIMissionFitness::ShowFor(const GameDataChallenge& challenge, bool canBePlayed) {
    GameData::GetInstance().GetPlayerData().RecalcStats();
    WargearAdvisor advisor;  // of its own: the front end's tells the knight's screens what they were opened for
    advisor.Activate();
    advisor.Refresh(false);
    const bool isFit = canBePlayed && advisor.CanPlayerEnterMission();
    m_text->SetText(canBePlayed ? mission_fitness::Verdict(challenge, advisor)
                                : GameText::Get("STR_MISSION_NO_WAY_YET"));
    m_text->SetColor(isFit ? m_fitColour : m_unfitColour);
    m_sign->SetSprite(isFit ? m_fitSign : m_unfitSign);
    m_sign->SetColor(isFit ? m_fitColour : m_unfitColour);
}
