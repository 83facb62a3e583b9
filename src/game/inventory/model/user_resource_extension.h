#pragma once

#include "runtime/time_span.h"

namespace Pellory {

struct UserResource;

/// How long a resource's production has to run. Times are the server's, in seconds.
class UserResourceExtension {
public:
    /// From `fromTime` until production reaches its cap; zero when it never will.
    static TimeSpan GetTimeToFull(const UserResource& resource, double fromTime);
    static TimeSpan GetTimeToFullFromProductionStartTime(const UserResource& resource);
    static TimeSpan GetTimeToFullFromNow(const UserResource& resource);
    static int64_t GetTimeWhenFullInSeconds(const UserResource& resource);
};

} // namespace Pellory
