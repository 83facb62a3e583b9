#pragma once

#include "runtime/date_time.h"

namespace Nuvo {

class DateTimeExtension {
public:
    /// Drops everything below the whole second.
    static DateTime TrimMilliseconds(DateTime dt) {
        return DateTime::FromTicks(dt.Ticks() - dt.Ticks() % TimeSpan::ticksPerSecond, dt.Kind());
    }
};

} // namespace Nuvo
