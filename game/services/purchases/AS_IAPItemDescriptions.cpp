// What a pack says of itself, put together from what is in it.

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "engine/core/LetterCase.h"
#include "game/foundation/data/Invariant.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/UnlockDefs.h"
#include "game/items/InventoryItem.h"
#include "game/items/ItemEffects.h"
#include "game/items/generation/ItemGenerator.h"
#include "game/items/knight/WargearDatabase.h"
#include "game/services/purchases/AS_IAPItem.h"

namespace pack_descriptions {

constexpr std::string_view kCustomLivery = "LC1";
// A bonus of 7.5 is handed to the effects as 750; LiveryBonus cuts off whatever is left after the
// point.
constexpr float kHundredths = 100;  // of a per cent, as the effects count

// Looks up a text whose id is made of two parts: "STR_COLOR_" and "RED" ask for STR_COLOR_RED.
std::string Text(std::string_view stem, std::string_view end) { return GameText::Get(fmt::format("{}{}", stem, end)); }

// Gives the gear score and then the name in the colour of its quality. The level comes from the
// pack's item, the quality from the item's template; an id without a template gives an empty line.
std::string ItemLine(const AS_IAPItem::IAPInventoryItem& item) {
    const ItemDatabaseItem* entry = GameData::GetInstance().GetItemGenerator().GetNamedItemTemplate(item.ID);
    if (!entry) return "";
    const ItemQuality quality = entry->GetDefaultQuality();
    return fmt::format(
        "{} {}{}</color>", GameText::GetGearScoreString(InventoryItem::CalcGearScore(item.GetLevel(), quality)),
        GameText::GetRichTextColorTag(InventoryItem::GetQualityColor(quality)), Text(entry->m_name, "_FULLNAME"));
}

// What a pack against the Zovov tells of its livery.
std::string LiveryBonus(const AS_IAPItem& pack) {
    // Only a pack with exactly one unlock qualifies, since the bonus told below is that of a
    // single livery.
    if (LowerCase(pack.StoreConnectID()).find("zovov") == std::string::npos || pack.Unlocks.size() != 1) return "";
    const AS_IAPItem::IAPUnlock& unlock = pack.Unlocks.front();
    const WargearDatabase* wargear = WargearDatabase::GetInstance();
    // The unlock must be flagged as a livery and also have a premium livery's id; other unlocks
    // add nothing to the description.
    if (!wargear || !unlock.IsLivery || LowerCase(unlock.ID).find("premiumlivery") == std::string::npos) return "";
    for (const WargearLiveryData& livery : wargear->GetLiveries())
        if (LowerCase(livery.m_unlockId) == unlock.ID)
            return fmt::format("\n\n{}  <#ffff00>{}</color>", GameText::Get("STR_LIVERYBONUS"),
                               ItemEffects::GetInstance().GetFormattedEffectString(
                                   livery.m_bonusStatType, std::trunc(livery.m_bonusStatPercentage * kHundredths), 0));
    return "";
}

// Soft currency comes first and hard currency on a line of its own below it. The closing text is
// added once, after whichever is there; with neither, the result stays empty, which the caller
// uses to leave out the whole paragraph.
std::string CurrencyLines(const AS_IAPItem& pack) {
    std::string text;
    if (pack.SoftCurrency > 0) text = GameText::GetCurrencyString(ECurrencyType::Soft, pack.SoftCurrency);
    if (pack.SoftCurrency > 0 && pack.HardCurrency > 0) text += '\n';
    if (pack.HardCurrency > 0) text += GameText::Format("STR_DEAL_DESC_GOLD", pack.HardCurrency);
    return text.empty() ? text : text + GameText::Get("STR_DEAL_DESC_CURRENCY_TAIL");
}

// Patterns are looked up in the one livery kCustomLivery. The name is empty if the database, that
// livery or the pattern is not there.
std::string PatternName(std::string_view unlockID) {
    const WargearDatabase* wargear = WargearDatabase::GetInstance();
    const WargearLiveryData* livery = wargear ? wargear->GetLivery(kCustomLivery) : nullptr;
    const WargearTextureListEntry* pattern = livery ? livery->GetPatternFromUnlockID(unlockID) : nullptr;
    return pattern ? GameText::Get(UpperCase(pattern->m_name)) : "";
}

// The number is parsed and written out afresh, so "07" leads to STR_LIVERY_PREMIUM_7. What is not
// a number gives an empty name.
std::string LiveryName(std::string_view number) {
    const std::optional<int> value = Invariant::ParseInt(number);
    return value ? Text("STR_LIVERY_PREMIUM_", fmt::to_string(*value)) : "";
}

// Chooses the wording by the prefix of the unlock's id, whatever its case: "Emblem_Wolf" puts the
// text STR_EMBLEM_NAME_WOLF into STR_GENERIC_EMBLEM. An id with none of the prefixes gives an
// empty line.
std::string UnlockLine(const AS_IAPItem::IAPUnlock& unlock) {
    const std::string id = LowerCase(unlock.ID);
    // Returns what follows the prefix, or nothing if the id does not start with it or ends right
    // after it. The result is a view into id, which must outlive it.
    const auto after = [&](std::string_view prefix) {
        const bool is = id.size() > prefix.size() && id.starts_with(prefix);
        return is ? std::string_view(id).substr(prefix.size()) : std::string_view();
    };
    if (const auto rest = after("emblem_"); !rest.empty())
        return GameText::Format("STR_GENERIC_EMBLEM", Text("STR_EMBLEM_NAME_", UpperCase(rest)));
    // This must be tested before "color_", which is a prefix of it: "color_trim_red" would
    // otherwise be taken for a paint colour and ask for STR_COLOR_TRIM_RED.
    if (const auto rest = after("color_trim_"); !rest.empty())
        return GameText::Format("STR_GENERIC_TRIM", Text("STR_COLOR_", UpperCase(rest)));
    if (const auto rest = after("color_"); !rest.empty())
        return GameText::Format("STR_GENERIC_PAINT_COLOR", Text("STR_COLOR_", UpperCase(rest)));
    // The whole id is passed on here, not the rest, because patterns are found by their unlock id.
    if (!after("pattern_").empty()) return GameText::Format("STR_GENERIC_PATTERN", PatternName(id));
    if (const auto rest = after("premiumlivery_"); !rest.empty())
        return GameText::Format("STR_GENERIC_LIVERY", LiveryName(rest));
    return "";
}

}  // namespace pack_descriptions

// Builds the parts first and joins them afterwards, because the header and the blank lines between
// parts depend on which later parts are empty. The order is intro, items, bonus, currency,
// revives, loyalty tokens.
std::string AS_IAPItem::GeneratePackDescription_Deal() const {
    using namespace pack_descriptions;
    const std::string intro = Text(Description, "_NEW");
    std::string items;
    for (const IAPInventoryItem& item : Items) {
        if (!items.empty()) items += '\n';
        items += ItemLine(item);
    }
    // The bonus text belongs to the pack's own description id, so it needs both that id and
    // something to unlock. The livery's bonus is appended to it and can also stand alone.
    std::string bonus = Unlocks.empty() || Description.empty() ? "" : Text(Description, "_BONUS_ITEMS");
    bonus += LiveryBonus(*this);
    const std::string currency = CurrencyLines(*this);
    const std::string revives = Revives > 0 ? GameText::Format("STR_DEAL_DESC_REVIVES", Revives) : "";

    std::string text;
    // The header for extras appears only between items and at least one extra; without items the
    // extras follow the intro directly.
    if (!items.empty()) {
        text = fmt::format("{}\n\n{}\n", intro, items);
        if (!(bonus + currency + revives).empty())
            text += fmt::format("\n{}\n", GameText::Get("STR_DEAL_DESC_EXTRA_ITEMS_HEADER"));
    } else if (!intro.empty()) {
        text = intro + "\n";
    }
    // A part ends with a blank line only if another of these follows. With a bonus and revives but
    // no currency, the bonus ends in two line breaks and the revives in one.
    if (!bonus.empty()) text += bonus + ((currency + revives).empty() ? "\n" : "\n\n");
    if (!currency.empty()) text += currency + (revives.empty() ? "\n" : "\n\n");
    if (!revives.empty()) text += revives + "\n";
    if (VIPTokens > 0)
        text += fmt::format("\n{}\n{}", GameText::Get("STR_DEAL_DESC_LOYALTY_HEADER"),
                            GameText::Format("STR_DEAL_DESC_LOYALTY_TOKENS", VIPTokens));
    return text;
}

// Lists the unlocks one to a line below the pack's top line. Of the currencies only the hard one
// is told here, and revives and tokens are not mentioned.
std::string AS_IAPItem::GeneratePackDescription_Cosmetic() const {
    using namespace pack_descriptions;
    std::string unlocks;
    for (const IAPUnlock& unlock : Unlocks) {
        if (!unlocks.empty()) unlocks += '\n';
        const std::string line = UnlockLine(unlock);
        unlocks += line;
        // What the player already has unlocked is marked behind its name; an unlock without a line
        // gets no mark.
        if (!line.empty() && GameData::GetInstance().GetUnlockDefs().IsDefUnlocked(unlock.ID))
            unlocks += fmt::format("  <#ffff00>{}</color>", GameText::Get("STRIAP_ERROR_DUPLICATETRANSACTION"));
    }
    // The top line's id is made from the store id, so a pack whose unsuffixed id is "pack_x" needs
    // a text STRIAP_PACK_X_DESC_TOPLINE.
    std::string text = GameText::Get(fmt::format("STRIAP_{}_DESC_TOPLINE", UpperCase(GetUnSuffixedStoreID())));
    text += "\n\n" + unlocks;
    if (HardCurrency > 0)
        text += "\n\n" + GameText::Format("STR_DEAL_DESC_GOLD", HardCurrency) +
                GameText::Get("STR_DEAL_DESC_CURRENCY_TAIL");
    return text;
}
