#include "game/foundation/text/Culture.h"

#include <fmt/format.h>
#include <unicode/currunit.h>
#include <unicode/datefmt.h>
#include <unicode/dcfmtsym.h>
#include <unicode/numberformatter.h>
#include <unicode/timezone.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <map>
#include <memory>
#include <optional>

#include "engine/core/PerRun.h"
#include "game/foundation/data/Invariant.h"
#include "game/foundation/text/ZRLanguages.h"

namespace {

std::string ToUtf8(const icu::UnicodeString& text) {
    std::string bytes;
    return text.toUTF8String(bytes);
}

std::optional<int> ParseSmallCount(std::string_view digits) {
    unsigned count = 0;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), count);
    if (error != std::errc() || end != digits.data() + digits.size() || digits.size() > 2) return std::nullopt;
    return static_cast<int>(count);
}

// The formatters of one culture, each made when its form is first met.
class CultureForms {
public:
    explicit CultureForms(std::string_view cultureName = "en-GB") : name(cultureName), locale(name.c_str()) {
        UErrorCode status = U_ZERO_ERROR;
        const icu::DecimalFormatSymbols symbols(locale, status);
        decimalSeparator = ToUtf8(symbols.getSymbol(icu::DecimalFormatSymbols::kDecimalSeparatorSymbol));
    }

    // None when the form does not suit the value.
    std::optional<std::string> Write(std::string_view text, std::string_view) { return std::string(text); }

    std::optional<std::string> Write(int64_t number, std::string_view form) {
        if (form.empty()) return fmt::to_string(number);
        const std::optional<int> digits = form.size() == 1 ? 0 : ParseSmallCount(form.substr(1));
        if (digits && (form[0] == 'D' || form[0] == 'd')) return fmt::format("{:0{}}", number, *digits + (number < 0));
        const uint64_t bits =
            number < 0 && number >= INT32_MIN ? static_cast<uint32_t>(number) : static_cast<uint64_t>(number);
        if (digits && form[0] == 'X') return fmt::format("{:0{}X}", bits, *digits);
        if (digits && form[0] == 'x') return fmt::format("{:0{}x}", bits, *digits);
        return WriteDecimal(fmt::to_string(number), form);
    }

    // By way of its decimal digits, so that 0.35f rounds as 0.35 does and not as the float just below it.
    std::optional<std::string> Write(std::floating_point auto number, std::string_view form) {
        if (!std::isfinite(number)) return std::isnan(number) ? "NaN" : number < 0 ? "-∞" : "∞";
        std::string digits = Invariant::Format(number);
        if (!form.empty()) return WriteDecimal(digits, form);
        if (const size_t point = digits.find('.'); point != digits.npos) digits.replace(point, 1, decimalSeparator);
        return digits;
    }

    std::optional<std::string> Write(DateTime moment, std::string_view form) {
        const char* skeleton = form.empty() ? "yMMddjms" : form == "d" ? "yMMdd" : form == "g" ? "yMMddjm" : nullptr;
        if (!skeleton) return std::nullopt;
        UErrorCode status = U_ZERO_ERROR;
        std::unique_ptr<icu::DateFormat>& format = m_dates[skeleton];
        if (!format) format.reset(icu::DateFormat::createInstanceForSkeleton(skeleton, locale, status));
        if (!format) return moment.ToString();
        format->setTimeZone(*icu::TimeZone::getGMT());  // the moment is shown as it is given
        icu::UnicodeString text;
        return ToUtf8(format->format((moment - DateTime::UnixEpoch()).TotalMilliseconds(), text));
    }

    std::string name;
    icu::Locale locale;
    std::string decimalSeparator;

private:
    using NumberFormatter = icu::number::LocalizedNumberFormatter;

    std::optional<std::string> WriteDecimal(const std::string& digits, std::string_view form) {
        auto known = m_numbers.find(form);
        if (known == m_numbers.end()) known = m_numbers.emplace(form, MakeNumberFormatter(form)).first;
        if (!known->second) return std::nullopt;
        UErrorCode status = U_ZERO_ERROR;
        return ToUtf8(known->second->formatDecimal(digits, status).toString(status));
    }

    std::optional<NumberFormatter> MakeNumberFormatter(std::string_view form) const {
        using namespace icu::number;
        const NumberFormatter plain = icu::number::NumberFormatter::withLocale(locale)
                                          .roundingMode(UNUM_ROUND_HALFUP)
                                          .sign(UNUM_SIGN_NEGATIVE)
                                          .grouping(UNUM_GROUPING_OFF);
        if (form[0] == '0') {
            const std::string_view whole = form.substr(0, form.find('.'));
            const std::string_view fraction = form.substr(std::min(whole.size() + 1, form.size()));
            if (whole.find_first_not_of('0') != form.npos || fraction.find_first_not_of('0') != form.npos)
                return std::nullopt;
            return plain.integerWidth(IntegerWidth::zeroFillTo(static_cast<int>(whole.size())))
                .precision(Precision::fixedFraction(static_cast<int>(fraction.size())));
        }
        if (form[0] == 'c') {
            UErrorCode status = U_ZERO_ERROR;
            const icu::CurrencyUnit currency(icu::StringPiece(form.substr(1)), status);
            if (U_FAILURE(status)) return std::nullopt;
            return plain.grouping(UNUM_GROUPING_ON_ALIGNED).unit(currency).unitWidth(UNUM_UNIT_WIDTH_NARROW);
        }
        const std::optional<int> decimals = form.size() == 1 ? 2 : ParseSmallCount(form.substr(1));
        if (!decimals) return std::nullopt;
        const NumberFormatter grouped =
            plain.grouping(UNUM_GROUPING_ON_ALIGNED).precision(Precision::fixedFraction(*decimals));
        if (form[0] == 'n' || form[0] == 'N') return grouped;
        if (form[0] == 'p' || form[0] == 'P')
            return grouped.unit(icu::MeasureUnit::getPercent()).scale(Scale::powerOfTen(2));
        return std::nullopt;
    }

    std::map<std::string, std::optional<NumberFormatter>, std::less<>> m_numbers;
    std::map<std::string_view, std::unique_ptr<icu::DateFormat>> m_dates;
};

std::optional<std::string> WriteArgument(const TextArgument& argument, std::string_view form) {
    return std::visit([form](auto value) { return PerRun<CultureForms>().Write(value, form); }, argument.value);
}

// `placeholder` is what stands between the braces.
std::optional<std::string> FillPlaceholder(std::string_view placeholder, std::span<const TextArgument> values) {
    const size_t colon = placeholder.find(':');
    const std::optional<int> index = ParseSmallCount(placeholder.substr(0, colon));
    if (!index || *index >= std::ssize(values)) return std::nullopt;
    return WriteArgument(values[*index], colon == placeholder.npos ? "" : placeholder.substr(colon + 1));
}

using CaseChange = icu::UnicodeString& (icu::UnicodeString::*)(const icu::Locale&);

std::string ChangeCaseOutsideTags(std::string_view text, CaseChange change, const icu::Locale& letters) {
    std::string changed;
    while (!text.empty()) {
        const size_t tagEnd = text.find('>', text.find('<'));
        const size_t tagStart = tagEnd == text.npos ? text.size() : text.rfind('<', tagEnd);
        const size_t next = tagEnd == text.npos ? text.size() : tagEnd + 1;
        icu::UnicodeString words = icu::UnicodeString::fromUTF8(text.substr(0, tagStart));
        (words.*change)(letters).toUTF8String(changed);
        changed += text.substr(tagStart, next - tagStart);
        text.remove_prefix(next);
    }
    return changed;
}

}  // namespace

void Culture::Set(std::string_view name) {
    if (name != Name()) PerRun<CultureForms>() = CultureForms(name);
}

const std::string& Culture::Name() { return PerRun<CultureForms>().name; }

std::string Culture::DisplayName() {
    icu::UnicodeString name;
    return ToUtf8(PerRun<CultureForms>().locale.getDisplayName(icu::Locale::getEnglish(), name));
}

std::string Culture::Fill(std::string_view format, std::span<const TextArgument> values) {
    std::string text;
    for (size_t at = 0; at < format.size(); ++at) {
        const std::string_view rest = format.substr(at);
        const size_t close = rest[0] == '{' ? rest.find_first_of("{}", 1) : rest.npos;
        const bool isPlaceholder = close != rest.npos && rest[close] == '}';
        if (const auto filled = isPlaceholder ? FillPlaceholder(rest.substr(1, close - 1), values) : std::nullopt) {
            text += *filled;
            at += close;
            continue;
        }
        text += rest[0];
        if (rest.starts_with("{{") || rest.starts_with("}}")) ++at;
    }
    return text;
}

std::string Culture::ToString(const TextArgument& value, std::string_view form) {
    const std::optional<std::string> text = WriteArgument(value, form);
    return text ? *text : *WriteArgument(value, {});
}

const std::string& Culture::DecimalSeparator() { return PerRun<CultureForms>().decimalSeparator; }

std::string Culture::ToUpper(std::string_view text) {
    // Turkish has the Italian culture for its numbers, but must not lose the dot of "İ".
    const bool isTurkish = ZRLanguages::GetCurrentLanguage() == ZRLanguage::tr_TR;
    return ChangeCaseOutsideTags(text, &icu::UnicodeString::toUpper,
                                 isTurkish ? icu::Locale("tr") : PerRun<CultureForms>().locale);
}

std::string Culture::ToLower(std::string_view text) {
    return ChangeCaseOutsideTags(text, &icu::UnicodeString::toLower, PerRun<CultureForms>().locale);
}
