#pragma once

#include "engine/assets/asset.h"
#include "foundation/localization/localized_string.h"
#include "game/common/records/timer_base.h"
#include "runtime/dictionary.h"

namespace Pellory {

/// Returns the values that are inserted into the texts about a timer.
class TimerStringUtils {
public:
    /// Returns the name of the building, the research or the hero that the timer belongs to, or an empty text if there
    /// is none.
    static std::string GetResultName(const TimerBase& timer);
    static std::string GetResultValue(const TimerBase& timer);
};

/// The titles and descriptions of timers. They are set in `data/settings/timer_display.xml`.
class TimerDisplaySetting : public Asset {
public:
    /// The title and the description of a timer. In both texts, {0} is the result of `TimerStringUtils::GetResultName`,
    /// and {1} that of `GetResultValue`.
    struct DisplaySetting {
        LocalizedString titleFormat;
        LocalizedString descriptionFormat;

        static void Describe(Fields<DisplaySetting>& fields);
    };

    struct ScopeTypeDisplaySetting {
        /// The texts for timers with a certain `TimerBase::scopeType`. Its meaning depends on the type of the timer.
        /// The key -1 is for timers without a scope type.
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
