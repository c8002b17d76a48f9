#pragma once

#include <string>
#include <string_view>

#include "engine/math/Color.h"
#include "game/foundation/text/Culture.h"
#include "game/foundation/text/ZRIStringTokenReplacer.h"
#include "game/foundation/text/ZRLanguages.h"

class RewardInstance;
enum class ECurrencyType;

enum class ECheckBoxState { Empty, Tick, Cross };
ENUM_NAMES(ECheckBoxState, Empty, Tick, Cross);

// The game's way to everything that a player reads: the main text block, and amounts, times and chances put into words.
class GameText {
public:
    static constexpr std::string_view kMainBlock = "TextBlock_Main";
    static constexpr ZRLanguage s_supportedLanguages[] = {  // in the order in which the options cycle through them
        ZRLanguage::en_GB, ZRLanguage::fr_FR, ZRLanguage::it_IT, ZRLanguage::de_DE,
        ZRLanguage::es_MX, ZRLanguage::pt_BR, ZRLanguage::ru_RU, ZRLanguage::tr_TR,
        ZRLanguage::ko_KR, ZRLanguage::ja_JP, ZRLanguage::zh_CN, ZRLanguage::zh_TW};

    static void Initialise();  // at start-up; until then all is English
    static void SetLanguage(ZRLanguage language);
    static void RefreshAllTextInScene();

    // "[MISSING!]" for an unknown id. The result holds until the language changes.
    static const std::string& Get(std::string_view stringId) { return Get(stringId, false); }
    static const std::string& Get(std::string_view stringId, std::same_as<bool> auto useInputMethodVariants) {
        return LookUp(stringId, useInputMethodVariants);
    }
    // With its placeholders filled, as Culture::Format does it.
    static std::string Get(std::string_view stringId, std::same_as<bool> auto useInputMethodVariants, const auto& first,
                           const auto&... more) {
        return Culture::Format(LookUp(stringId, useInputMethodVariants), first, more...);
    }
    static std::string Format(std::string_view stringId, const auto&... values) {
        return Get(stringId, false, values...);
    }
    // "$p$" becomes the knight's name, made harmless as mark-up. Do it last: the result is no format.
    static std::string ReplaceTokens(std::string_view text);

    // Each opens a colour that "</color>" closes.
    static std::string GetSoftCurrencyColorString() { return "<#00B0FF>"; }
    static std::string GetHardCurrencyColorString() { return "<#FFD820>"; }
    static std::string GetValourMedalCurrencyColorString() { return "<#5FD46D>"; }
    static std::string GetVIPColorString() { return "<#adeeff>"; }
    static std::string GetOffWhiteColor() { return "<#e6e6e6>"; }
    static std::string GetInkOnAmberColor() { return "<#1c1206>"; }  // for a price on an amber button
    static std::string GetRichTextColorTag(Color color);

    // "!INVALID!" for what is no currency.
    static std::string GetCurrencyString(ECurrencyType type, int amount);
    static std::string GetPlusCurrencyString(ECurrencyType type, int amount);
    static std::string GetCurrencyStringWithoutIcon(ECurrencyType type, int amount);
    static std::string GetCurrencyString(std::string_view formatId, std::string_view colorTag, int amount);
    static std::string GetCurrencyString(std::string_view formatId, ECurrencyType type,
                                         int amount);  // {0}: icon and amount
    static std::string GetCurrencyName(ECurrencyType type);
    static std::string GetDualCurrencyString(int hardAmount, int softAmount);
    static std::string GetGearScoreString(int gearScore);

    static std::string GetDays(int count);
    static std::string GetHours(int count);
    static std::string GetMinutes(int count);
    static std::string GetSeconds(int count);
    static std::string GetDaysHoursMinsSecs(int days, int hours, int minutes, int seconds);
    static std::string GetDaysHoursMinsSecs(TimeSpan span);
    static std::string GetHoursMinsSecs(int hours, int minutes, int seconds);
    static std::string GetHoursMinsSecs(TimeSpan span);  // days count as hours
    static std::string GetFormattedDaysHoursMinsSecs(std::string_view formatId, int days, int hours, int minutes,
                                                     int seconds);
    static std::string GetFormattedDaysHoursMinsSecs(std::string_view formatId, TimeSpan span);
    static std::string GetFormattedDaysHoursMinsSecs(std::string_view formatId, int seconds);

    static std::string GetCheckBoxString(ECheckBoxState state);
    static std::string GetChanceString(float chance);  // per cent
    static std::string GetRarityString(float chance);
    static std::string GetTooltipRewardString(const RewardInstance& reward);
    static std::string RomanNumerals(int number);  // of 1 to 3999; empty for 0, digits for any other
    static std::string FormatWithRomanNumerals(std::string_view format, int number);

private:
    static const std::string& LookUp(std::string_view stringId, bool useInputMethodVariants);
};

class GameTextTokenReplacer final : public ZRIStringTokenReplacer {
public:
    std::string ReplaceTokens(std::string_view text) const override { return GameText::ReplaceTokens(text); }
};
