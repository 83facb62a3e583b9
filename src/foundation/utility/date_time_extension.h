#pragma once

#include "runtime/date_time.h"

namespace Nuvo {

class DateTimeExtension {
public:
    /// Returns the time without the fraction of the second.
    static DateTime TrimMilliseconds(DateTime dt) {
        return DateTime::FromTicks(dt.Ticks() - dt.Ticks() % TimeSpan::ticksPerSecond, dt.Kind());
    }
};

} // namespace Nuvo
