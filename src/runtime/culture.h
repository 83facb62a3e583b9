#pragma once

#include "runtime/number_format.h"

#include <string>
#include <string_view>

namespace Engine {

class DateTime;

/// The rules of a language and region for writing numbers and dates, for upper and lower case, and for sorting texts.
/// Uses the ICU library.
class Culture {
public:
    /// The culture for logs, keys and data that is sent to the server. It does not belong to any region.
    static const Culture& Invariant();

    /// Returns the culture of a language code. If the code has no region, the most likely one is used, so "en" gives
    /// en-US. Throws `ArgumentError` for an unknown language.
    static Culture ForLanguage(std::string_view code);

    /// The code of the culture, such as "en-US". Empty for the invariant culture.
    const std::string& Name() const { return name; }

    std::string ToUpper(std::string_view text) const;
    std::string ToLower(std::string_view text) const;
    /// Writes each word with a capital first letter and the rest in lower case. A word that is all in capitals stays as
    /// it is.
    std::string ToTitleCase(std::string_view text) const;

    /// Compares two texts by the alphabetical order of this culture. Returns a negative number if `a` comes first, 0 if
    /// they are equal, and a positive number if `b` comes first.
    int Compare(std::string_view a, std::string_view b, bool ignoreCase = false) const;

    /// Writes a date in a standard format (d, D, t, T, f, F, g, G, M, o or s; an empty text means G) or in a custom
    /// format ("yyyy-MM-dd HH:mm:ss.fff", "MMM d, h:mm tt"). Throws `FormatError` for an invalid format.
    std::string FormatDate(const DateTime& date, std::string_view format) const;

    NumberFormat numberFormat;

private:
    std::string name;
};

} // namespace Engine
