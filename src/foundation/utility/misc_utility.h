#pragma once

#include "engine/math/color.h"
#include "foundation/collections/nullable.h"

namespace Nuvo {

/// Turns the colour ids in texts into colours.
class IColorProvider {
public:
    virtual ~IColorProvider() = default;
    virtual Color GetColor(int colorAssetMapping) const = 0;
};

class MiscUtility {
public:
    /// The lesser of two values, optionals or references. A missing one yields the other, a tie the second.
    template <class T>
    static T Min(const T& a, const std::type_identity_t<T>& b) {
        if constexpr (Nullable<T>)
            return a && (!b || *a < *b) ? a : b;
        else
            return a < b ? a : b;
    }

    /// Empty for 0 and below.
    static std::string ToRomanNumeral(int number);

    /// Spells out the currency signs that the fonts lack.
    static std::string FormatCurrency(std::string_view str);

    /// Turns each "[fc]text[fc]colour id[fc]" into rich text, or with `neutralize` into the bare text.
    /// Bad markup is logged, and left as it is with everything after it.
    static std::string FormatColor(std::string_view str, bool neutralize, const IColorProvider& colorProvider);
};

} // namespace Nuvo
