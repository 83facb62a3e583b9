#pragma once

#include "engine/math/color.h"
#include "foundation/collections/nullable.h"

namespace Nuvo {

/// Finds the colours for the colour ids in texts.
class IColorProvider {
public:
    virtual ~IColorProvider() = default;
    virtual Color GetColor(int colorAssetMapping) const = 0;
};

class MiscUtility {
public:
    /// Returns the smaller value. The parameters can also be optionals or `Ref`s. If one of them is null, returns the
    /// other. If both are equal, returns `b`.
    template <class T>
    static T Min(const T& a, const std::type_identity_t<T>& b) {
        if constexpr (Nullable<T>)
            return a && (!b || *a < *b) ? a : b;
        else
            return a < b ? a : b;
    }

    /// Returns the number in Roman numerals, or an empty text if it is 0 or negative.
    static std::string ToRomanNumeral(int number);

    /// Replaces the currency signs that the fonts don't have by letters, as in "P$" for "₱".
    static std::string FormatCurrency(std::string_view str);

    /// Replaces each part of the form "[fc]text[fc]colour id[fc]" with the text in this colour, as rich text. The text
    /// gets no colour if `withoutColors` is true, or if `colorProvider` returns transparent black. From the first
    /// invalid part on, the text stays unchanged, and an error is logged.
    static std::string FormatColor(std::string_view str, bool withoutColors, const IColorProvider& colorProvider);
};

} // namespace Nuvo
