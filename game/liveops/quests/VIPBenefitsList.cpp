/*
 * Shows what one VIP level offers, and lets the title pulse if that is the player's own level.
 * Refresh does the main work: it hides the object for a level that does not exist, or else fills
 * in title, requirement and benefits and decides on the highlight. OnFrame then only animates the
 * title's colour from that decision. The texts are put together by small helpers from CoreValues
 * and the unlock definitions, and the button at the end takes its colour from the same values.
 */
#include "game/liveops/quests/VIPBenefitsList.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/canvas/Image.h"
#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/UnlockDefs.h"

namespace vip_benefits {

constexpr const char* kNothing = "-";

int PlayersLevel() { return GameData::GetInstance().GetPlayerData().GetVIPLevel(); }

// Each benefit after the first has a line of its own.
void AddLine(std::string& text, std::string line) {
    // The placeholder gives way to the first real benefit: "-" plus "A" gives "A", and adding "B"
    // then puts it on a second line.
    if (text == kNothing)
        text = std::move(line);
    else
        text += "\n" + line;
}

}  // namespace vip_benefits

using vip_benefits::kNothing;

void VIPBenefitsList::Describe(Fields<VIPBenefitsList>& f) {
    f.Base<Component>();
    FIELD(m_title).Required();
    FIELD(m_requires).Required();
    FIELD(m_benefits).Required();
    FIELD(m_panels);
    FIELD(m_vipIconBG).Required();
    FIELD(m_highlightinFadeCurve);
    FIELD(m_highlightingColors);
    OPERATION(Refresh);
    OPERATION(ShowRequirement);
}

void VIPBenefitsList::Refresh(int level) {
    // Checked before the benefits are fetched by this level. With five entries, levels 0 to 4
    // pass. The signed size keeps the comparison with an int free of conversions to unsigned.
    const bool exists = level >= 0 && level < std::ssize(CoreValues::Get().VIPBens);
    Object().SetActive(exists);
    if (!exists) return;
    const CoreValues::VIPBen& benefits = CoreValues::Get().GetVIPBenefits(level);
    const int playersLevel = vip_benefits::PlayersLevel();
    m_title->SetText(GameText::Get(fmt::format("STR_VIP_TITLE_{}", level)));
    m_title->SetColor(benefits.Colour);
    // For a player of level 2, the icon background shows on levels 0 to 2 and the requirement on
    // level 3 alone.
    m_vipIconBG->Object().SetActive(playersLevel >= level);
    ShowRequirement(level == playersLevel + 1);
    m_requires->SetText(GameText::Format("STR_X_VIP_TOKENS_TO_UNLOCK", benefits.UnlockAt));
    // The title got its plain colour above, so a panel that loses the highlight does not keep a
    // colour from the middle of the pulse.
    m_highlighted = playersLevel == level;

    std::string crafting = GetCraftingBonusString(level);
    if (const std::string pipelines = GetPipelineBonusString(level); !pipelines.empty()) crafting += "\n" + pipelines;
    // The position of a text is the index of its label in m_benefits, so this order and that of
    // the labels must change together.
    const std::string texts[BenefitCount] = {MultiplierToPercentageString(benefits.LDQ),
                                             MultiplierToPercentageString(benefits.CuRe),
                                             MultiplierToPercentageString(benefits.RR),
                                             crafting,
                                             GetPatrolBonusString(level),
                                             GetSpecialBenefitString(level)};
    for (int i = 0; i < BenefitCount; ++i) {
        m_benefits[i]->SetText(texts[i]);
        m_benefits[i]->SetColor(benefits.Colour);
    }
}

void VIPBenefitsList::ShowRequirement(bool shown) { m_requires->Object().SetActive(shown); }

void VIPBenefitsList::OnFrame(float dt) {
    if (!m_highlighted) return;
    m_highlightTimer += dt;
    // Subtracting keeps the overshoot, so 1.02 goes on at 0.02 and the pulse does not drift.
    if (m_highlightTimer > 1) m_highlightTimer -= 1;
    const auto& [from, to] = m_highlightingColors;
    // A curve value of 0 gives the first colour, 1 the second, and values between them a mix.
    m_title->SetColor(from + (to - from) * m_highlightinFadeCurve.Evaluate(m_highlightTimer));
}

// 1.25 is 25 per cent more.
std::string VIPBenefitsList::MultiplierToPercentageString(float factor) {
    // Adding a half before the cut rounds to the nearest: 1.256 becomes 126 and shows 26, while
    // 1.004 becomes 100 and shows the placeholder.
    const int percentage = static_cast<int>(factor * 100 + 0.5f);
    return percentage == 100 ? kNothing : GameText::Format("STR_PLUS_PERCENTAGE", percentage - 100);
}

std::string VIPBenefitsList::GetCraftingBonusString(int level) {
    const float speed = CoreValues::Get().GetVIPBenefits(level).CrSp;
    std::string text =
        speed > 1 ? GameText::Format("STR_CRAFTING_SPEED", MultiplierToPercentageString(speed)) : kNothing;
    // Counts just the slots that match this very level, so those of lower levels are not added in.
    const auto slots = std::ranges::count_if(CoreValues::Get().CrSlots,
                                             [&](const auto& slot) { return slot.VIP && slot.FL == level; });
    if (slots > 0)
        vip_benefits::AddLine(text, GameText::Format("STR_ADDITIONAL_CRAFTING_SLOT", static_cast<int>(slots)));
    return text;
}

std::string VIPBenefitsList::GetPipelineBonusString(int level) {
    const auto pipelines = std::ranges::count_if(CoreValues::Get().PUCSlots,
                                                 [&](const auto& slot) { return slot.VIP && slot.H == level; });
    return pipelines > 0 ? GameText::Format("STR_PIPELINE_TEXT", static_cast<int>(pipelines)) : std::string();
}

std::string VIPBenefitsList::GetPatrolBonusString(int level) {
    const CoreValues::VIPBen& benefits = CoreValues::Get().GetVIPBenefits(level);
    std::string text = benefits.PInc > 0 ? GameText::Format("STR_PLUS_X_PATROLS", benefits.PInc) : kNothing;
    // The number of patrols starts from 0, but regeneration is a factor where 1 changes nothing,
    // hence the different thresholds. A factor of 1.5 is shown as 50 per cent more.
    if (benefits.PReg > 1)
        vip_benefits::AddLine(text,
                              GameText::Format("STR_PLUS_X_PATROL_REGEN", MultiplierToPercentageString(benefits.PReg)));
    return text;
}

std::string VIPBenefitsList::GetSpecialBenefitString(int level) {
    std::string text = kNothing;
    const auto& unlocks = GameData::GetInstance().GetUnlockDefs().UnlockDefList();
    // The colour names are tied to levels 3 and 4 and appear only if an unlock definition has that
    // level. An unlock at another level needs a line of its own here to be shown.
    if (std::ranges::find(unlocks, level, &UnlockDef::m_vip) != unlocks.end()) {
        if (level == 3) text = GameText::Get("STR_COLOR_SOLAR_PLATE_GOLD");
        if (level == 4) text = GameText::Get("STR_COLOR_ASHEN_VIGIL");
    }
    if (CoreValues::Get().GetVIPBenefits(level).LoyaltyCrates)
        vip_benefits::AddLine(text, GameText::Get("STR_LOYALTY_CRATES"));
    return text;
}

void VIPButton::Describe(Fields<VIPButton>& f) {
    f.Base<Component>();
    FIELD(m_image).Required();
    OPERATION(Refresh);
}

// Uses the player's level at the time of the call, so it has to run again after that level
// changes.
void VIPButton::Refresh() { m_image->SetColor(CoreValues::Get().GetVIPBenefits(vip_benefits::PlayersLevel()).Colour); }
