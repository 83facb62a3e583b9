#pragma once

#include "runtime/time_span.h"

namespace Pellory {

struct UserResource;

/// Computes when the production of a resource reaches its cap and stops. All timestamps are those of the server, in
/// seconds.
class UserResourceExtension {
public:
    /// Returns how long after `fromTime` the production reaches its cap. Returns zero if it has already reached the
    /// cap, and also if nothing is produced or there is no cap.
    static TimeSpan GetTimeToFull(const UserResource& resource, double fromTime);
    static TimeSpan GetTimeToFullFromProductionStartTime(const UserResource& resource);
    static TimeSpan GetTimeToFullFromNow(const UserResource& resource);
    static int64_t GetTimeWhenFullInSeconds(const UserResource& resource);
};

} // namespace Pellory
