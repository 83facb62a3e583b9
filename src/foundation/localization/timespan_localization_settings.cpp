#include "foundation/localization/timespan_localization_settings.h"

#include "foundation/localization/localization_utility.h"
#include "runtime/fields.h"

namespace Nuvo {
namespace {

/// With this size, the units of an abbreviated time, such as "h", are as large as the numbers.
constexpr int sameSizeAsNumbers = 0;

template <class Flags>
bool Has(Flags flags, Flags flag) {
    return (static_cast<int>(flags) & static_cast<int>(flag)) != 0;
}

} // namespace

std::string TimespanLocalizationSettings::Format(TimeSpan timeSpan) const {
    switch (style) {
    case Style::Numeric:
        // `NumericSettingsFlags::RoundUp` has no effect here, because only shortened times are rounded.
        return LocalizationUtility::FormatTimeSpan(
            timeSpan, /*alwaysShowsHours=*/Has(numericSettings, NumericSettingsFlags::ZeroPadding),
            /*shorten=*/false);
    case Style::Full: return LocalizationUtility::FormatFullTimeSpan(timeSpan);
    case Style::Abbreviated:
        return LocalizationUtility::FormatAbbreviatedTimeSpan(
            timeSpan, /*shorten=*/Has(abbreviatedSettings, AbbreviatedSettingFlags::Shorten),
            /*unitSize=*/sameSizeAsNumbers,
            /*shortenToMinutes=*/Has(abbreviatedSettings, AbbreviatedSettingFlags::ShortenToMinutes));
    }
    throw ArgumentOutOfRangeError(EnumName(style) + " is not a style of time span");
}

void TimespanLocalizationSettings::Describe(Fields<TimespanLocalizationSettings>& fields) {
    fields.Add("style", &TimespanLocalizationSettings::style)
        .Add("numeric_settings", &TimespanLocalizationSettings::numericSettings)
        .Add("abbreviated_settings", &TimespanLocalizationSettings::abbreviatedSettings);
}

} // namespace Nuvo
