#pragma once

#include "runtime/namespaces.h"

#include <string>
#include <string_view>

namespace Engine {

class Value;

/// How a culture writes numbers. The defaults are the invariant culture's.
struct NumberFormat {
    std::string numberGroupSeparator = ",";
    std::string numberDecimalSeparator = ".";
    std::string negativeSign = "-";
    std::string percentSymbol = "%";
    /// Digits in the last group, and in each group before it.
    int groupSize = 3;
    int leadingGroupSize = 3;
    int numberDecimalDigits = 2;
    int percentDecimalDigits = 2;
    /// 0 is "n %", 1 "n%", 2 "%n"; the negative patterns put the sign in front of the same three.
    int percentPositivePattern = 0;
    int percentNegativePattern = 0;
};

/// Writes a number by a standard format (D, F, G, N, P, R or X, with an optional precision) or a
/// custom one ("0.##", "#,##0", "00"). Halves round away from zero. Throws `FormatError`.
std::string FormatNumber(const Value& number, std::string_view format, const NumberFormat& culture = {});

} // namespace Engine
