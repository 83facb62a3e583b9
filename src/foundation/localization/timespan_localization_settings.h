#pragma once

#include "runtime/enum_names.h"
#include "runtime/fields_fwd.h"
#include "runtime/time_span.h"

namespace Nuvo {

NAMED_ENUM(TimespanStyle, Numeric, Full, Abbreviated);

/// These two are sets of bits: in data, a name or the sum of the numbers.
NAMED_ENUM(NumericSettingsFlags, None = 0, ZeroPadding = 2, RoundUp = 4);
NAMED_ENUM(AbbreviatedSettingFlags, None = 0, Shorten = 2, ShortenToMinutes = 4);

/// How a countdown writes its time, as chosen in data.
struct TimespanLocalizationSettings {
    using Style = TimespanStyle;

    Style style = Style::Numeric;
    NumericSettingsFlags numericSettings = NumericSettingsFlags::None;
    AbbreviatedSettingFlags abbreviatedSettings = AbbreviatedSettingFlags::None;

    /// Throws `ArgumentOutOfRangeError` for an unknown style.
    std::string Format(TimeSpan timeSpan) const;

    static void Describe(Fields<TimespanLocalizationSettings>& fields);
};

} // namespace Nuvo
