#pragma once

#include "runtime/number_format.h"

#include <string>
#include <string_view>

namespace Engine {

class DateTime;

/// A language and region's way of writing numbers and dates, casing and sorting. Backed by ICU.
class Culture {
public:
    /// Belongs to no region; for logs, keys and the wire.
    static const Culture& Invariant();

    /// The specific culture of a code: "en" gives en-US, "pt-BR" itself. Throws `ArgumentError` for an unknown one.
    static Culture ForLanguage(std::string_view code);

    /// As in "en-US"; empty for the invariant culture.
    const std::string& Name() const { return name; }

    std::string ToUpper(std::string_view text) const;
    std::string ToLower(std::string_view text) const;
    /// Each word's first letter upper case and the rest lower; a word all in capitals stays.
    std::string ToTitleCase(std::string_view text) const;

    /// Alphabetical order as people of this culture expect it: negative, 0 or positive.
    int Compare(std::string_view a, std::string_view b, bool ignoreCase = false) const;

    /// Writes a date by a standard format (d, D, t, T, f, F, g, G, M, o, s; empty is G) or a custom
    /// one ("yyyy-MM-dd HH:mm:ss.fff", "MMM d, h:mm tt"). Throws `FormatError`.
    std::string FormatDate(const DateTime& date, std::string_view format) const;

    NumberFormat numberFormat;

private:
    std::string name;
};

} // namespace Engine
