/*
 * Judges whether the knight is fit for a challenge and shows the answer as a coloured text and
 * sign. ShowFor brings the player's stats and a local advisor up to date, then takes the first
 * answer that applies: no place to play, worn armour, gear or slots that fall short, a risky
 * patrol, and last a fit knight. The helpers word the answer, and Show puts it on the panel.
 */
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
#include "game/gamedata/records/GameDataPatrol.h"
#include "game/items/Inventory.h"
#include "game/items/InventoryItem.h"
#include "game/items/crafting/WargearAdvisor.h"

namespace mission_fitness {

// Of what keeps the player out, which the advisor has marked.
std::string WeakSlots() {
    std::vector<std::string> names;
    // Names follow the order of the equipped items, with a comma between them. The marks are those
    // of the advisor's last Refresh, so that has to come before this.
    for (const ItemPtr& item : GameData::GetInstance().GetInventory().GetEquippedItems())
        if (!item->GetSatisfiesMissionEntryConditions()) names.push_back(InventoryItem::GetSlotName(item->GetSlot()));
    return fmt::format("{}", fmt::join(names, ", "));
}

// A score that is too low is named before weak slots. With 90 of 100 needed, the text gives both
// numbers. Where no score is asked for, a fit knight gets a plain text without any.
std::string Verdict(const GameDataChallenge& challenge, const WargearAdvisor& advisor) {
    const int needed = challenge.GetEntryConditions().GetRequiredGearScore();
    const int own = GameData::GetInstance().GetPlayerData().GetGearScore();
    if (own < needed) return GameText::Format("STR_MISSION_UNFIT_GEAR", own, needed);
    if (!advisor.CanPlayerEnterMission()) return GameText::Format("STR_MISSION_UNFIT_SLOTS", WeakSlots());
    return needed > 0 ? GameText::Format("STR_MISSION_FIT_GEAR", own, needed) : GameText::Get("STR_MISSION_FIT");
}

// Nobody is kept from a patrol, but it says itself what threatens there.
bool IsRisky(GameDataChallenge& challenge) {
    constexpr int kSevere = 3;
    const GameDataPatrol* patrol = challenge.AsPatrol();
    // Level 3 and above counts as risky. A challenge that is no patrol never does.
    return patrol && patrol->GetThreatLevel(false) >= kSevere;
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
    FIELD(m_riskySign);
    FIELD(m_riskyColour);
}

void UIMissionFitness::ShowFor(GameDataChallenge& challenge, bool canBePlayed) {
    // Comes before the advisor and the checks below, so that they work from present values.
    GameData::GetInstance().GetPlayerData().RecalcStats();
    WargearAdvisor advisor;  // of its own: the front end's tells the knight's screens what they were opened for
    advisor.Activate();
    advisor.Refresh(false);
    if (!canBePlayed) return Show(GameText::Get("STR_MISSION_NO_WAY_YET"), m_unfitSign, m_unfitColour);
    if (!GameData::GetInstance().GetPlayerData().IsStructuralIntegrityAboveMinimumAllowed())
        return Show(GameText::Get("STR_MISSION_UNFIT_WORN"), m_unfitSign, m_unfitColour);
    const std::string verdict = mission_fitness::Verdict(challenge, advisor);
    // The text was worded above, since Verdict also knows the reason for a refusal. For a knight
    // who may enter, a risky patrol replaces that text with its warning.
    if (!advisor.CanPlayerEnterMission()) return Show(verdict, m_unfitSign, m_unfitColour);
    if (mission_fitness::IsRisky(challenge))
        return Show(GameText::Get("STR_MISSION_RISKY"), m_riskySign, m_riskyColour);
    Show(verdict, m_fitSign, m_fitColour);
}

// Text and sign share one colour, so they cannot disagree.
void UIMissionFitness::Show(std::string_view verdict, const std::shared_ptr<Sprite>& sign, const Color& color) {
    m_text->SetText(verdict);
    m_text->SetColor(color);
    m_sign->SetSprite(sign);
    m_sign->SetColor(color);
}
