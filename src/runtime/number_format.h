#pragma once

#include "runtime/namespaces.h"

#include <string>
#include <string_view>

namespace Engine {

class Value;

/// The place of the symbol in a percentage, as in "50 %", "50%" and "%50".
enum class PercentPlace { AfterSpace, AfterNumber, BeforeNumber };

/// Defines how a culture writes numbers. The default values are those of the invariant culture.
struct NumberFormat {
    std::string numberGroupSeparator = ",";
    std::string numberDecimalSeparator = ".";
    std::string negativeSign = "-";
    std::string percentSymbol = "%";
    /// The number of digits in the last group before the decimal point. `leadingGroupSize` is for all other groups. For
    /// example, India writes 12,34,567, so the sizes are 3 and 2.
    int groupSize = 3;
    int leadingGroupSize = 3;
    int numberDecimalDigits = 2;
    int percentDecimalDigits = 2;
    /// The minus sign of a negative percentage always comes first.
    PercentPlace percentPlace = PercentPlace::AfterSpace;
};

/// Writes a number in a standard format (D, F, G, N, P, R or X, with an optional precision) or in a custom format
/// ("0.##", "#,##0", "00"). If a number must be rounded and two results are equally near, chooses the one further from
/// zero. Throws `FormatError` if the format does not exist or does not suit the number.
std::string FormatNumber(const Value& number, std::string_view format, const NumberFormat& culture = {});

} // namespace Engine
