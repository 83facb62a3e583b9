#include "foundation/localization/localization_service.h"
#include "foundation/localization/localization_utility.h"
#include "foundation/localization/localized_string.h"

#include <algorithm>
#include <cmath>

namespace Nuvo {
namespace {

/// A unit for large numbers, such as "k" for thousands.
struct NumberUnit {
    NameOfNumber name;
    const char* pattern;
};

/// The values of `IndexToNameOfNumberMapping` are the indexes into this array.
constexpr NumberUnit units[] = {
    {NameOfNumber::NONE, "{0}"},
    {NameOfNumber::k_KILO, "{0}k"},
    {NameOfNumber::M_MILLION, "{0}M"},
    {NameOfNumber::B_BILLION, "{0}B"},
    {NameOfNumber::T_TRILLION, "{0}T"},
    {NameOfNumber::QA_QUADRILLION, "{0}Qa"},
    {NameOfNumber::QI_QUINTILLION, "{0}Qi"},
};

/// Numbers from this limit on are written with at most one decimal, and smaller ones with at most two. In a shortened
/// number such as "1.25M", this applies to the part before the unit. The limit is less than 10, because 9.995 is
/// rounded to 10. The next constant is the limit from which percentages can have fewer decimals. It is a fraction, so
/// 0.095 means 9.5%.
constexpr float leastNumberWithOneDecimal = 9.995f;
constexpr float leastPercentageWithFewerDecimals = 0.095f;

NameOfNumber ThresholdOf(bool shortenDecimal, bool shortenToKilo) {
    if (!shortenDecimal)
        return NameOfNumber::NONE;
    return shortenToKilo ? NameOfNumber::k_KILO : NameOfNumber::M_MILLION;
}

/// Returns the number that `name` stands for, such as 1000 for `k_KILO`.
double ValueOf(NameOfNumber name) {
    return static_cast<double>(name);
}

NumberUnit NumberUnitOf(double amount, NameOfNumber shortenFromThisNumber) {
    const NumberUnit& noUnit = units[0];
    const bool neverShortens = shortenFromThisNumber == NameOfNumber::NONE;
    if (neverShortens || amount < ValueOf(shortenFromThisNumber))
        return noUnit;
    NumberUnit largest = noUnit;
    for (const NumberUnit& unit : units) {
        if (ValueOf(unit.name) <= amount)
            largest = unit;
    }
    return largest;
}

/// Divides, and cuts off the digits that aren't shown, so that the result is never rounded up. It multiplies first,
/// because 1150 / 1000 as a `double` is slightly less than 1.15, and would be cut to 1.14.
double DivideToShownDecimals(double amount, double divisor) {
    const double factor = amount / divisor < 10 ? 100 : 10;
    return std::trunc(amount * factor / divisor) / factor;
}

} // namespace

std::string LocalizationUtility::FormatDecimal(int64_t amount, bool shortenDecimal, bool shortenToKilo,
                                               bool truncated) {
    return FormatDecimal(amount, ThresholdOf(shortenDecimal, shortenToKilo), truncated);
}

std::string LocalizationUtility::FormatTruncatedDecimal(int64_t amount, bool shortenDecimal, bool shortenToKilo) {
    return FormatDecimal(amount, shortenDecimal, shortenToKilo, /*truncated=*/true);
}

// Writes a whole number. Unless `shortenFromThisNumber` is `NONE`, numbers from this unit on are shortened and can have
// decimals, as in "1.5k". With `truncated`, the digits that a shortened number doesn't show are cut off.
std::string LocalizationUtility::FormatDecimal(uint64_t magnitude, NameOfNumber shortenFromThisNumber, bool truncated,
                                               bool negative) {
    const std::string number = shortenFromThisNumber == NameOfNumber::NONE
                                   ? Format(LocalizationService::CurrentCultureInfo(), "{0:n0}", magnitude)
                                   : FormatNumber(static_cast<double>(magnitude), shortenFromThisNumber, truncated,
                                                  /*alwaysShowsDecimals=*/false);
    return negative ? "-" + number : number;
}

std::string LocalizationUtility::FormatDouble(double amount, bool shortenDecimal, bool shortenToKilo) {
    return FormatDouble(amount, ThresholdOf(shortenDecimal, shortenToKilo));
}

std::string LocalizationUtility::FormatDouble(double amount, NameOfNumber shortenFromThisNumber) {
    return FormatNumber(amount, shortenFromThisNumber, /*truncated=*/false, /*alwaysShowsDecimals=*/true);
}

std::string LocalizationUtility::FormatNumber(double amount, NameOfNumber shortenFromThisNumber, bool truncated,
                                              bool alwaysShowsDecimals) {
    const NumberUnit unit = NumberUnitOf(amount, shortenFromThisNumber);
    const bool isShortened = unit.name != NameOfNumber::NONE;
    const double divisor = isShortened ? ValueOf(unit.name) : 1;
    const double shownNumber = truncated ? DivideToShownDecimals(amount, divisor) : amount / divisor;

    const char* numberPattern = "{0:n0}";
    if (alwaysShowsDecimals || isShortened)
        numberPattern = shownNumber < leastNumberWithOneDecimal ? "{0:0.##}" : "{0:0.#}";
    const std::string number = Format(LocalizationService::CurrentCultureInfo(), numberPattern, shownNumber);
    return Format(LocalizedString(unit.pattern), number);
}

std::string LocalizationUtility::FormatPercentage(float amount, int minDecimalDigits, int maxDecimalDigits) {
    // This changes the culture for all callers. But only this function relies on the setting.
    Culture& culture = LocalizationService::CurrentCultureInfo();
    culture.numberFormat.percentDecimalDigits =
        amount < leastPercentageWithFewerDecimals ? maxDecimalDigits : std::min(minDecimalDigits, maxDecimalDigits);
    return Format(culture, "{0:P}", amount);
}

std::string LocalizationUtility::FormatItemCount(int64_t amount, bool positiveZero, bool shortenDecimal,
                                                 bool shortenToKilo) {
    const std::string number = FormatDecimal(amount, shortenDecimal, shortenToKilo);
    return amount > 0 || (amount == 0 && positiveZero) ? "×" + number : number;
}

NameOfNumber LocalizationUtility::GetNameOfNumber(IndexToNameOfNumberMapping index) {
    return IsDefined(index) ? units[static_cast<int>(index)].name : NameOfNumber::NONE;
}

} // namespace Nuvo
