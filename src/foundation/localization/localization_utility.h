#pragma once

#include "runtime/enum_names.h"
#include "runtime/time_span.h"

#include <concepts>

namespace Nuvo {

/// The size from which a number is shortened, and the unit that it is shortened to.
enum class NameOfNumber : uint64_t {
    NONE = 0,
    k_KILO = 1'000,
    M_MILLION = 1'000'000,
    B_BILLION = 1'000'000'000,
    T_TRILLION = 1'000'000'000'000,
    QA_QUADRILLION = 1'000'000'000'000'000,
    QI_QUINTILLION = 1'000'000'000'000'000'000,
};

/// A `NameOfNumber` as settings store it.
NAMED_ENUM(IndexToNameOfNumberMapping, NONE, KILO, MILLION, BILLION, TRILLION, QUADRILLION, QUINTILLION);

/// Times and numbers as the player reads them. Every English pattern is a translation key.
class LocalizationUtility {
public:
    /// "02:03", "01:02:03", and from a day on "2 Days", or without `shorten` "2D 12:00:00".
    static std::string FormatTimeSpan(TimeSpan timeSpan, bool zeroPadding = false, bool shorten = true,
                                      bool roundUp = false);

    /// "1 day 1 hour 5 seconds"; empty for less than a second.
    static std::string FormatFullTimeSpan(TimeSpan timeSpan);
    static std::string FormatFullTimeSpan(uint64_t seconds);

    /// "1d 2h 3m 4s", which `shorten` cuts to the two largest units, and from ten days on to "12 Days".
    /// `shortenToMinutes` keeps the minutes beside days. A `unitSize` is the font size of the unit letters.
    static std::string FormatAbbreviatedTimeSpan(TimeSpan timeSpan, bool shorten = true, int unitSize = 0,
                                                 bool shortenToMinutes = false);
    /// Rounds to whole seconds. Unlike the others it does not shorten by default.
    static std::string FormatAbbreviatedTimeSpan(double totalSeconds, bool shorten = false, int unitSize = 0);
    static std::string FormatAbbreviatedTimeSpanFromSeconds(int64_t totalSeconds, bool shorten = true,
                                                            int unitSize = 0);
    static std::string FormatAbbreviatedTimeSpanHelper(int64_t days, int64_t hours, int64_t minutes, int64_t seconds,
                                                       bool shorten = true, int unitSize = 0,
                                                       bool shortenToMinutes = false);

    /// "5 minutes ago", or with `shorten` "5m". By the device's clock.
    static std::string TimestampToTimeSince(double unixTimestamp, bool shorten = false);

    /// The date and time at the device's present offset from UTC.
    static std::string TimestampToLocalTime(double unixTimestamp);

    /// A whole number: "1,234,567", or "1.23M" with `shortenDecimal`, which acts from a million on,
    /// or with `shortenToKilo` from a thousand. A `truncated` number is never rounded up.
    static std::string FormatDecimal(int64_t amount, bool shortenDecimal = false, bool shortenToKilo = false,
                                     bool truncated = false);
    static std::string FormatTruncatedDecimal(int64_t amount, bool shortenDecimal, bool shortenToKilo);

    template <std::integral T>
    static std::string FormatDecimal(T amount, NameOfNumber shortenFromThisNumber, bool truncated = false) {
        const auto bits = static_cast<uint64_t>(amount);
        return FormatDecimal(amount < 0 ? 0 - bits : bits, shortenFromThisNumber, truncated, amount < 0);
    }
    static std::string FormatDecimal(uint64_t magnitude, NameOfNumber shortenFromThisNumber, bool truncated,
                                     bool negative);

    /// A real number, with at most two decimals below ten and one from there on.
    static std::string FormatDouble(double amount, bool shortenDecimal = false, bool shortenToKilo = false);
    static std::string FormatDouble(double amount, NameOfNumber shortenFromThisNumber);

    /// From the threshold on, in the largest unit that fits.
    static std::string FormatNumber(double amount, NameOfNumber shortenFromThisNumber, bool truncated, bool isDouble);

    /// 0.5 gives "50.0%"; below 9.5% the greater number of decimals is shown.
    static std::string FormatPercentage(float amount, int minDecimalDigits = 1, int maxDecimalDigits = 2);

    /// "×5". A negative count has no multiplication sign, and zero only with `positiveZero`.
    static std::string FormatItemCount(int64_t amount, bool positiveZero = false, bool shortenDecimal = false,
                                       bool shortenToKilo = false);

    /// `NONE` for an unknown index.
    static NameOfNumber GetNameOfNumber(IndexToNameOfNumberMapping index);
};

} // namespace Nuvo
