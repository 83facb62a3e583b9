#pragma once

#include "foundation/utility/misc_utility.h"

namespace Nuvo {

class RomanNumeralUtility {
public:
    /// Throws `ArgumentOutOfRangeError` if the number is less than 0 or greater than 3999.
    static std::string IntToRoman(int num) {
        if (num < 0 || num > 3999)
            throw ArgumentOutOfRangeError(std::to_string(num) + " has no Roman numeral");
        return MiscUtility::ToRomanNumeral(num);
    }
};

} // namespace Nuvo
