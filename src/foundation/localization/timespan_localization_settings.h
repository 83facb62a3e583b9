#pragma once

#include "runtime/enum_names.h"
#include "runtime/fields_fwd.h"
#include "runtime/time_span.h"

namespace Nuvo {

NAMED_ENUM(TimespanStyle, Numeric, Full, Abbreviated);

/// The values of this and the next enumeration are flags. Data files contain the name of one flag, or the sum of the
/// values of several flags.
NAMED_ENUM(NumericSettingsFlags, None = 0, ZeroPadding = 2, RoundUp = 4);
NAMED_ENUM(AbbreviatedSettingFlags, None = 0, Shorten = 2, ShortenToMinutes = 4);

/// Says how a countdown shows its time. Data files set it.
struct TimespanLocalizationSettings {
    using Style = TimespanStyle;

    Style style = Style::Numeric;
    NumericSettingsFlags numericSettings = NumericSettingsFlags::None;
    AbbreviatedSettingFlags abbreviatedSettings = AbbreviatedSettingFlags::None;

    /// Throws `ArgumentOutOfRangeError` if the style is unknown.
    std::string Format(TimeSpan timeSpan) const;

    static void Describe(Fields<TimespanLocalizationSettings>& fields);
};

} // namespace Nuvo
