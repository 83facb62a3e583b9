#pragma once

#include "runtime/enum_names.h"
#include "runtime/time_span.h"

#include <concepts>

namespace Nuvo {

/// A unit for large numbers, such as thousands or millions. The functions that format numbers have a parameter
/// `shortenFromThisNumber`: numbers from this unit on are shortened, as in "1.25M". With `NONE`, no number is
/// shortened.
enum class NameOfNumber : uint64_t {
    NONE = 0,
    k_KILO = 1'000,
    M_MILLION = 1'000'000,
    B_BILLION = 1'000'000'000,
    T_TRILLION = 1'000'000'000'000,
    QA_QUADRILLION = 1'000'000'000'000'000,
    QI_QUINTILLION = 1'000'000'000'000'000'000,
};

/// The units for large numbers, as data files write them. `GetNameOfNumber` converts them into a `NameOfNumber`.
NAMED_ENUM(IndexToNameOfNumberMapping, NONE, KILO, MILLION, BILLION, TRILLION, QUADRILLION, QUINTILLION);

/// Formats times and numbers for the player, in the current language.
class LocalizationUtility {
public:
    /// Returns a text such as "02:03", or "01:02:03" from one hour on. If `alwaysShowsHours` is true, "02:03" becomes
    /// "00:02:03". From one day on, the text is "2D 12:00:00", or only "2 Days" if `shorten` is true. If `roundUp` is
    /// also true, this number of days is rounded up.
    static std::string FormatTimeSpan(TimeSpan timeSpan, bool alwaysShowsHours = false, bool shorten = true,
                                      bool roundUp = false);

    /// Returns a text such as "1 day 1 hour 5 seconds". It is empty for less than a second.
    static std::string FormatFullTimeSpan(TimeSpan timeSpan);
    static std::string FormatFullTimeSpan(uint64_t seconds);

    /// Returns a text such as "1d 2h 3m 4s". If `shorten` is true, the text is shorter: "2h 3m", "1d 2h" or, from ten
    /// days on, "12 Days". If `shortenToMinutes` is also true, it is "1d 2h 3m" instead of "1d 2h". `unitSize` is the
    /// font size of the letters for the units. If it is 0, they are as large as the digits.
    static std::string FormatAbbreviatedTimeSpan(TimeSpan timeSpan, bool shorten = true, int unitSize = 0,
                                                 bool shortenToMinutes = false);
    /// Rounds a number of seconds to a whole number, and formats it like the other `FormatAbbreviatedTimeSpan`. Here,
    /// `shorten` is false by default.
    static std::string FormatAbbreviatedTimeSpan(double totalSeconds, bool shorten = false, int unitSize = 0);
    static std::string FormatAbbreviatedTimeSpanFromSeconds(int64_t totalSeconds, bool shorten = true,
                                                            int unitSize = 0);
    static std::string FormatAbbreviatedTimeSpanHelper(int64_t days, int64_t hours, int64_t minutes, int64_t seconds,
                                                       bool shorten = true, int unitSize = 0,
                                                       bool showsMinutesAfterDays = false);

    /// Returns how long ago the time was by the clock of the device, as in "5 minutes ago", or "5m" if `shorten` is
    /// true.
    static std::string TimestampToTimeSince(double unixTimestamp, bool shorten = false);

    /// Returns the date and time in the time zone of the device.
    static std::string TimestampToLocalTime(double unixTimestamp);

    /// Formats a whole number, as in "1,234,567". If `shortenDecimal` is true, numbers from a million on are shortened,
    /// as in "1.23M". If `shortenToKilo` is also true, this begins at a thousand. If `truncated` is true, shortened
    /// numbers are never rounded up.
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

    /// Formats a real number. Numbers below ten get at most two decimals, as in "1.25", and all others at most one, as
    /// in "12.5". In a shortened number such as "1.25M", this applies to the part before the unit.
    static std::string FormatDouble(double amount, bool shortenDecimal = false, bool shortenToKilo = false);
    static std::string FormatDouble(double amount, NameOfNumber shortenFromThisNumber);

    /// Formats a number. Numbers from `shortenFromThisNumber` on are shortened with the largest unit that fits. If
    /// `shortenFromThisNumber` is `NONE`, no number is shortened. Shortened numbers can have decimals, all others
    /// only if `alwaysShowsDecimals` is true.
    static std::string FormatNumber(double amount, NameOfNumber shortenFromThisNumber, bool truncated,
                                    bool alwaysShowsDecimals);

    /// Formats a fraction as a percentage, such as "50.0%" for 0.5. Percentages below 9.5% have `maxDecimalDigits`
    /// decimals. All others have `minDecimalDigits`, but never more than `maxDecimalDigits`.
    static std::string FormatPercentage(float amount, int minDecimalDigits = 1, int maxDecimalDigits = 2);

    /// Formats a number of items, as in "×5". Negative numbers have no multiplication sign. Zero only has one if
    /// `positiveZero` is true.
    static std::string FormatItemCount(int64_t amount, bool positiveZero = false, bool shortenDecimal = false,
                                       bool shortenToKilo = false);

    /// Converts a unit for large numbers from the form that data files use. For example, `KILO` becomes `k_KILO`.
    /// Returns `NONE` if `index` isn't one of the units.
    static NameOfNumber GetNameOfNumber(IndexToNameOfNumberMapping index);
};

} // namespace Nuvo
