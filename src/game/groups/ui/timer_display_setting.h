#pragma once

#include "engine/assets/asset.h"
#include "foundation/localization/localized_string.h"
#include "game/common/records/timer_base.h"
#include "runtime/dictionary.h"

namespace Pellory {

/// What the formats of a timer's texts quote.
class TimerStringUtils {
public:
    /// The building, research or hero that the timer is for; otherwise, or when the tables lack it, empty.
    static std::string GetResultName(const TimerBase& timer);
    static std::string GetResultValue(const TimerBase& timer);
};

/// Puts a timer into words: `data/settings/timer_display.xml`.
class TimerDisplaySetting : public Asset {
public:
    /// In both, {0} is the result's name and {1} its value.
    struct DisplaySetting {
        LocalizedString titleFormat;
        LocalizedString descriptionFormat;

        static void Describe(Fields<DisplaySetting>& fields);
    };

    struct ScopeTypeDisplaySetting {
        /// A timer without a scope type is listed under -1.
        Dictionary<int, DisplaySetting> scopeTypeDisplaySettings;
        DisplaySetting defaultDisplaySetting;

        static void Describe(Fields<ScopeTypeDisplaySetting>& fields);
    };

    const DisplaySetting& GetDisplaySetting(TimerType timerType, std::optional<int> scopeType = {}) const;

    std::string GetTitle(const TimerBase& timer) const;
    std::string GetDescription(const TimerBase& timer) const;
    std::string GetTitle(const AbstractTimerTracker& tracker) const;
    std::string GetDescription(const AbstractTimerTracker& tracker) const;

    static void Describe(Fields<TimerDisplaySetting>& fields);

private:
    Dictionary<TimerType, ScopeTypeDisplaySetting> timerTypeDisplaySettings;
    DisplaySetting defaultDisplaySetting;
};

} // namespace Pellory
