#include "game/foundation/text/GameText.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "engine/math/Math.h"
#include "engine/text/Markup.h"
#include "game/foundation/text/ZRText.h"
#include "game/foundation/text/ZRTextStringID.h"
#include "game/foundation/text/ZRTextStylesAndFontsManager.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/rewards/RewardInstance.h"
#include "game/ui/widgets/ZRUICustomLayout.h"

namespace {

constexpr const char* kInvalidCurrency = "!INVALID!";
constexpr std::string_view kPlayerNameToken = "$p$";

struct GameTextState {
    bool initialised = false;
};

struct CurrencyTexts {
    std::string (*colorTag)();
    std::string_view name, amount, plusAmount, amountWithoutIcon;
};

const CurrencyTexts* TextsOfCurrency(ECurrencyType type) {
    static constexpr CurrencyTexts kTexts[] = {
        {GameText::GetSoftCurrencyColorString, "STR_SOFT_CURRENCY", "STR_SOFT_CURRENCY_X", "STR_PLUS_SOFT_CURRENCY_X",
         "STR_SOFT_CURRENCY_X_NOICON"},
        {GameText::GetHardCurrencyColorString, "STR_HARD_CURRENCY", "STR_HARD_CURRENCY_X", "STR_PLUS_HARD_CURRENCY_X",
         "STR_HARD_CURRENCY_X_NOICON"},
        {GameText::GetValourMedalCurrencyColorString, "STR_VALOUR_MEDAL_CURRENCY", "STR_VALOUR_CURRENCY_X",
         "STR_VALOUR_CURRENCY_X", "STR_VALOUR_CURRENCY_X_NOICON"},
    };
    const auto index = static_cast<size_t>(type);
    return index < std::size(kTexts) ? &kTexts[index] : nullptr;
}

std::string CurrencyAmount(ECurrencyType type, std::string_view CurrencyTexts::*form, int amount) {
    const CurrencyTexts* texts = TextsOfCurrency(type);
    return texts ? GameText::GetCurrencyString(texts->*form, texts->colorTag(), amount) : kInvalidCurrency;
}

// Russian has a form of its own for two to four of something.
std::string_view CountForm(int count, std::string_view one, std::string_view few, std::string_view many) {
    return count == 1 ? one : count > 4 ? many : few;
}

constexpr int kChanceBands = 5;

int ChanceBand(float chance) {
    const std::vector<int>& thresholds = CoreValues::Get().SupplyRunChances;
    int band = 0;
    while (band < kChanceBands - 1 && !(chance < static_cast<float>(thresholds[band]))) ++band;
    return band;
}

}  // namespace

void GameText::Initialise() {
    static constexpr GameTextTokenReplacer s_tokenReplacer;
    if (!PerRun<GameTextState>().initialised) {
        ZRLanguages::Initialise(s_supportedLanguages);
        RefreshAllTextInScene();
        PerRun<GameTextState>().initialised = true;
    }
    ZRUICustomLayout::RegisterTokenReplacer(&s_tokenReplacer);
}

void GameText::SetLanguage(ZRLanguage language) {
    ZRLanguages::SetSupportedLanguage(language);
    RefreshAllTextInScene();
}

void GameText::RefreshAllTextInScene() {
    ZRTextStylesAndFontsManager::InstantiateIfNeededAndSwitchToFont();
    ZRTextStringID::RefreshAll();
}

const std::string& GameText::LookUp(std::string_view stringId, bool useInputMethodVariants) {
    return ZRText::Get(kMainBlock, stringId, useInputMethodVariants);
}

std::string GameText::ReplaceTokens(std::string_view text) {
    std::string replaced;
    for (size_t at; (at = text.find(kPlayerNameToken)) != text.npos; text.remove_prefix(at + kPlayerNameToken.size())) {
        replaced += text.substr(0, at);
        replaced += Markup::Escape(GameData::GetInstance().GetPlayerData().GetKnightName());
    }
    return replaced += text;
}

std::string GameText::GetRichTextColorTag(Color color) {
    const auto byte = [](float channel) { return Math::TruncateToInt(Math::Clamp01(channel) * 255); };
    return fmt::format("<#{:02X}{:02X}{:02X}>", byte(color.r), byte(color.g), byte(color.b));
}

std::string GameText::GetCurrencyString(ECurrencyType type, int amount) {
    return CurrencyAmount(type, &CurrencyTexts::amount, amount);
}

std::string GameText::GetPlusCurrencyString(ECurrencyType type, int amount) {
    return CurrencyAmount(type, &CurrencyTexts::plusAmount, amount);
}

std::string GameText::GetCurrencyStringWithoutIcon(ECurrencyType type, int amount) {
    return CurrencyAmount(type, &CurrencyTexts::amountWithoutIcon, amount);
}

std::string GameText::GetCurrencyString(std::string_view formatId, std::string_view colorTag, int amount) {
    return Format(formatId, colorTag, amount);
}

std::string GameText::GetCurrencyString(std::string_view formatId, ECurrencyType type, int amount) {
    return Format(formatId, GetCurrencyString(type, amount));
}

std::string GameText::GetCurrencyName(ECurrencyType type) {
    const CurrencyTexts* texts = TextsOfCurrency(type);
    return texts ? Get(texts->name) : kInvalidCurrency;
}

std::string GameText::GetDualCurrencyString(int hardAmount, int softAmount) {
    if (hardAmount == 0 && softAmount == 0) return "-";
    const std::string hard = GetCurrencyString(ECurrencyType::Hard, hardAmount);
    const std::string soft = GetCurrencyString(ECurrencyType::Soft, softAmount);
    return softAmount <= 0 ? hard : hardAmount <= 0 ? soft : hard + "  " + soft;
}

std::string GameText::GetGearScoreString(int gearScore) {
    return GetOffWhiteColor() + Format("STR_GEARSCORE_WITH_ICON_FIRST", gearScore) + "</color>";
}

std::string GameText::GetDays(int count) {
    return Format(CountForm(count, "STR_DATETIME_D1", "STR_DATETIME_D234", "STR_DATETIME_D"), count);
}

std::string GameText::GetHours(int count) {
    return Format(CountForm(count, "STR_DATETIME_H1", "STR_DATETIME_H234", "STR_DATETIME_H"), count);
}

std::string GameText::GetMinutes(int count) {
    return Format(CountForm(count, "STR_DATETIME_M1", "STR_DATETIME_M234", "STR_DATETIME_M"), count);
}

std::string GameText::GetSeconds(int count) {
    return Format(CountForm(count, "STR_DATETIME_S1", "STR_DATETIME_S234", "STR_DATETIME_S"), count);
}

std::string GameText::GetDaysHoursMinsSecs(int days, int hours, int minutes, int seconds) {
    if (days == 0) return GetHoursMinsSecs(hours, minutes, seconds);
    return Format(CountForm(days, "STR_DATETIME_D1HMS", "STR_DATETIME_D234HMS", "STR_DATETIME_DHMS"), days, hours,
                  minutes, seconds);
}

std::string GameText::GetDaysHoursMinsSecs(TimeSpan span) {
    return GetDaysHoursMinsSecs(span.Days(), span.Hours(), span.Minutes(), span.Seconds());
}

std::string GameText::GetHoursMinsSecs(int hours, int minutes, int seconds) {
    return Format("STR_DATETIME_HMS", hours, minutes, seconds);
}

std::string GameText::GetHoursMinsSecs(TimeSpan span) {
    return GetHoursMinsSecs(span.Days() * 24 + span.Hours(), span.Minutes(), span.Seconds());
}

std::string GameText::GetFormattedDaysHoursMinsSecs(std::string_view formatId, int days, int hours, int minutes,
                                                    int seconds) {
    return Format(formatId, GetDaysHoursMinsSecs(days, hours, minutes, seconds));
}

std::string GameText::GetFormattedDaysHoursMinsSecs(std::string_view formatId, TimeSpan span) {
    return Format(formatId, GetDaysHoursMinsSecs(span));
}

std::string GameText::GetFormattedDaysHoursMinsSecs(std::string_view formatId, int seconds) {
    return GetFormattedDaysHoursMinsSecs(formatId, TimeSpan::FromSeconds(seconds));
}

std::string GameText::GetCheckBoxString(ECheckBoxState state) {
    if (state == ECheckBoxState::Cross) return "<#ff0000><sprite=7></color><sprite=6>";
    if (state == ECheckBoxState::Tick) return "<#00ff00><sprite=3></color><sprite=2>";
    return "<#777777><sprite=5></color><sprite=4>";
}

std::string GameText::GetChanceString(float chance) {
    constexpr std::string_view kIds[kChanceBands] = {"STR_CHANCE_VERY_LOW", "STR_CHANCE_LOW", "STR_CHANCE_MEDIUM",
                                                     "STR_CHANCE_HIGH", "STR_CHANCE_VERY_HIGH"};
    return Get(kIds[ChanceBand(chance)]);
}

std::string GameText::GetRarityString(float chance) {
    constexpr std::string_view kIds[kChanceBands] = {"STR_RARITY_VERY_HIGH", "STR_RARITY_HIGH", "STR_RARITY_MEDIUM",
                                                     "STR_RARITY_LOW", "STR_RARITY_VERY_LOW"};
    return Get(kIds[ChanceBand(chance)]);
}

std::string GameText::GetTooltipRewardString(const RewardInstance& reward) {
    const RewardInstanceData* data = reward.GetInstanceData();
    return Get(data ? data->GetTooltipStringID() : std::string_view());
}

std::string GameText::RomanNumerals(int number) {
    static constexpr std::pair<int, std::string_view> kNumerals[] = {
        {1000, "M"}, {900, "CM"}, {500, "D"}, {400, "CD"}, {100, "C"}, {90, "XC"}, {50, "L"},
        {40, "XL"},  {10, "X"},   {9, "IX"},  {5, "V"},    {4, "IV"},  {1, "I"}};
    constexpr int kLargest = 3999;
    if (number < 0 || number > kLargest) return fmt::to_string(number);
    std::string text;
    for (const auto& [worth, numeral] : kNumerals)
        for (; number >= worth; number -= worth) text += numeral;
    return text;
}

std::string GameText::FormatWithRomanNumerals(std::string_view format, int number) {
    return Culture::Format(format, RomanNumerals(number));
}
